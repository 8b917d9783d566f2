import { ParserErrorCode, type Token } from "@sievelab/regex-parser";
import {
  type ExplanationContent,
  literalContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";
import { explainForeignSyntax } from "./foreign-syntax.ts";
import { getParserErrorMessage } from "./parser-error-messages.ts";
import { explainReplacementSlip } from "./replacement-slips.ts";

/** Says what is wrong with a token where it stands. */
export function explainTokenError(token: Token, error: ParserErrorCode): ExplanationContent {
  if (error === ParserErrorCode.TOKEN_DELIMITER_UNESCAPED) return explainDelimiter(token);
  const { flavor, mode } = token.stateData.env;
  const slip =
    mode === "substitution" ? explainReplacementSlip(token) : explainForeignSyntax(token);
  return slip ?? explainBrokenName(token) ?? getParserErrorMessage(error, flavor);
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

function explainDelimiter({ string, stateData }: Token): ExplanationContent {
  const { flavor, mode } = stateData.env;
  // A pattern is a raw string, a replacement is not.
  if (flavor === "rust" && mode === "substitution") {
    return message("Write {1} here", syntaxContent(`\\${string}`, "sample"));
  }
  // Between several quotes .NET knows no escapes.
  if (flavor === "dotnet" && string.startsWith('""')) {
    return message("Token conflicts with the selected delimiter");
  }
  const text = getParserErrorMessage(ParserErrorCode.TOKEN_DELIMITER_UNESCAPED, flavor);
  // These two have no way to write it, but Rust has other delimiters.
  if (flavor === "rust") return [text, " — ", message("Change delimiter")];
  if (flavor === "golang") return text;
  const escaped = flavor === "dotnet" ? '""' : `\\${string}`;
  return [text, " — ", message("Write {1} here", syntaxContent(escaped, "sample"))];
}
