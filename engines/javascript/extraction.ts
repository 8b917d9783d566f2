/** Put before and after each replacement, so that it can be found again in the whole text. */
export const EXTRACTION_RESULT_SEPARATOR = "\u0001svlab\u0001";

/** Joins what stands between pairs of separators, and counts the pairs. */
export function joinExtractedPieces(marked: string): { result: string; replacements: number } {
  // Outside, inside, outside, inside, …; a last piece without its closing separator does not count.
  const parts = marked.split(EXTRACTION_RESULT_SEPARATOR);
  const pieces = parts.filter((_, index) => index % 2 === 1 && index < parts.length - 1);
  return { result: pieces.join(""), replacements: pieces.length };
}
