import {
  getOwningToken,
  getTokenAtOffset,
  getTokenHighlight,
  isCompleteAndValid,
  type ParseResult,
  reparseLike,
  type SyntaxTemplate,
} from "@sievelab/regex-parser";

/** A text in place of a stretch of the pattern, in UTF-16 code units. */
export interface TextChange {
  from: number;
  to: number;
  text: string;
}

/** What the parser makes of a form written into the pattern. */
export type InsertionProbe = { parseResult: ParseResult } & (
  | { type: "incomplete" | "different" }
  /** Where the token ends that was read, and where it ends with all that belongs to it. */
  | { type: "exact"; tokenEnd: number; end: number }
);

export function applyChange(source: string, { from, to, text }: TextChange): string {
  return source.slice(0, from) + text + source.slice(to);
}

/** Parses the pattern as it would be after a change that writes an instance of a template. */
export function probeInsertion(
  earlier: ParseResult,
  syntax: SyntaxTemplate,
  change: TextChange,
): InsertionProbe {
  const parseResult = reparseLike(applyChange(earlier.source, change), earlier);
  const token = getOwningToken(getTokenAtOffset(parseResult.tokens, change.from).containingToken);
  if (!token?.syntax) return { type: "incomplete", parseResult };
  if (token.syntax !== syntax) return { type: "different", parseResult };
  const { primary } = getTokenHighlight(token);
  if (!primary || !isCompleteAndValid(token) || token.position.start !== change.from) {
    return { type: "incomplete", parseResult };
  }
  return { type: "exact", tokenEnd: token.position.end, end: primary.end, parseResult };
}
