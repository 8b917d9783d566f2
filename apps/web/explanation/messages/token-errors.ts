import { ParserErrorCode, type ParserMode, type Token } from "@sievelab/regex-parser";
import {
  type ExplanationContent,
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

/** Names end at a hyphen or a blank; who wrote one into a name did not forget the delimiter behind it. */
function explainBrokenName({ error, string, position, stateData }: Token): ExplanationContent {
  if (
    error !== ParserErrorCode.GROUP_NAME_CLOSING_DELIMITER_MISSING &&
    error !== ParserErrorCode.REFERENCE_CLOSING_DELIMITER_MISSING
  ) {
    return null;
  }
  const [, opening = ""] = /([<'{])[^<'{]*$/.exec(string) ?? [];
  const [, sign, end] =
    /^([- ])[^()<>'{}]*(.)/.exec(stateData.env.source.slice(position.end)) ?? [];
  if (!sign || end !== closingDelimiters[opening]) return null;
  return message("Group names cannot contain {1}", literalContent(sign));
}
