// biome-ignore-all lint/suspicious/noTemplateCurlyInString: Perl writes its variables like this.
import {
  createSubstitutionParserOptions,
  parseRegex,
  parseSubstitution,
  type Token,
  type TokenOf,
} from "@sievelab/regex-parser";
import { PARSER_FEATURE_FLAGS } from "../../../engines/index.ts";
import type { ProgramInput } from "../code-language.ts";
import { quotePerl } from "./quote-text.ts";

/** Reads the replacement for the groups of the pattern; null when it has an error. */
function parseReplacement(input: ProgramInput): readonly Token[] | null {
  const { regex, flags, delimiter, flavor, substString } = input;
  const { state } = parseRegex(regex, {
    flavor,
    flags,
    delimiter,
    featureFlags: PARSER_FEATURE_FLAGS,
    invalidFlagsBehavior: "sanitize",
  });
  const { patternError, tokens } = parseSubstitution(
    substString,
    createSubstitutionParserOptions({
      flavor,
      flags,
      featureFlags: PARSER_FEATURE_FLAGS,
      captureGroupCount: state.status.captureGroupCount,
      subpatternNames: state.tables.subpatternNames,
      subpatternByNumber: state.tables.subpatternByNumber,
    }),
  );
  return patternError ? null : tokens;
}

/** Joins the parts; null when one of them has no form in the target. */
function joinParts(parts: readonly (string | null)[]): string | null {
  return parts.includes(null) ? null : parts.join("");
}

/** The code point that a token of plain text stands for; undefined when it stands for none. */
function getCodePoint(token: TokenOf<"text"> | TokenOf<"text-escape">): number | undefined {
  return (token.type === "text" ? token.codePoint : undefined) ?? token.charCode;
}

const sedEscapes = new Map([
  [0x00, "\\x00"],
  [0x07, "\\a"],
  [0x08, "\\x08"],
  [0x09, "\\t"],
  [0x0a, "\\n"],
  [0x0b, "\\v"],
  [0x0c, "\\f"],
  [0x0d, "\\r"],
  [0x1b, "\\x1b"],
  [0x26, "\\&"],
  [0x5c, "\\\\"],
]);

function toSedPart(token: Token): string | null {
  switch (token.type) {
    case "backreference": {
      const { kind, reference } = token;
      const isDigit = typeof reference === "number" && reference >= 1 && reference <= 9;
      return kind === "numeric" && isDigit ? `\\${reference}` : null;
    }
    case "text-insertion":
      return token.kind === "full-match" ? "&" : null;
    case "case-modifier":
      return token.string;
    case "text":
    case "text-escape": {
      const codePoint = getCodePoint(token);
      if (codePoint === undefined) return null;
      return sedEscapes.get(codePoint) ?? String.fromCodePoint(codePoint);
    }
    default:
      return null;
  }
}

/** The replacement as GNU sed reads it; null when sed cannot say it. */
export function toSedReplacement(input: ProgramInput): string | null {
  return joinParts(parseReplacement(input)?.map(toSedPart) ?? [null]);
}

const perlInsertions: Partial<Record<TokenOf<"text-insertion">["kind"], string>> = {
  "full-match": "${^MATCH}",
  "precedes-match": "${^PREMATCH}",
  "follows-match": "${^POSTMATCH}",
  // The variable of the generated program.
  "input-string": "${str}",
};

const perlCaseModifiers: Record<TokenOf<"case-modifier">["kind"], string> = {
  uppercase: "\\U",
  lowercase: "\\L",
  "oneshot-uppercase": "\\u",
  "oneshot-lowercase": "\\l",
  end: "\\E",
};

function toPerlReference({ kind, reference }: TokenOf<"backreference">): string | null {
  if (reference === undefined) return null;
  if (kind === "named") return /^[A-Za-z_]\w*$/.test(`${reference}`) ? `$+{${reference}}` : null;
  return reference === 0 ? "${^MATCH}" : `\${${reference}}`;
}

function toPerlPart(token: Token): string | null {
  switch (token.type) {
    case "backreference":
      return toPerlReference(token);
    case "text-insertion":
      return perlInsertions[token.kind] ?? null;
    case "case-modifier":
      return perlCaseModifiers[token.kind];
    case "text":
    case "text-escape": {
      const codePoint = getCodePoint(token);
      return codePoint === undefined ? null : quotePerlText(String.fromCodePoint(codePoint));
    }
    default:
      return null;
  }
}

function quotePerlText(text: string): string {
  return quotePerl(text).slice(1, -1).replaceAll("/", "\\x{2f}");
}

/** The replacement as it stands in Perl's `s///`; null when Perl cannot say it. */
export function toPerlReplacement(input: ProgramInput): string | null {
  return joinParts(parseReplacement(input)?.map(toPerlPart) ?? [null]);
}
