import { getFlavorFlags, ParserErrorCode, type Token } from "@sievelab/regex-parser";
import { getDelimiterPrefix } from "../../engines/index.ts";
import {
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";
import { adviseTo } from "./advice.ts";
import { getParserErrorMessage } from "./parser-error-messages.ts";

/** Says how to write a delimiter, or that it doesn't belong there. */
export function explainDelimiter(token: Token): ExplanationContent {
  const { string, stateData } = token;
  const { flavor, mode } = stateData.env;
  // A pattern is a raw string, a replacement is not.
  if (flavor === "rust" && mode === "substitution") return adviseTo(`\\${string}`);
  const typed = findTypedDelimiter(token);
  if (typed) {
    return message(
      "Leave out {1}: delimiters and flags stand beside the pattern. To match {2}, write {3}.",
      ...[typed, string, writeDelimiter(token)].map((text) => syntaxContent(text, "sample")),
    );
  }
  // Between several quotes .NET knows no escapes.
  if (flavor === "dotnet" && string.startsWith('""')) {
    return message("Token conflicts with the selected delimiter");
  }
  const text = getParserErrorMessage(ParserErrorCode.TOKEN_DELIMITER_UNESCAPED, flavor);
  if (flavor === "golang") return text;
  const wayOut = flavor === "rust" ? message("Change delimiter") : adviseTo(writeDelimiter(token));
  return [text, " — ", wayOut];
}

function writeDelimiter({ string, stateData }: Token): string {
  const { flavor } = stateData.env;
  if (flavor === "dotnet" && /^\\?"$/.test(string)) return '""';
  // In these a backslash hides no delimiter, but the engine knows characters by their numbers.
  const isRaw = flavor === "golang" || flavor === "rust" || flavor === "dotnet";
  return isRaw
    ? string.replace(/./g, (character) => `\\x${character.charCodeAt(0).toString(16)}`)
    : `\\${string}`;
}

/**
 * What somebody typed around a pattern although it stands there already: the beginning, or the end with its flags.
 * Quotes alone are rather meant to be found.
 */
function findTypedDelimiter({ string, position, stateData }: Token): string | undefined {
  const { delimiter, flavor, mode, source } = stateData.env;
  const beginning = getDelimiterPrefix(flavor, delimiter) + string;
  const isWrapped = source.startsWith(beginning);
  if (mode !== "regex" || (string !== "/" && !(isWrapped && beginning !== string)))
    return undefined;
  if (isWrapped && position.end === beginning.length) return beginning;
  const flags = source.slice(position.end);
  const available = getFlavorFlags(flavor).getAvailable();
  const isEnd = [...flags].every((flag) => available.has(flag));
  return isEnd && (isWrapped || flags === "" || flags.includes("g")) ? string + flags : undefined;
}
