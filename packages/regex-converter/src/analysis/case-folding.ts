import type { StateView, Token } from "@sievelab/regex-parser";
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

/** Whether a token stands for a letter outside ASCII whose case is ignored. */
export function ignoresWideCase(token: Token): boolean {
  if (!token.stateData.flags.current.includes("i")) return false;
  const codePoint = getLiteralCodePoint(token);
  if (codePoint === undefined || codePoint < 128) return false;
  const character = String.fromCodePoint(codePoint);
  return character.toLowerCase() !== character.toUpperCase();
}
