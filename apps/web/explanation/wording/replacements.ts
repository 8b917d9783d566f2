import type { TokenOf } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";

/** Explains what changes the case of the replacement text after it. */
export function explainCaseModifier({ kind }: TokenOf<"case-modifier">): ExplanationContent {
  if (kind === "end") {
    return message(
      "Terminates any previous text transformation (initiated with either \\U or \\L)",
    );
  }
  const isUpper = kind === "uppercase" || kind === "oneshot-uppercase";
  const letterCase = message(isUpper ? "uppercase" : "lowercase");
  return kind === "uppercase" || kind === "lowercase"
    ? message(
        "Converts all subsequent replacement text to {1} until {2} is encountered",
        letterCase,
        syntaxContent("\\E"),
      )
    : message("Converts the next replacement character to {1}", letterCase);
}

/** What a replacement can take from the search. */
export const insertionTexts: Record<TokenOf<"text-insertion">["kind"], TextKey> = {
  "full-match": "inserts the matched substring",
  "precedes-match": "inserts the portion of the string that precedes the matched substring",
  "follows-match": "inserts the portion of the string that follows the matched substring",
  "input-string": "inserts the entire input string",
  "last-group": "inserts the text from the highest-numbered capturing group that matched",
  "highest-group": "inserts the text from the highest-numbered capturing group",
  "regex-mark":
    "inserts the name assigned by the last named backtracking control verb on the successful matching path",
};
