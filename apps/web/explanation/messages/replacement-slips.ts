import { ParserErrorCode, type RegexFlavor, type Token } from "@sievelab/regex-parser";
import { getFlavorInfo } from "../../engines/index.ts";
import {
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";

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
  if (!possibleErrors.has(error)) return null;
  const group = insertion.exec(source.slice(position.start))?.slice(1).find(Boolean);
  if (group) {
    const spelling = syntaxContent(writeInsertion(group, flavor), "sample");
    return message("{1} writes this as {2}", getFlavorInfo(flavor).label, spelling);
  }
  return /^\\?\$$/.test(string) ? adviseTo(flavor === "java" ? "\\$" : "$$") : null;
}

const adviseTo = (text: string) => message("Write {1} here", syntaxContent(text, "sample"));

function writeInsertion(group: string, flavor: RegexFlavor): string {
  if (flavor === "python") return `\\g<${group}>`;
  if (group === "&" || group === "0") return "$0";
  const takesNumberInBraces = flavor !== "java" && flavor !== "javascript";
  return takesNumberInBraces || /\D/.test(group) ? `\${${group}}` : `$${group}`;
}
