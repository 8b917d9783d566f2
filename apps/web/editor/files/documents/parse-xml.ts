import { DOMParser, type Document } from "@xmldom/xmldom";

export function parseXml(bytes: Uint8Array): Document {
  // Errors that it cannot get over are thrown; there is nobody to read of the others.
  const parser = new DOMParser({ onError() {} });
  return parser.parseFromString(new TextDecoder().decode(bytes), "text/xml");
}
