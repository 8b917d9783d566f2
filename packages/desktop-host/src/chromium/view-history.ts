export interface HistoryEntry {
  address: string;
  /** What the page keeps with the entry. */
  state: unknown;
  /** The document that made the entry; another one must be loaded to show it again. */
  documentId: string;
}

/** The steps back and forward of one view. */
export class ViewHistory {
  #entries: HistoryEntry[] = [];
  #position = -1;

  get current(): HistoryEntry | null {
    return this.#entries[this.#position] ?? null;
  }

  canStep(offset: number): boolean {
    return this.#entries[this.#position + offset] !== undefined;
  }

  /** Drops what lay ahead. */
  push(entry: HistoryEntry): void {
    this.#entries = [...this.#entries.slice(0, this.#position + 1), entry];
    this.#position++;
  }

  replace(entry: HistoryEntry): void {
    if (this.current) this.#entries[this.#position] = entry;
    else this.push(entry);
  }

  /** Moves by some steps and answers the entry there; null, without a move, when there is none. */
  step(offset: number): HistoryEntry | null {
    if (!this.canStep(offset)) return null;
    this.#position += offset;
    return this.current;
  }

  /** Forgets every step but the present one. */
  clear(): void {
    this.#entries = this.current ? [this.current] : [];
    this.#position = this.#entries.length - 1;
  }
}
