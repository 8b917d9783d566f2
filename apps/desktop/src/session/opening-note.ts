import { readFileSync, rmSync, writeFileSync } from "node:fs";

/** A tab that takes longer than this, in milliseconds, may never be there. */
const LONG_OPENING = 10_000;

/**
 * Remembers on disk which tab the program opens by itself until one is in view. A tab that brings the
 * program down, or never ends loading, would otherwise do so again at every start. One start that
 * ended too early tells nothing: the computer may have lost its power.
 */
export class OpeningNote {
  readonly #path: string;
  /** The tab that each of the last starts, two at most, did not bring into view. */
  #unopened: readonly string[];
  #begun = 0;

  constructor(path: string) {
    this.#path = path;
    this.#unopened = readNote(path);
  }

  /** The tab that was not there yet the last two times that the program ended, until any is in view. */
  get unopenedId(): string | null {
    const [first, second] = this.#unopened;
    return first !== undefined && first === second ? first : null;
  }

  begin(id: string): void {
    this.#begun = Date.now();
    // Neither flushed nor whole in any case: a lost note only means that the tab is tried again.
    const note = [...this.#unopened.slice(-1), id].join("\n");
    change(() => writeFileSync(this.#path, note, { mode: 0o600 }));
  }

  /** A tab is in view, this one or another. */
  end(): void {
    this.#unopened = [];
    change(() => rmSync(this.#path, { force: true }));
  }

  /** The user ends the program; only when he has waited long does that tell anything of the tab. */
  leave(): void {
    if (Date.now() - this.#begun < LONG_OPENING) this.end();
  }
}

function readNote(path: string): string[] {
  try {
    return readFileSync(path, "utf8").split("\n");
  } catch {
    return [];
  }
}

/** No tab waits for a note that cannot be written. */
function change(write: () => void): void {
  try {
    write();
  } catch (error) {
    console.warn("The tab that is being opened cannot be noted.", error);
  }
}
