import type { SearchQuery } from "@codemirror/search";
import type { EditorState, SelectionRange } from "@codemirror/state";
import { runInSlices } from "../../../page/index.ts";

/** Every place that a query finds in a text. */
export class FoundPlaces {
  /**
   * Start and end of each place, in UTF-16 code units. It serves one search after the other, since the
   * page has to wait longer for new memory than for the search.
   */
  #positions = new Int32Array(1024);
  #length = 0;
  #search: Generator<void, boolean> | undefined;
  #isComplete = true;
  #whenComplete = Promise.resolve(true);

  /** While this is false, there may be more places than are known. */
  get isComplete(): boolean {
    return this.#isComplete;
  }

  /** Gives false when another search took the place of the present one. */
  get whenComplete(): Promise<boolean> {
    return this.#whenComplete;
  }

  get count(): number {
    return this.#length / 2;
  }

  /** Begins a search, which a short text has behind it when this returns. */
  find(state: EditorState, query: SearchQuery): void {
    this.#search?.return(false);
    this.#length = 0;
    this.#isComplete = false;
    this.#search = this.#findAll(state, query);
    this.#whenComplete = runInSlices(this.#search);
  }

  *#findAll(state: EditorState, query: SearchQuery): Generator<void, boolean> {
    if (query.valid) {
      if (isPlainQuery(query)) yield* this.#findPlainText(state, query);
      else yield* this.#addResults(query.getCursor(state));
    }
    this.#isComplete = true;
    return true;
  }

  *#findPlainText(state: EditorState, query: SearchQuery): Generator<void> {
    const text = query.search.toLowerCase();
    let lineStart = 0;
    for (const line of state.doc.iterLines()) {
      const lineEnd = lineStart + line.length;
      if (plainLine.test(line)) this.#addOccurrences(text, line.toLowerCase(), lineStart);
      else yield* this.#addResults(query.getCursor(state, lineStart, lineEnd));
      lineStart = lineEnd + 1;
      yield;
    }
  }

  /** The number, from 1, of the place that is selected exactly; 0 when none is. */
  getNumber({ from, to }: SelectionRange): number {
    const index = this.#countBefore(from);
    const isSelected = this.#positions[2 * index] === from && this.#positions[2 * index + 1] === to;
    return index < this.count && isSelected ? index + 1 : 0;
  }

  /** The place after a selection, or before it with -1; the text has no end there. Null for none. */
  getNeighbour({ from, to }: SelectionRange, step: 1 | -1): { from: number; to: number } | null {
    const { count } = this;
    if (count === 0) return null;
    const next = step === 1 ? this.#countBefore(to) : this.#countBefore(from) - 1;
    const index = (next + count) % count;
    return { from: this.#positions[2 * index]!, to: this.#positions[2 * index + 1]! };
  }

  /** How many places begin before a position. */
  #countBefore(pos: number): number {
    let low = 0;
    let high = this.count;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (this.#positions[2 * middle]! < pos) low = middle + 1;
      else high = middle;
    }
    return low;
  }

  *#addResults(cursor: ReturnType<SearchQuery["getCursor"]>): Generator<void> {
    for (let step = cursor.next(); !step.done; step = cursor.next()) {
      this.#add(step.value.from, step.value.to);
      yield;
    }
  }

  /** The same as the query's own search, which is much slower because it compares by the character. */
  #addOccurrences(text: string, line: string, lineStart: number): void {
    for (let at = line.indexOf(text); at !== -1; at = line.indexOf(text, at + text.length)) {
      this.#add(lineStart + at, lineStart + at + text.length);
    }
  }

  #add(from: number, to: number): void {
    if (this.#length === this.#positions.length) {
      const longer = new Int32Array(2 * this.#length);
      longer.set(this.#positions);
      this.#positions = longer;
    }
    this.#positions[this.#length++] = from;
    this.#positions[this.#length++] = to;
  }
}

/**
 * ASCII, Cyrillic, Chinese and Korean. The query's own search takes other characters apart, as "é",
 * and finds the "e" in them.
 */
const plainLine = /^[\0-\x7f\u0400-\u052f\u4e00-\u9fff\uac00-\ud7a3]*$/;

/** Whether a query finds its ASCII text, in capitals or not, and nothing else. */
function isPlainQuery({ search, literal, caseSensitive, regexp, wholeWord }: SearchQuery): boolean {
  const isText = literal && !caseSensitive && !regexp && !wholeWord;
  return isText && /^[\0-\t\v-\x7f]+$/.test(search);
}
