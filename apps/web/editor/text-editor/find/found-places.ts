import type { SearchQuery } from "@codemirror/search";
import type { EditorState, SelectionRange } from "@codemirror/state";

/** Every place that a query finds in a text. */
export class FoundPlaces {
  /**
   * Start and end of each place, in UTF-16 code units. It serves one search after the other, since the
   * page has to wait longer for new memory than for the search.
   */
  #positions = new Int32Array(1024);
  #length = 0;

  get count(): number {
    return this.#length / 2;
  }

  find(state: EditorState, query: SearchQuery): void {
    this.#length = 0;
    if (!query.valid) return;
    if (!isPlainQuery(query)) {
      this.#addResults(query.getCursor(state));
      return;
    }
    const text = query.search.toLowerCase();
    let lineStart = 0;
    for (const line of state.doc.iterLines()) {
      const lineEnd = lineStart + line.length;
      if (plainLine.test(line)) this.#addOccurrences(text, line.toLowerCase(), lineStart);
      else this.#addResults(query.getCursor(state, lineStart, lineEnd));
      lineStart = lineEnd + 1;
    }
  }

  /** The number, from 1, of the place that is selected exactly; 0 when none is. */
  getNumber(selected: SelectionRange): number {
    const positions = this.#positions;
    let low = 0;
    let high = this.count - 1;
    while (low <= high) {
      const middle = (low + high) >> 1;
      const from = positions[2 * middle]!;
      if (from === selected.from) return positions[2 * middle + 1] === selected.to ? middle + 1 : 0;
      if (from < selected.from) low = middle + 1;
      else high = middle - 1;
    }
    return 0;
  }

  #addResults(cursor: ReturnType<SearchQuery["getCursor"]>): void {
    for (let step = cursor.next(); !step.done; step = cursor.next()) {
      this.#add(step.value.from, step.value.to);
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
