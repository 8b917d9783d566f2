import { guessEncoding } from "./guess-encoding.ts";
import { LimitedText } from "./limited-text.ts";

/** What a text is encoded in by its first two bytes: without a byte-order mark it is UTF-8. */
export function detectEncoding([first, second]: Iterable<number>) {
  if (first === 0xff && second === 0xfe) return "utf-16le";
  if (first === 0xfe && second === 0xff) return "utf-16be";
  return "utf-8";
}

/**
 * Decodes a text as its bytes arrive, without its byte-order mark. They are read anew when they prove
 * to be no UTF-8, but what older programs write.
 */
export async function decodeText(
  readChunks: () => AsyncIterable<Uint8Array<ArrayBuffer>>,
  maxLength: number,
  encoding?: string,
): Promise<string> {
  const text = new LimitedText(maxLength);
  let decoder: TextDecoder | undefined;
  // The first two bytes may come one by one.
  let held = new Uint8Array();
  for await (const chunk of readChunks()) {
    if (!decoder) {
      const head = Uint8Array.of(...held, ...chunk.subarray(0, 2));
      if (head.length < 2) {
        held = head;
        continue;
      }
      decoder = new TextDecoder(encoding ?? detectEncoding(head));
      text.add(decoder.decode(held, { stream: true }));
      held = new Uint8Array();
    }
    text.add(decoder.decode(chunk, { stream: true }));
  }
  decoder ??= new TextDecoder(encoding);
  text.add(decoder.decode(held));
  const decoded = text.toString();
  if (decoder.encoding !== "utf-8") return decoded;
  if (japaneseMail.test(decoded)) return decodeText(readChunks, maxLength, "iso-2022-jp");
  if (!isMostlyLost(decoded)) return decoded;
  const older = await guessEncoding(readChunks());
  return older ? decodeText(readChunks, maxLength, older) : decoded;
}

/** Switches from ASCII to Japanese and back, without a byte beyond ASCII. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: that is how the switches begin
const japaneseMail = /^[\0-\x7f]*\x1b\$[@B][!-~]+\x1b\([BJ]/;

/** Whether more signs beyond ASCII could not be read than could: a single one may just be damaged. */
function isMostlyLost(text: string): boolean {
  if (!text.includes("\ufffd")) return false;
  let lost = 0;
  for (let index = 0; index < text.length; index++) {
    const code = text.charCodeAt(index);
    if (code > 0x7f) lost += code === 0xfffd ? 1 : -1;
  }
  return lost > 0;
}
