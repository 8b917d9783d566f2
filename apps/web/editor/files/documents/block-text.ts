import { LimitedText } from "../loading/limited-text.ts";

/** The text of a document: paragraphs, cells and rows are parted from what follows them, if anything does. */
export class BlockText extends LimitedText {
  #separator = "";

  startBlock(): void {
    this.add(this.#separator);
    this.#separator = "";
  }

  /** The last of several blocks that end together decides what parts them from the next. */
  endBlock(separator: string): void {
    this.#separator = separator;
  }
}
