import type { Assertion } from "../pattern/node.ts";
import { type CharSet, containsChar, union } from "../unicode/char-set.ts";
import { isClusterBoundary } from "../unicode/grapheme-clusters.ts";
import { knownPropertySet } from "../unicode/properties.ts";
import { codePointAt, codePointBefore, isLineEnd } from "../unicode/text.ts";
import type { Machine } from "./machine.ts";

function isBetweenCrLf(text: Uint16Array, position: number): boolean {
  return text[position] === 0x0a && position > 0 && text[position - 1] === 0x0d;
}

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

const lettersAndDigits = knownPropertySet("javaLetterOrDigit");
const wordChars = union(lettersAndDigits, [0x5f, 0x60]);
const marks = knownPropertySet("Mn");

/** The set of word characters behind an assertion about boundaries of words. */
export function wordCharsFor(assertion: Assertion): CharSet | undefined {
  switch (assertion) {
    case "wordBoundary":
    case "noWordBoundary":
      return wordChars;
    case "unicodeWordBoundary":
    case "noUnicodeWordBoundary":
      return knownPropertySet("IsWord");
    default:
      return undefined;
  }
}

/** A mark belongs to a word if the character that it stands on does. */
function isInWord(text: Uint16Array, codePoint: number, position: number): boolean {
  if (containsChar(wordChars, codePoint)) return true;
  if (codePoint < 0x300 || !containsChar(marks, codePoint)) return false;
  for (let index = position; index >= 0; index--) {
    const before = codePointAt(text, index);
    if (containsChar(lettersAndDigits, before)) return true;
    if (!containsChar(marks, before)) return false;
  }
  return false;
}

function isWordBoundary(text: Uint16Array, position: number): boolean {
  const left = position > 0 && isInWord(text, codePointBefore(text, position), position - 1);
  const right = position < text.length && isInWord(text, codePointAt(text, position), position);
  return left !== right;
}

function isUnicodeWordBoundary(text: Uint16Array, position: number): boolean {
  const wordChars = knownPropertySet("IsWord");
  const left = position > 0 && containsChar(wordChars, codePointBefore(text, position));
  return left !== (position < text.length && containsChar(wordChars, codePointAt(text, position)));
}
