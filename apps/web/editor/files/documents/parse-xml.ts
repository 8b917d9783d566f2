import { DOMParser, type Document } from "@xmldom/xmldom";
import { detectEncoding } from "../loading/decode-text.ts";
import { FileLoadError } from "../loading/file-load-error.ts";

/** How many tags and attributes can be parsed: each takes some hundred bytes of memory. */
const MAX_MARKUP = 2_000_000;

/** Parses a part of a document, without the markup that `unread` finds: nobody looks at it. */
export function parseXml(bytes: Uint8Array, unread?: RegExp): Document {
  const whole = new TextDecoder(detectEncoding(bytes)).decode(bytes);
  const text = unread ? whole.replace(unread, "") : whole;
  let markup = 0;
  for (const _ of text.matchAll(/[<=]/g)) markup++;
  if (markup > MAX_MARKUP) throw new FileLoadError("text-too-large");
  // Errors that it cannot get over are thrown; there is nobody to read of the others.
  const parser = new DOMParser({ onError() {} });
  return parser.parseFromString(text, "text/xml");
}
