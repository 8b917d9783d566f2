import { ParserErrorCode, type RegexFlavor, type Token } from "@sievelab/regex-parser";
import {
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";
import { adviseSpelling, adviseTo } from "./advice.ts";

/** The errors of a flavour that inserts a group or a dollar sign in another way. */
const possibleErrors = new Set<ParserErrorCode | undefined>([
  ParserErrorCode.ESCAPE_UNRECOGNIZED,
  ParserErrorCode.ESCAPE_SUBSTITUTION_NOT_ALLOWED,
  ParserErrorCode.GOLANG_ESCAPE_OCTAL_DIGIT_COUNT_INVALID,
  ParserErrorCode.PYTHON_SUBSTITUTION_REFERENCE_INCOMPLETE,
  ParserErrorCode.TOKEN_CHARACTER_NOT_ALLOWED,
  ParserErrorCode.TOKEN_SYNTAX_UNSUPPORTED,
]);

/** How one flavour or another inserts a group, by its number or name, or the whole match. */
const insertion = /^(?:\\(\d\d?)(?!\d)|(?:\\[gk]|\$)[<{](\w+)[>}]|\$([a-z_]\w*)|\$(&))/i;

/** Says how a flavour writes what stands in a replacement as others write it; null for other errors. */
export function explainReplacementSlip({
  error,
  string,
  position,
  stateData,
}: Token): ExplanationContent {
  const { flavor, source } = stateData.env;
  if (error === ParserErrorCode.BACKREFERENCE_TARGET_MISSING) {
    // No name begins with a digit: it is a number in the wrong brackets, or without any before a letter.
    const [, number, text = ""] = /^\$[<{]?(\d+)(\w*)/.exec(string) ?? [];
    return number ? adviseTo(writeInsertion(number, flavor) + text) : null;
  }
  if (error === ParserErrorCode.BACKREFERENCE_NUMBER_OUT_OF_RANGE) {
    return explainMissingGroup(string, flavor);
  }
  if (!possibleErrors.has(error)) return null;
  // There the second dollar sign would be one more.
  if (flavor === "java" && source.startsWith("$$", position.start)) {
    return adviseSpelling(flavor, "$$", writeDollar(flavor));
  }
  const [text = "", ...groups] = insertion.exec(source.slice(position.start)) ?? [];
  const group = groups.find(Boolean);
  if (group) return adviseSpelling(flavor, text, writeInsertion(group, flavor));
  return /^\\?\$$/.test(string) ? adviseTo(writeDollar(flavor)) : null;
}

const writeDollar = (flavor: RegexFlavor) => (flavor === "java" ? "\\$" : "$$");

function explainMissingGroup(reference: string, flavor: RegexFlavor): ExplanationContent {
  const number = /\d+/.exec(reference)?.[0] ?? "";
  // It may be a price.
  return reference.startsWith("$")
    ? message(
        "The pattern has no group {1}: put a part of it in parentheses, or write {2} to insert {3}",
        number,
        syntaxContent(writeDollar(flavor) + reference.slice(1), "sample"),
        syntaxContent(reference, "sample"),
      )
    : message("The pattern has no group {1}: put a part of it in parentheses", number);
}

function writeInsertion(group: string, flavor: RegexFlavor): string {
  if (flavor === "python") return `\\g<${group}>`;
  if (group === "&" || group === "0") return "$0";
  const takesNumberInBraces = flavor !== "java" && flavor !== "javascript";
  return takesNumberInBraces || /\D/.test(group) ? `\${${group}}` : `$${group}`;
}
