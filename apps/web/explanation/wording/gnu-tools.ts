import type { Token } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  type ExplanationMessage,
  messageContent as message,
} from "../content/explanation-content.ts";
import { sample } from "./details.ts";

/**
 * Says what a token of a POSIX pattern is to the tools that most people write such patterns for, where that is
 * something else. One remark does for all of a kind, so only the first gets it.
 */
export function explainToGnuUser(token: Token): ExplanationMessage | undefined {
  const text = findRemark(token);
  if (!text) return undefined;
  let before = token.previousToken.physical;
  while (before && (before.string !== token.string || findRemark(before) !== text)) {
    before = before.previousToken.physical;
  }
  return before ? undefined : message(text, sample(token.string));
}

const takenLiterally: TextKey = "GNU grep and sed take {1} literally here.";

function findRemark({ type, string, stateData, position }: Token): TextKey | undefined {
  const { flavor, source } = stateData.env;
  if (flavor !== "posix_bre" && flavor !== "posix_ere") return undefined;
  if (stateData.context.charClassDepth > 0) {
    return type === "meta" && string.startsWith("\\") ? takenLiterally : undefined;
  }
  if (flavor === "posix_ere") {
    return type === "meta" && /^\\[a-z]$/i.test(string) && !/[wsb]/i.test(string)
      ? takenLiterally
      : undefined;
  }
  if (type === "text") {
    if (/^\\[+?|<>bBwWsS`']$/.test(string)) return "GNU grep and sed give {1} a special meaning.";
    return /^\\[fnrtv]$/.test(string) ? "GNU sed gives {1} a special meaning." : undefined;
  }
  // An anchor only at the edge of the pattern, of a group or of an alternative.
  const isInside =
    (string === "^" && !/(?:^|\\[(|])$/.test(source.slice(0, position.start))) ||
    (string === "$" && !/^(?:$|\\[)|])/.test(source.slice(position.end)));
  return isInside ? takenLiterally : undefined;
}
