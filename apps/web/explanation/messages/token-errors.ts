import { ParserErrorCode, type Token } from "@sievelab/regex-parser";
import {
  type ExplanationContent,
  literalContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";
import { explainForeignSyntax } from "./foreign-syntax.ts";
import { getParserErrorMessage } from "./parser-error-messages.ts";

/** Says what is wrong with a token where it stands. */
export function explainTokenError(token: Token, error: ParserErrorCode): ExplanationContent {
  return error === ParserErrorCode.TOKEN_DELIMITER_UNESCAPED
    ? explainDelimiter(token)
    : (explainForeignSyntax(token) ??
        explainBrokenName(token) ??
        getParserErrorMessage(error, token.stateData.env.flavor));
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
  const { flavor } = stateData.env;
  // Between several quotes .NET knows no escapes.
  if (flavor === "dotnet" && string.length > 1) {
    return message("Token conflicts with the selected delimiter");
  }
  const text = getParserErrorMessage(ParserErrorCode.TOKEN_DELIMITER_UNESCAPED, flavor);
  // These two have no way to write it.
  if (flavor === "rust" || flavor === "golang") return text;
  const escaped = flavor === "dotnet" ? string + string : `\\${string}`;
  return [text, " — ", message("Write {1} here", syntaxContent(escaped, "sample"))];
}

/** The erroneous tokens, without those that only share the fault of another one. */
export function listOwnErrors(
  tokens: readonly Token[],
): (readonly [token: Token, error: ParserErrorCode])[] {
  // Openers that were not read as such leave their closing parentheses alone.
  let brokenOpeners = 0;
  return tokens.flatMap((token) => {
    const { error } = token;
    if (!error || sharesFault(token)) return [];
    if (token.type === "group") {
      if (error === ParserErrorCode.GROUP_CLOSING_PARENTHESIS_UNMATCHED && brokenOpeners > 0) {
        brokenOpeners--;
        return [];
      }
      if (!token.isClosing && !token.closeGroup) brokenOpeners++;
    }
    return [[token, error] as const];
  });
}

/** Whether a token is in error because its opening parenthesis is, or what it repeats. */
function sharesFault(token: Token): boolean {
  const cause =
    token.type === "quantifier"
      ? token.previousToken.logical
      : token.type === "group"
        ? token.openGroup
        : undefined;
  return cause?.error !== undefined;
}
