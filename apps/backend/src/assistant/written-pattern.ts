import {
  getClosingDelimiter,
  type ParseResult,
  parseRegex,
  parseSubstitution,
} from "@sievelab/regex-parser";
import type { RegexData } from "@sievelab/schemas";

/** A pattern between slashes, and one in a raw string, as programs have them. */
const literals = [
  /^\/(?<regex>(?:[^/\\[]|\\.|\[(?:[^\]\\]|\\.)*\])+)\/(?<flags>[a-z]*)$/is,
  /^r(["'])(?<regex>.+)\1$/s,
];

/**
 * Fits a pattern, flags or both into the place of others: out of the literal that they may stand in, and
 * in between the delimiters that are there.
 */
export function fitRegex(
  { regex, flags }: { regex?: string | undefined; flags?: string | undefined },
  present: RegexData,
): { regex?: string; flags?: string } {
  const taken = regex === undefined || regex === present.regex ? null : takeFromLiteral(regex);
  const letters = flags ?? (taken?.flags && joinFlags(present.flags, taken.flags));
  const fitted = letters === undefined ? {} : { flags: fitFlags(letters, present) };
  if (regex === undefined) return fitted;
  const fittedRegex = taken
    ? escapeDelimiters({ ...present, ...fitted, regex: taken.regex })
    : regex;
  return { ...fitted, regex: fittedRegex };
}

/** A plain path such as "/usr/" is no literal. */
function takeFromLiteral(text: string): { regex: string; flags?: string | undefined } {
  for (const literal of literals) {
    const { regex, flags } = literal.exec(text)?.groups ?? {};
    if (regex && /[\\^$.*+?()[\]{}|]/.test(regex)) return { regex, flags };
  }
  return { regex: text };
}

const joinFlags = (flags: string, more: string) =>
  flags + [...more].filter((flag) => !flags.includes(flag)).join("");

/** Without Unicode mode Rust refuses even the dot, and few think of it. */
const fitFlags = (flags: string, present: RegexData) =>
  present.flavor !== "rust" || flags.includes("u") || flags === present.flags ? flags : `${flags}u`;

function escapeDelimiters({ regex, ...rest }: RegexData): string {
  const options = { ...rest, invalidFlagsBehavior: "sanitize" } as const;
  const end = getClosingDelimiter(rest.flavor, rest.delimiter);
  return escapeEnds(regex, end, (text) => parseRegex(text, options));
}

/** Fits a replacement into its place, which has one line; Rust's are read as what stands between quotes. */
export function fitReplacement(replacement: string, flavor: RegexData["flavor"]): string {
  const line = replacement.replaceAll("\n", "\\n").replaceAll("\r", "\\r");
  if (flavor !== "rust") return line;
  const options = { flavor, flags: "", delimiter: '"' };
  return escapeEnds(line, '"', (text) => parseSubstitution(text, options));
}

/** Escapes what would end the text, in the way that the flavour knows; `parse` finds it. */
function escapeEnds(text: string, end: string, parse: (text: string) => ParseResult): string {
  const codes = [...end].map((sign) => `\\x${sign.charCodeAt(0).toString(16)}`).join("");
  const escaped = [`\\${end}`, end + end, codes].find((spelling) => !parse(spelling).patternError);
  if (!escaped) return text;
  return parse(text)
    .tokens.filter(({ error, string }) => error && (string === end || string === `\\${end}`))
    .reduceRight(
      (fitted, { position }) =>
        fitted.slice(0, position.start) + escaped + fitted.slice(position.end),
      text,
    );
}
