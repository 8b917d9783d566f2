import type { Token } from "@sievelab/regex-parser";

/** The tokens of a pattern that have a text: what all labels of its explanation are made of. */
export interface LabelParts {
  tokens: readonly Token[];
  /** The place of each in the list. */
  indices: ReadonlyMap<Token, number>;
}

/**
 * The tokens of one label, as pairs [start, end, start, end, …] of indexes into `LabelParts`, ends
 * exclusive.
 */
export type LabelList = number[];

export function createLabelParts(tokens: readonly Token[]): LabelParts {
  const written = tokens.filter(({ string }) => string !== "");
  return { tokens: written, indices: new Map(written.map((token, index) => [token, index])) };
}

/** Adds a token, or all from one to another, to the end of a label. */
export function appendToLabel(
  label: LabelList,
  { indices }: LabelParts,
  first: Token,
  last = first,
): void {
  const start = indices.get(first);
  const end = indices.get(last);
  if (start === undefined || end === undefined) return;
  if (label.at(-1) === start) label.pop();
  else label.push(start);
  label.push(end + 1);
}

/** The tokens that a label is made of, in order. */
export function listLabelTokens(label: LabelList, { tokens }: LabelParts): Token[] {
  return label.flatMap((start, index) =>
    index % 2 === 0 ? tokens.slice(start, label[index + 1]) : [],
  );
}
