import { readFileSync, rmSync, writeFileSync } from "node:fs";

/** A tab that takes longer than this, in milliseconds, may never be there. */
const LONG_OPENING = 10_000;

/**
 * Remembers on disk which tab the program opens by itself until one is in view. A tab that brings the
 * program down, or never ends loading, would otherwise do so again at every start.
 */
export class OpeningNote {
  readonly #path: string;
  #unopenedId: string | null;
  #begun = 0;

  constructor(path: string) {
    this.#path = path;
    this.#unopenedId = readNote(path);
  }

  /** The tab that was not there yet when the program last ended; null once any tab is in view. */
  get unopenedId(): string | null {
    return this.#unopenedId;
  }

  begin(id: string): void {
    this.#begun = Date.now();
    // Neither flushed nor whole in any case: a lost note only means that the tab is tried again.
    change(() => writeFileSync(this.#path, id, { mode: 0o600 }));
  }

  /** A tab is in view, this one or another. */
  end(): void {
    this.#unopenedId = null;
    change(() => rmSync(this.#path, { force: true }));
  }

  /** The user ends the program; only when he has waited long does that tell anything of the tab. */
  leave(): void {
    if (Date.now() - this.#begun < LONG_OPENING) this.end();
  }
}

function readNote(path: string): string | null {
  try {
    return readFileSync(path, "utf8");
  } catch {
    return null;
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
