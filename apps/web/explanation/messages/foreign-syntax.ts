import { ParserErrorCode, type RegexFlavor, type Token } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import { getFlavorInfo } from "../../engines/index.ts";
import {
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";

/** What a pattern can bring along from a flavour that has more, or writes it otherwise. */
interface ForeignSyntax {
  start: RegExp;
  name: TextKey;
  /** How flavours write it that have it. */
  spellings?: Partial<Record<RegexFlavor, string>>;
  /** The flavours without it; when left out, all that have no spelling. */
  lackedBy?: readonly RegexFlavor[];
}

const namedGroup = "(?<name>...)";

const foreignSyntaxes: readonly ForeignSyntax[] = [
  { start: /^\(\?=/, name: "Positive Lookahead" },
  { start: /^\(\?!/, name: "Negative Lookahead" },
  { start: /^\(\?<=/, name: "Positive Lookbehind" },
  { start: /^\(\?<!/, name: "Negative Lookbehind" },
  { start: /^\(\?>/, name: "Atomic Group" },
  { start: /^\(\?\|/, name: "Branch Reset Group" },
  { start: /^\(\?:/, name: "Non-Capturing Group" },
  { start: /^\(\?#/, name: "Comment" },
  { start: /^\(\*\w/, name: "Verb" },
  { start: /^\(\?\(\?[=!]/, name: "Lookahead conditional" },
  { start: /^\(\?\(\?<[=!]/, name: "Lookbehind conditional" },
  { start: /^\(\?\(/, name: "Conditional" },
  { start: /^(?:\(\?(?:R|&|P>|[+-]?\d)|\\g[<'])/, name: "Subroutine" },
  {
    start: /^\(\?(?:P?<|')\w/,
    name: "Named Capturing Group",
    spellings: {
      javascript: namedGroup,
      golang: namedGroup,
      java: namedGroup,
      dotnet: namedGroup,
      rust: namedGroup,
      python: "(?P<name>...)",
    },
  },
  {
    start: /^(?:\(\?P=|\\k)/,
    name: "Named Backreference",
    spellings: {
      javascript: "\\k<name>",
      java: "\\k<name>",
      dotnet: "\\k<name>",
      python: "(?P=name)",
    },
  },
  {
    start: /^\\(?:[1-9]|g\{)/,
    name: "Numeric Backreference",
    spellings: { javascript: "\\1", python: "\\1", java: "\\1", dotnet: "\\1" },
  },
  {
    start: /^\(\?[ims]*x/,
    name: "Extended: ignores white space and comments",
    lackedBy: ["javascript", "golang", "posix_ere"],
  },
  {
    start: /^\(\?[imsx-]+$/,
    name: "Modifier",
    spellings: { javascript: "(?i:...)", python: "(?-i:...)" },
    lackedBy: ["posix_ere"],
  },
  { start: /^\(\?[imsx-]+:/, name: "Modifier Group", lackedBy: ["posix_ere"] },
  { start: /^\\p/i, name: "Unicode Property", lackedBy: ["python"] },
  {
    start: /^(?:[*+?]|\{.*?\})\+/,
    name: "Possessive quantifier",
    lackedBy: ["javascript", "golang", "dotnet", "posix_ere"],
  },
  { start: /^(?:[*+?]|\{.*?\})\?/, name: "Lazy quantifier", lackedBy: ["posix_ere"] },
];

/** The errors that such syntax leads to, where the parser reads it as something else. */
const possibleErrors = new Set<ParserErrorCode | undefined>([
  ParserErrorCode.QUANTIFIER_AFTER_GROUP_OPEN,
  ParserErrorCode.QUANTIFIER_TARGET_NOT_QUANTIFIABLE,
  ParserErrorCode.GROUP_NAME_MISSING,
  ParserErrorCode.ESCAPE_UNRECOGNIZED,
  ParserErrorCode.JAVASCRIPT_ESCAPE_IDENTITY_INVALID,
]);

/** Names what the flavour of an erroneous token lacks, or how it writes that; null for other errors. */
export function explainForeignSyntax(token: Token): ExplanationContent {
  if (!possibleErrors.has(token.error)) return null;
  const { flavor } = token.stateData.env;
  const text = readSyntax(token);
  const syntax = foreignSyntaxes.find(({ start }) => start.test(text));
  if (!syntax) return null;
  const { name, spellings, lackedBy } = syntax;
  const { label } = getFlavorInfo(flavor);
  const spelling = spellings?.[flavor];
  if (spelling) return message("{1} writes this as {2}", label, syntaxContent(spelling, "sample"));
  if (lackedBy && !lackedBy.includes(flavor)) return null;
  return message("Not available in {1}: {2}", label, message(name));
}

/** The pattern from a token on, as far as its alternative goes; before a quantifier what it follows. */
function readSyntax(token: Token): string {
  const { parent, previousToken } = token;
  const followed = token.type === "quantifier" ? (previousToken.logical?.string ?? "") : "";
  const siblings = parent?.children ?? [];
  const rest = siblings.slice(siblings.indexOf(token)).map(({ string }) => string);
  const group = parent?.type === "alternator" ? parent.parent : undefined;
  const isBeforeBar = group?.type === "group" && (group.alternatives ?? 1) > 1;
  return followed + rest.join("") + (isBeforeBar ? "|" : "");
}
