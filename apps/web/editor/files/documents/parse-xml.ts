import { DOMParser, type Document } from "@xmldom/xmldom";
import { detectEncoding } from "../loading/decode-text.ts";

export function parseXml(bytes: Uint8Array): Document {
  // Errors that it cannot get over are thrown; there is nobody to read of the others.
  const parser = new DOMParser({ onError() {} });
  const text = new TextDecoder(detectEncoding(bytes)).decode(bytes);
  return parser.parseFromString(text, "text/xml");
}
