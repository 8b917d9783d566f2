import { getReferenceHighlights, type Token } from "@sievelab/regex-parser";

/** Every token that belongs to this one, directly or through others; itself when one leads back. */
function getRelatedTokens(token: Token): Set<Token> {
  const related = new Set<Token>();
  const waiting = [...token.relatedTokens];
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    if (related.has(next)) continue;
    related.add(next);
    waiting.push(...next.relatedTokens);
  }
  return related;
}

/** What lights up while the cursor stands before a token, in UTF-16 code units of the pattern. */
export function getRelatedRanges(token: Token): { start: number; end: number }[] {
  // What opens a first alternative stands for no text, yet has the place of its group's opener.
  const ranges = [...getRelatedTokens(token)]
    .filter(({ string }) => string !== "")
    .map(({ position }) => position);
  if (token.type !== "backreference" && token.type !== "subroutine") return ranges;
  const referred = getReferenceHighlights(token).flatMap(({ primary, secondary }) => [
    primary,
    secondary,
  ]);
  return [...ranges, ...referred.filter((range) => range !== undefined)];
}
