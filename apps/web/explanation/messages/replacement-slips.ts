import { ParserErrorCode, type RegexFlavor, type Token } from "@sievelab/regex-parser";
import { getFlavorInfo } from "../../engines/index.ts";
import {
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";

/** The errors of a flavour that writes a group or a dollar sign in another way. */
const possibleErrors = new Set<ParserErrorCode | undefined>([
  ParserErrorCode.ESCAPE_UNRECOGNIZED,
  ParserErrorCode.ESCAPE_SUBSTITUTION_NOT_ALLOWED,
  ParserErrorCode.GOLANG_ESCAPE_OCTAL_DIGIT_COUNT_INVALID,
  ParserErrorCode.TOKEN_CHARACTER_NOT_ALLOWED,
  ParserErrorCode.TOKEN_SYNTAX_UNSUPPORTED,
]);

/** Says how a flavour writes what stands in a replacement as others write it; null for other errors. */
export function explainReplacementSlip({ error, position, stateData }: Token): ExplanationContent {
  if (!possibleErrors.has(error)) return null;
  const { flavor, source } = stateData.env;
  const rest = source.slice(position.start);
  const [, digit, group = digit] =
    /^(?:\\([1-9])(?!\d)|(?:\\[gk]|\$)[<{](\w+)[>}])/.exec(rest) ?? [];
  if (group) {
    const spelling = syntaxContent(writeGroup(group, flavor), "sample");
    return message("{1} writes this as {2}", getFlavorInfo(flavor).label, spelling);
  }
  if (!/^\\?\$/.test(rest)) return null;
  return message("Write {1} here", syntaxContent(flavor === "java" ? "\\$" : "$$", "sample"));
}

function writeGroup(group: string, flavor: RegexFlavor): string {
  if (flavor === "python") return `\\g<${group}>`;
  const takesNumberInBraces = flavor !== "java" && flavor !== "javascript";
  return takesNumberInBraces || /\D/.test(group) ? `\${${group}}` : `$${group}`;
}
