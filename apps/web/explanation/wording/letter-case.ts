import type { RegexFlavor, Token } from "@sievelab/regex-parser";
import {
  type ExplanationContent,
  messageContent as message,
} from "../content/explanation-content.ts";

/** Says whether upper and lower case are the same for a text; null for one without letters. */
export function describeCaseSensitivity(token: Token, text: string): ExplanationContent {
  if (!hasCase(text)) return null;
  if (!ignoresCase(token)) return message("(case sensitive)");
  const isOnlyPartly = hasCase(text.replace(/\p{ASCII}/gu, "")) && !foldsBeyondAscii(token);
  return message(isOnlyPartly ? "(case insensitive for ASCII letters only)" : "(case insensitive)");
}

/** Says of letters of one case what flag "i" makes of them: those of the other case match too. */
export function withFoldedCase(token: Token, text: ExplanationContent): ExplanationContent {
  if (!ignoresCase(token)) return text;
  const { env, unicode } = token.stateData;
  // There it means any letter, also one that has no case.
  const takesAllLetters = isPosix(env.flavor) || (env.flavor === "pcre" && unicode.matchingEnabled);
  const letters = takesAllLetters ? message("a Unicode letter") : text;
  return message("{1} (case insensitive)", letters);
}

const isPosix = (flavor: RegexFlavor): boolean => flavor === "posix_ere" || flavor === "posix_bre";

const hasCase = (text: string): boolean => text.toLowerCase() !== text.toUpperCase();

export const ignoresCase = ({ stateData }: Token): boolean => stateData.flags.current.includes("i");

/** Whether "É" and "é" are the same where upper and lower case are. */
function foldsBeyondAscii({ stateData: { env, flags, unicode } }: Token): boolean {
  switch (env.flavor) {
    case "javascript":
    case "golang":
      return true;
    case "java":
      return flags.current.includes("u") || flags.current.includes("U");
    case "pcre":
      return unicode.parsingEnabled;
    case "pcre2":
      return unicode.parsingEnabled || unicode.matchingEnabled;
    default:
      return unicode.matchingEnabled;
  }
}
