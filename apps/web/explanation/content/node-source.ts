import {
  getTokenHighlight,
  type Token,
  type TokenHighlight,
  type TokenType,
} from "@sievelab/regex-parser";
import type { LabelList, LabelParts } from "./label-parts.ts";

/** What a part of the explanation is about. */
export interface ExplanationNodeSource {
  /** Its own within one tree, or within one list of errors. */
  id: number;
  type: TokenType;
  /** In UTF-16 code units of the pattern, end exclusive. */
  position: { start: number; end: number };
  /** What lights up in the pattern while the part is hovered. */
  marker: TokenHighlight;
  label: LabelList;
}

/** Describes a token; with `isSpan` it stands for all of the pattern up to the end of its label. */
export function createNodeSource(
  id: number,
  token: Token,
  label: LabelList,
  { tokens }: LabelParts,
  isSpan = false,
): ExplanationNodeSource {
  const lastToken = tokens[(label.at(-1) ?? 0) - 1] ?? token;
  const span = { start: token.position.start, end: lastToken.position.end };
  return {
    id,
    type: token.type,
    position: isSpan ? span : token.position,
    marker: isSpan ? { primary: span } : getTokenHighlight(token),
    // The text of a comment stands in its content.
    label: token.type === "comment" && !token.error ? [] : label,
  };
}
