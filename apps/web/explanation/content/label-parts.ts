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
  /** The token of each part, in the same order. */
  tokens: Token[];
  /** The index of each token's part. */
  indices: Map<Token, number>;
}

/**
 * The pieces of one label, as pairs [start, end, start, end, …] of indexes into `parts`, ends
 * exclusive.
 */
export type LabelList = number[];

/** Takes in every token that has a text. */
export function createLabelParts(tokens: readonly Token[] = []): LabelParts {
  const labelParts: LabelParts = { parts: [], tokens: [], indices: new Map() };
  for (const token of tokens) {
    if (token.string !== "") registerLabelPart(labelParts, token);
  }
  return labelParts;
}

/** The index of a token's part, which is made when the token is new. */
function registerLabelPart({ parts, tokens, indices }: LabelParts, token: Token): number {
  const known = indices.get(token);
  if (known !== undefined) return known;
  const index = parts.length;
  parts.push({
    ...summarize(token),
    text: token.string,
    inCharacterClass: token.stateData.context.charClassDepth > 0,
    target: getLabelTarget(token),
  });
  tokens.push(token);
  indices.set(token, index);
  return index;
}

/** Adds a token to the end of a label. */
export function appendLabelIndex(label: LabelList, token: Token, labelParts: LabelParts): void {
  if (token.string === "") return;
  const index = registerLabelPart(labelParts, token);
  if (label.at(-1) === index) label[label.length - 1] = index + 1;
  else label.push(index, index + 1);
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
