/** A pattern that Java rejects. */
export class PatternError extends Error {
  /** Java's own index: it counts code points of the pattern and can be -1. */
  readonly index: number;

  constructor(description: string, index: number) {
    super(description);
    this.name = "PatternError";
    this.index = index;
  }
}
