import { containsChar, union } from "./char-set.ts";
import { knownPropertySet } from "./properties.ts";
import { codePointAt, codePointBefore } from "./text.ts";

const lettersAndDigits = knownPropertySet("javaLetterOrDigit");
const marks = knownPropertySet("Mn");

/** What `\b` holds to be parts of words, apart from marks. */
export const wordChars = union(lettersAndDigits, [0x5f, 0x60]);

/** The same with the flag UNICODE_CHARACTER_CLASS, marks included. */
export const unicodeWordChars = knownPropertySet("IsWord");

/** A mark belongs to a word if the letter or digit that it stands on does. */
function isInWord(text: Uint16Array, codePoint: number, position: number): boolean {
  if (containsChar(wordChars, codePoint)) return true;
  if (!containsChar(marks, codePoint)) return false;
  for (let index = position; index >= 0; index--) {
    const before = codePointAt(text, index);
    if (containsChar(lettersAndDigits, before)) return true;
    if (!containsChar(marks, before)) return false;
  }
  return false;
}

export function isWordBoundary(text: Uint16Array, position: number): boolean {
  const left = position > 0 && isInWord(text, codePointBefore(text, position), position - 1);
  const right = position < text.length && isInWord(text, codePointAt(text, position), position);
  return left !== right;
}

export function isUnicodeWordBoundary(text: Uint16Array, position: number): boolean {
  const left = position > 0 && containsChar(unicodeWordChars, codePointBefore(text, position));
  const right =
    position < text.length && containsChar(unicodeWordChars, codePointAt(text, position));
  return left !== right;
}
