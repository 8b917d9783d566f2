import { ParserErrorCode, type ParserMode, type Token } from "@sievelab/regex-parser";
import {
  type ExplanationContent,
  emphasisContent,
  literalContent,
  messageContent as message,
} from "../content/explanation-content.ts";
import { explainCharacterNumber } from "./character-numbers.ts";
import { explainDelimiter } from "./delimiters.ts";
import { explainForeignSyntax } from "./foreign-syntax.ts";
import { getParserErrorMessage } from "./parser-error-messages.ts";
import { explainPropertyName } from "./property-names.ts";
import { explainReplacementSlip } from "./replacement-slips.ts";
import { findWayOut } from "./ways-out.ts";

/** Each says how the flavour writes what was written as another one does; null for other errors. */
const slips: Record<ParserMode, ((token: Token) => ExplanationContent)[]> = {
  regex: [explainCharacterNumber, explainPropertyName, explainForeignSyntax, explainBrokenName],
  substitution: [explainReplacementSlip, explainBrokenName],
};

/** Says what is wrong with a token where it stands, and what to write instead where that is clear. */
export function explainTokenError(token: Token, error: ParserErrorCode): ExplanationContent {
  if (error === ParserErrorCode.TOKEN_DELIMITER_UNESCAPED) return explainDelimiter(token);
  const { flavor, mode } = token.stateData.env;
  for (const explain of slips[mode]) {
    const slip = explain(token);
    if (slip) return slip;
  }
  const text = getParserErrorMessage(error, flavor);
  const wayOut = findWayOut(token);
  return wayOut ? [text, " — ", wayOut] : text;
}

const closingDelimiters: Partial<Record<string, string>> = { "<": ">", "'": "'", "{": "}" };

const brokenNames: ReadonlySet<ParserErrorCode> = new Set([
  ParserErrorCode.GROUP_NAME_MISSING,
  ParserErrorCode.GROUP_NAME_CLOSING_DELIMITER_MISSING,
  ParserErrorCode.REFERENCE_CLOSING_DELIMITER_MISSING,
]);

/**
 * Names end at a hyphen, a blank or a letter that needs a flag; who wrote one into a name did not forget
 * the name or the delimiter behind it.
 */
function explainBrokenName({ error, string, position, stateData }: Token): ExplanationContent {
  if (error === undefined || !brokenNames.has(error)) return null;
  const { flavor, source } = stateData.env;
  const [letter] = /^[^\0-\x7f]/u.exec(source.slice(position.end)) ?? [];
  const isAscii = stateData.unicode.identifierParsingMode === "ascii";
  if (letter && /\p{L}/u.test(letter) && isAscii && flavor === "pcre2") {
    return message(
      "Group names with {1} need the flag {2}",
      literalContent(letter),
      emphasisContent("u", "flag"),
    );
  }
  const [, opening = ""] = /([<'{])[^<'{]*$/.exec(string) ?? [];
  const [, sign, end] = /^([- ])[^()<>'{}]*(.)/.exec(source.slice(position.end)) ?? [];
  if (!sign || end !== closingDelimiters[opening]) return null;
  return message("Group names cannot contain {1}", literalContent(sign));
}
