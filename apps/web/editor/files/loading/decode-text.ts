import { LimitedText } from "./limited-text.ts";

/** What a text is encoded in by its first two bytes: without a byte-order mark it is UTF-8. */
export function detectEncoding([first, second]: Iterable<number>) {
  if (first === 0xff && second === 0xfe) return "utf-16le";
  if (first === 0xfe && second === 0xff) return "utf-16be";
  return "utf-8";
}

/** Decodes a text as its bytes arrive, without its byte-order mark. */
export async function decodeText(
  chunks: AsyncIterable<Uint8Array<ArrayBuffer>>,
  maxLength: number,
): Promise<string> {
  const text = new LimitedText(maxLength);
  let decoder: TextDecoder | undefined;
  // The first two bytes may come one by one.
  let held = new Uint8Array();
  for await (const chunk of chunks) {
    if (!decoder) {
      const head = Uint8Array.of(...held, ...chunk.subarray(0, 2));
      if (head.length < 2) {
        held = head;
        continue;
      }
      decoder = new TextDecoder(detectEncoding(head));
      text.add(decoder.decode(held, { stream: true }));
    }
    text.add(decoder.decode(chunk, { stream: true }));
  }
  text.add(decoder ? decoder.decode() : new TextDecoder().decode(held));
  return text.toString();
}
