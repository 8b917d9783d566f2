import { getTokenHighlight, type Token, type TokenHighlight } from "@sievelab/regex-parser";
import type { LabelList } from "./label-parts.ts";

/** What a part of the explanation is about. */
export interface ExplanationNodeSource {
  /** Its own within one tree, or within one list of errors. */
  id: number;
  /** What lights up in the pattern while the part is hovered. */
  marker: TokenHighlight;
  label: LabelList;
}

/** Describes a token, or what stands at `position` when that is more or less than the token. */
export function createNodeSource(
  id: number,
  token: Token,
  label: LabelList,
  position = token.position,
): ExplanationNodeSource {
  return {
    id,
    marker: position === token.position ? getTokenHighlight(token) : { primary: position },
    // The text of a comment stands in its content.
    label: token.type === "comment" && !token.error ? [] : label,
  };
}
