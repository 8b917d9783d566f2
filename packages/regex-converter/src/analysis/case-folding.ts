import type { StateView, Token, TokenOf } from "@sievelab/regex-parser";
import { getLiteralCodePoint } from "../sets/token-sets.ts";

/** Whether an engine that ignores case knows the cases of all letters, and not only of those of ASCII. */
export function foldsAllLetters({ env, flags }: StateView): boolean {
  switch (env.flavor) {
    case "pcre":
    case "pcre2":
    case "rust":
    case "java":
      // In Rust "U" swaps the greed of quantifiers, as it does in PCRE.
      return flags.current.includes("u");
    case "python":
      return !flags.current.includes("a");
    default:
      return true;
  }
}

/**
 * Whether letters of ASCII have no case beyond it although the pattern's flags let others have one: the long s is no "s",
 * nor is the sign for Kelvin a "k".
 */
export function restrictsCase({ flags: { initial, current } }: StateView): boolean {
  if (!current.includes("i")) return false;
  return current.includes("r") || (initial.includes("u") && !current.includes("u"));
}

/** Whether a token stands for a letter of ASCII that has a case beyond it, or for a range that holds one. */
export function hasCaseBeyond(token: Token, letters = "KSks"): boolean {
  const isRange = token.type === "character-range";
  const first = getLiteralCodePoint(isRange ? token.leftToken : token) ?? Infinity;
  const last = getLiteralCodePoint(isRange ? token.rightToken : token) ?? -Infinity;
  return [...letters].some((letter) => {
    const code = letter.charCodeAt(0);
    return code >= first && code <= last;
  });
}

/** Letters, most of them Greek, that have more than a small and a capital form. */
const manyForms = "µſ\u0345ΒβϐΕεϵΘθϑϴΙι\u1fbeΚκϰΜμΠπϖΡρϱΣσςΦφϕṠṡẛ\u2126\u212a\u212b";

const manyFormsCodePoints = Array.from(manyForms, (letter) => letter.charCodeAt(0));

/** Letters whose other case hardly two engines agree on. */
const oddLetters = /[\u0130\u0131\u1e9e\u1c80-\u1c88\ufb05\ufb06]/;

export function hasOddCase(token: Token): boolean {
  return oddLetters.test(String.fromCodePoint(getLiteralCodePoint(token) ?? 0));
}

/** Whether an engine may know other cases of a letter than another engine that knows the cases of all scripts. */
export function hasManyForms(token: Token): boolean {
  return manyForms.includes(String.fromCodePoint(getLiteralCodePoint(token) ?? 0));
}

/** Whether a range holds such letters; ignoring case, engines add their other forms each in its own way. */
export function holdsManyForms({ leftToken, rightToken }: TokenOf<"character-range">): boolean {
  const first = getLiteralCodePoint(leftToken) ?? 0;
  const last = getLiteralCodePoint(rightToken) ?? 0;
  return manyFormsCodePoints.some((letter) => letter >= first && letter <= last);
}

/** Whether a range holds something else once both its ends are small letters. */
export function changesWhenFolded({ leftToken, rightToken }: TokenOf<"character-range">): boolean {
  return getStepToSmall(leftToken) !== getStepToSmall(rightToken);
}

function getStepToSmall(token: Token | undefined): number {
  const codePoint = getLiteralCodePoint(token) ?? 0;
  return (String.fromCodePoint(codePoint).toLowerCase().codePointAt(0) ?? 0) - codePoint;
}

/** Whether a token stands for a letter outside ASCII whose case is ignored. */
export function ignoresWideCase(token: Token): boolean {
  if (!token.stateData.flags.current.includes("i")) return false;
  const codePoint = getLiteralCodePoint(token);
  if (codePoint === undefined || codePoint < 128) return false;
  const character = String.fromCodePoint(codePoint);
  return character.toLowerCase() !== character.toUpperCase();
}

/** Whether JavaScript knows the letter's other case with flag u only, as that of the Kelvin sign. */
export function needsFlagForCase(token: Token): boolean {
  if (!ignoresWideCase(token)) return false;
  const letter = String.fromCodePoint(getLiteralCodePoint(token) ?? 0);
  return /[\u017f\u1e9e\u2126\u212a\u212b]/.test(letter);
}

/** Whether a token stands for a letter whose cases beyond ASCII, such as the long s, flag u asks for. */
export function asksForAllCases(token: Token): boolean {
  const flags = token.stateData.flags.current;
  if (!flags.includes("i") || !flags.includes("u")) return false;
  return /^[a-z]$/i.test(String.fromCodePoint(getLiteralCodePoint(token) ?? 0));
}
