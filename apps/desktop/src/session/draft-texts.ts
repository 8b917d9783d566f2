import type { DraftTextChange } from "@sievelab/schemas";
import { putBackLongTexts, takeOutLongTexts } from "../messages/long-texts.ts";

/** What one answer holds of a text, in UTF-16 code units. */
const PIECE = 1_000_000;

/**
 * The long texts of one page's draft, as both the page and the shell have them. They travel apart
 * from the draft, and later only as they change.
 */
export class DraftTexts {
  #texts = new Map<string, string>();

  /** Takes the long texts out of what the page starts with; it reads them with `readPiece`. */
  handOver(state: unknown): unknown {
    this.#texts = new Map();
    return takeOutLongTexts(state, this.#texts);
  }

  /** Gives the text from a place on; "" at its end. */
  readPiece(name: string, from: number): string {
    return this.#texts.get(name)?.slice(from, from + PIECE) ?? "";
  }

  change({ name, from, to, insert }: DraftTextChange): void {
    const text = this.#texts.get(name) ?? "";
    this.#texts.set(name, text.slice(0, from) + insert + (to === null ? "" : text.slice(to)));
  }

  /** Puts the texts in their places. The others are forgotten once a draft comes without them. */
  insertInto(draft: unknown): unknown {
    const used = new Map<string, string>();
    const complete = putBackLongTexts(draft, (name) => {
      const text = this.#texts.get(name);
      // What is missing leaves a draft that is refused.
      if (text === undefined) return null;
      used.set(name, text);
      return text;
    });
    const hasContent = typeof draft === "object" && draft !== null && "workspace" in draft;
    if (hasContent) this.#texts = used;
    return complete;
  }
}
