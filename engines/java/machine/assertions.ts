/*
 * Decides the zero-width conditions of a pattern by looking at the code units around a position.
 * Most need the text alone; `lastMatchEnd` and `clusterBoundary` also read what the running search
 * has noted in the machine. Nothing is changed here, so a condition can be asked again after
 * backtracking.
 */
import type { Assertion } from "../pattern/node.ts";
import { isClusterBoundary } from "../unicode/grapheme-clusters.ts";
import { isLineEnd } from "../unicode/text.ts";
import { isUnicodeWordBoundary, isWordBoundary } from "../unicode/words.ts";
import type { Machine } from "./machine.ts";

/**
 * Tells the middle of a CR LF pair, which counts as one line end: in "a\r\nb" that is position 2.
 */
function isBetweenCrLf(text: Uint16Array, position: number): boolean {
  return text[position] === 0x0a && position > 0 && text[position - 1] === 0x0d;
}

/** Whether a condition holds at a position of the machine's text. */
export function assertionHolds(assertion: Assertion, machine: Machine, position: number): boolean {
  const { text } = machine;
  const end = text.length;
  switch (assertion) {
    case "textStart":
      return position === 0;
    case "textEnd":
      return position === end;
    case "lastMatchEnd":
      return position === machine.lastMatchEnd;
    case "lineStart":
      // This comes before the test for position 0, so an empty text has no line start, nor has the
      // place behind a final line end.
      if (position === end) return false;
      if (position === 0) return true;
      return isLineEnd(text[position - 1]!) && !isBetweenCrLf(text, position);
    case "unixLineStart":
      return position !== end && (position === 0 || text[position - 1] === 0x0a);
    case "lineEnd":
      return position === end || (isLineEnd(text[position]!) && !isBetweenCrLf(text, position));
    case "unixLineEnd":
      return position === end || text[position] === 0x0a;
    case "textOrLastLineEnd":
      if (position === end) return true;
      // Two units before the end only a whole CR LF will do: "a\r\n" holds at 1 and 3, but not at
      // 2.
      if (position === end - 2) return text[position] === 0x0d && text[position + 1] === 0x0a;
      return position === end - 1 && isLineEnd(text[position]!) && !isBetweenCrLf(text, position);
    case "unixTextOrLastLineEnd":
      return position === end || (position === end - 1 && text[position] === 0x0a);
    case "wordBoundary":
      return isWordBoundary(text, position);
    case "noWordBoundary":
      return !isWordBoundary(text, position);
    case "unicodeWordBoundary":
      return isUnicodeWordBoundary(text, position);
    case "noUnicodeWordBoundary":
      return !isUnicodeWordBoundary(text, position);
    case "clusterBoundary":
      return isClusterBoundary(text, position, machine.reached);
  }
}
