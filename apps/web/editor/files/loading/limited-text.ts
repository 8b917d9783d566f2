import { FileLoadError } from "./file-load-error.ts";

/** Gathers a text from its pieces and fails once it gets too long, however much is to come. */
export class LimitedText {
  readonly #pieces: string[] = [];
  #room: number;

  /** `maxLength` counts UTF-16 code units. */
  constructor(maxLength: number) {
    this.#room = maxLength;
  }

  /** How many UTF-16 code units may follow. */
  get room(): number {
    return this.#room;
  }

  add(piece: string): void {
    if (piece.length > this.#room) throw new FileLoadError("text-too-large");
    this.#room -= piece.length;
    this.#pieces.push(piece);
  }

  toString(): string {
    return this.#pieces.join("");
  }
}
