import { setImmediate } from "node:timers/promises";
import { takeOutLongTexts } from "../messages/long-texts.ts";

/** How much of a long text is converted at once, in UTF-16 code units; it takes some milliseconds. */
const PIECE = 250_000;

/**
 * Gives a draft as the bytes of its JSON. Between the pieces of its long texts, keys and whatever else
 * has come meanwhile get their turn.
 */
export async function* toJsonPieces(draft: object): AsyncIterable<Buffer> {
  const texts = new Map<string, string>();
  let rest = JSON.stringify(takeOutLongTexts(draft, texts));
  for (const [name, text] of texts) {
    // Nothing in a text looks like it: quotation marks have a backslash there.
    const reference = JSON.stringify({ longText: name });
    const place = rest.indexOf(reference);
    yield Buffer.from(`${rest.slice(0, place)}"`);
    for (let from = 0; from < text.length; from += PIECE) {
      await setImmediate();
      yield Buffer.from(JSON.stringify(text.slice(from, from + PIECE)).slice(1, -1));
    }
    rest = `"${rest.slice(place + reference.length)}`;
  }
  yield Buffer.from(rest);
}
