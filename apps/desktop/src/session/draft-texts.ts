import type { DraftTextChange } from "@sievelab/schemas";
import { putBackLongTexts, takeOutLongTexts } from "../messages/long-texts.ts";

/** What one answer holds of a text, in UTF-16 code units. */
const PIECE = 1_000_000;

/**
 * A text in two parts, which meet where it was changed last: what is inserted there comes in a
 * thousand pieces, and a text that is cut for each of them is copied as often.
 */
type SplitText = readonly [start: string, end: string];

/**
 * The long texts of one page's draft, as both the page and the shell have them. They travel apart
 * from the draft, and later only as they change.
 */
export class DraftTexts {
  #texts = new Map<string, SplitText>();

  /** Takes the long texts out of what the page starts with; it reads them with `readPiece`. */
  handOver(state: unknown): unknown {
    const texts = new Map<string, string>();
    const rest = takeOutLongTexts(state, texts);
    this.#texts = new Map(Array.from(texts, ([name, text]) => [name, [text, ""]]));
    return rest;
  }

  /** Gives the text from a place on; "" at its end. */
  readPiece(name: string, from: number): string {
    return this.#find(name)?.slice(from, from + PIECE) ?? "";
  }

  change({ name, from, to, insert }: DraftTextChange): void {
    let [start, end] = this.#texts.get(name) ?? ["", ""];
    if (from !== start.length) {
      const text = start + end;
      start = text.slice(0, from);
      end = text.slice(from);
    }
    this.#texts.set(name, [start + insert, to === null ? "" : end.slice(to - from)]);
  }

  /** Puts the texts in their places. The others are forgotten once a draft comes without them. */
  insertInto(draft: unknown): unknown {
    const used = new Map<string, SplitText>();
    const complete = putBackLongTexts(draft, (name) => {
      const text = this.#find(name);
      // What is missing leaves a draft that is refused.
      if (text === null) return null;
      used.set(name, [text, ""]);
      return text;
    });
    const hasContent = typeof draft === "object" && draft !== null && "workspace" in draft;
    if (hasContent) this.#texts = used;
    return complete;
  }

  #find(name: string): string | null {
    const parts = this.#texts.get(name);
    return parts ? parts[0] + parts[1] : null;
  }
}
