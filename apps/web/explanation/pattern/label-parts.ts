import type { Token } from "@sievelab/regex-parser";
import type { TokenDescription, TokenSummary } from "../../regex-display/index.ts";

/** One token as a piece of the labels that name parts of the explanation. */
export interface LabelPart extends TokenDescription {
  /** As written in the pattern. */
  text: string;
}

/** The pieces of all labels of one explanation. */
export interface LabelParts {
  parts: LabelPart[];
  /** The index of each token's part. */
  indices: Map<Token, number>;
}

/**
 * The pieces of one label, as pairs [start, end, start, end, …] of indexes into `parts`, ends
 * exclusive.
 */
export type LabelList = number[];

/** Takes in every token that has a text. */
export function createLabelParts(tokens: readonly Token[]): LabelParts {
  const labelParts: LabelParts = { parts: [], indices: new Map() };
  for (const token of tokens) {
    if (token.string === "") continue;
    labelParts.indices.set(token, labelParts.parts.length);
    labelParts.parts.push({
      ...summarize(token),
      text: token.string,
      inCharacterClass: token.stateData.context.charClassDepth > 0,
      target: getLabelTarget(token),
    });
  }
  return labelParts;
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

/** The pieces that a label is made of, in order. */
export function listLabelParts(label: LabelList, parts: readonly LabelPart[]): LabelPart[] {
  return label.flatMap((start, index) =>
    index % 2 === 0 ? parts.slice(start, label[index + 1]) : [],
  );
}

function summarize(token: Token): TokenSummary {
  return {
    type: token.type,
    kind: token.kind ?? null,
    error: token.error !== undefined,
    groupDepth: token.type === "group" ? (token.depth ?? null) : null,
  };
}

/** What gives a quantifier, a part of one or a separator of alternatives its colour. */
function getLabelTarget(token: Token): TokenSummary | null {
  switch (token.type) {
    case "quantifier":
      return token.quantifiedToken ? followTarget(token.quantifiedToken) : null;
    case "quantifier-modifier":
      return followTarget(token.modifiedToken);
    case "quantifier-multiplier":
      return followTarget(token.multipliedToken);
    case "alternator":
      return token.kind === "group" && token.parent ? summarize(token.parent) : null;
    default:
      return null;
  }
}

function followTarget(token: Token): TokenSummary {
  return getLabelTarget(token) ?? summarize(token);
}
