/*
 * Explains the parts of a replacement string that change letter case or insert text from the
 * search. Both functions choose their text by the kind of the token; for insertions, the flavour
 * can override the common wording.
 */
import type { TokenOf } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";

/** Explains what changes the case of the replacement text after it. */
export function explainCaseModifier({ kind }: TokenOf<"case-modifier">): ExplanationContent {
  // The end marker is answered first, because it has no letter case and would otherwise be
  // described as a lowercase conversion.
  if (kind === "end") {
    return message(
      "Terminates any previous text transformation (initiated with either \\U or \\L)",
    );
  }
  const isUpper = kind === "uppercase" || kind === "oneshot-uppercase";
  const letterCase = message(isUpper ? "uppercase" : "lowercase");
  // The two lasting kinds name `\E` as their end. The other kinds affect a single character, so
  // `oneshot-uppercase` reads "Converts the next replacement character to uppercase".
  return kind === "uppercase" || kind === "lowercase"
    ? message(
        "Converts all subsequent replacement text to {1} until {2} is encountered",
        letterCase,
        syntaxContent("\\E"),
      )
    : message("Converts the next replacement character to {1}", letterCase);
}

/** Explains what a replacement takes from the search. */
export function explainInsertion({
  kind,
  stateData,
}: TokenOf<"text-insertion">): ExplanationContent {
  // The prefix covers both `posix_ere` and `posix_bre`. A kind without a POSIX text, such as
  // `full-match`, falls back to the common one.
  const isPosix = stateData.env.flavor.startsWith("posix");
  return message((isPosix && posixInsertionTexts[kind]) || insertionTexts[kind]);
}

/**
 * This record requires a text for every kind the parser knows, so the fallback can't come up
 * empty; the POSIX table is partial because it holds only the differences.
 */
type InsertionTexts = Record<TokenOf<"text-insertion">["kind"], TextKey>;

const insertionTexts: InsertionTexts = {
  "full-match": "inserts the matched substring",
  "precedes-match": "inserts the portion of the string that precedes the matched substring",
  "follows-match": "inserts the portion of the string that follows the matched substring",
  "input-string": "inserts the entire input string",
  "last-group": "inserts the text from the highest-numbered capturing group that matched",
  "highest-group": "inserts the text from the highest-numbered capturing group",
  "regex-mark":
    "inserts the name assigned by the last named backtracking control verb on the successful matching path",
};

/** What is something else in the POSIX flavours. */
const posixInsertionTexts: Partial<InsertionTexts> = {
  "precedes-match": "inserts the portion of the string between the previous match and this one",
  "last-group": "inserts the text from the capturing group that was closed last",
};
