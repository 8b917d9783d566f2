import type { Token } from "@sievelab/regex-parser";
import { getTokenClassName } from "./token-class-name.ts";

/** A stretch of a pattern in one look. */
export interface StyledTokenRun {
  string: string;
  /** Class names; none for text without a colour. */
  style: string | undefined;
  /** In UTF-16 code units of the pattern, end exclusive. */
  position: { start: number; end: number };
}

/** Joins neighbouring tokens that look the same. */
export function toStyledTokenRuns(tokens: readonly Token[]): StyledTokenRun[] {
  const runs: StyledTokenRun[] = [];
  for (const token of tokens) {
    if (token.string === "") continue;
    const style = getTokenClassName(token);
    const last = runs.at(-1);
    if (last && last.style === style && !isHalfOfPair(token)) {
      last.string += token.string;
      last.position.end = token.position.end;
    } else {
      runs.push({ string: token.string, style, position: { ...token.position } });
    }
  }
  return runs;
}

/** Half a character must not be drawn together with what stands before it. */
function isHalfOfPair(token: Token): boolean {
  return token.type === "text" && token.kind === "plain" && token.isSplitSurrogate === true;
}
