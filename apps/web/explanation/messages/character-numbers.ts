/*
 * Recognises a character written by its number in any of several notations and advises how the
 * token's own flavour writes that same character. One shared pattern is anchored in three ways: at
 * the error, just before it, and behind a hyphen. Whatever matched is turned into a code point and
 * spelled anew. The result is null when the error is of another kind or no such number stands
 * there.
 */
import { ParserErrorCode, type RegexFlavor, type Token } from "@sievelab/regex-parser";
import type { ExplanationContent } from "../content/explanation-content.ts";
import { adviseSpelling } from "./advice.ts";

const hex = String.raw`[\da-fA-F]`;
/**
 * A high surrogate (d800 to dbff) directly followed by a low one (dc00 to dfff), captured apart.
 * This has to be the first alternative in the pattern below, or the four-digit form would take the
 * first half alone.
 */
const halves = String.raw`u([dD][89abAB]${hex}{2})\\u([dD][c-fC-F]${hex}{2})`;

/** A character by its number, as one flavour or another writes it, also with digits left out. */
const number = String.raw`\\(?:${halves}|[ux]\{(${hex}{1,6})\}|u(${hex}{1,4})|x(${hex}{1,2})|U(${hex}{8}))`;
const numberHere = new RegExp(`^${number}`);
const rangeStart = new RegExp(`${number}$`);
const rangeEnd = new RegExp(`^-${number}`);

const possibleErrors = new Set<ParserErrorCode | undefined>([
  ParserErrorCode.ESCAPE_UNRECOGNIZED,
  ParserErrorCode.ESCAPE_UNICODE_INVALID,
  ParserErrorCode.ESCAPE_HEX_SURROGATE_NOT_ALLOWED,
  ParserErrorCode.JAVASCRIPT_ESCAPE_IDENTITY_INVALID,
  ParserErrorCode.TOKEN_SYNTAX_UNSUPPORTED,
]);

/** Braces that are none to the flavour end up in the range. */
const rangeErrors = new Set<ParserErrorCode | undefined>([
  ParserErrorCode.CHAR_CLASS_RANGE_ENDPOINT_INVALID,
  ParserErrorCode.CHAR_CLASS_RANGE_OUT_OF_ORDER,
]);

/** Says how a flavour writes a character by its number, where another one's way was taken. */
export function explainCharacterNumber({ error, position, stateData }: Token): ExplanationContent {
  const { flavor, source } = stateData.env;
  const after = source.slice(position.start);
  if (possibleErrors.has(error)) {
    const found = numberHere.exec(after);
    return found && adviseSpelling(flavor, found[0], writeCharacter(found, flavor));
  }
  if (!rangeErrors.has(error)) return null;
  const start = rangeStart.exec(source.slice(0, position.start));
  const end = rangeEnd.exec(after);
  if (!start || !end) return null;
  const range = `${writeCharacter(start, flavor)}-${writeCharacter(end, flavor)}`;
  const text = start[0] + end[0];
  // A range already spelled the flavour's way has some other fault, such as a start above its end,
  // and advice would only repeat it.
  return range === text ? null : adviseSpelling(flavor, text, range);
}

function writeCharacter([, high, low, ...numbers]: RegExpExecArray, flavor: RegexFlavor): string {
  const codePoint =
    high && low
      ? String.fromCharCode(Number.parseInt(high, 16), Number.parseInt(low, 16)).codePointAt(0)!
      : Number.parseInt(numbers.find(Boolean) ?? "", 16);
  const digits = codePoint.toString(16);
  const isLong = digits.length > 4;
  const unit = `\\u${digits.padStart(4, "0")}`;
  switch (flavor) {
    case "java":
      return isLong ? `\\x{${digits}}` : unit;
    case "python":
      return isLong ? `\\U${digits.padStart(8, "0")}` : unit;
    case "dotnet":
      return isLong ? writeHalves(codePoint) : unit;
    case "javascript":
      return isLong ? `\\u{${digits}}` : unit;
    case "posix_ere":
    case "posix_bre":
      return String.fromCodePoint(codePoint);
    case "rust":
      return `\\u{${digits}}`;
    default:
      return `\\x{${digits}}`;
  }
}

/**
 * Splitting by the empty string cuts between UTF-16 units. Surrogates have four hex digits
 * already, so no padding is needed.
 */
const writeHalves = (codePoint: number) =>
  String.fromCodePoint(codePoint)
    .split("")
    .map((half) => `\\u${half.charCodeAt(0).toString(16)}`)
    .join("");
