/*
 * Builds the tokens of single characters: plain ones, ones behind a backslash, and ones given by a
 * hexadecimal escape. `pcre2.ts` passes these functions to its tokenizers as `tokenFn`, so the
 * text is already matched when they run. Each leaves the common work to a family builder and adds
 * the errors that depend on Unicode parsing, on substitution mode or on the character itself.
 */
import {
  createEscapedLiteralToken,
  createHexEscapeToken,
  createPlainTextToken,
} from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  isAsciiDigit,
  isExtendedWhitespace,
  isLowerAscii,
  isSurrogate,
  isUpperAscii,
} from "../../frame/scanner.ts";
import type { ParserState } from "../../frame/state.ts";
import { insideCharClass, type TokenContext } from "../../frame/templates.ts";
import {
  setTokenError,
  type TextEscapeToken,
  type TextToken,
  type TokenResult,
} from "../../frame/tokens.ts";

const nul = "\0";
const LAST_PLAIN_VALUE = 0xffff;

/** Builds a plain character, ignored where extended mode passes over it. */
export function createPcrePlainTextToken(context: TokenContext): TokenResult<TextToken> {
  const { state, string } = context;
  // `codePointAt` joins a proper pair into a value above the surrogate range, so a hit here means
  // half a pair. Without Unicode parsing, halves pass as ordinary characters.
  const isLoneSurrogate = state.unicode.parsingEnabled && isSurrogate(string.codePointAt(0));
  let error: ParserErrorCode | undefined;
  if (isLoneSurrogate) error = ParserErrorCode.TOKEN_SURROGATE_UNPAIRED;
  else if (string === nul) error = ParserErrorCode.TOKEN_NULL_BYTE_NOT_ALLOWED;
  return createPlainTextToken(context, { ignoreToken: isIgnored(string, state), error });
}

function isIgnored(character: string, state: ParserState): boolean {
  const flags = state.flags.current;
  // Inside a class, "x" alone ignores nothing; "xx" passes over space and tab, but not over a
  // newline.
  if (insideCharClass(state)) {
    return flags.includes("xx") && (character === " " || character === "\t");
  }
  return (
    (flags.includes("x") || flags.includes("xx")) &&
    isExtendedWhitespace(character, state.env.flavor)
  );
}

export function isAsciiLetter(character: string): boolean {
  return isLowerAscii(character) || isUpperAscii(character);
}

/** Builds the token of a character behind a backslash; letters have no escapes but those read before. */
export function createPcre2EscapedLiteralToken(context: TokenContext): TokenResult<TextToken> {
  const character = context.string.slice(1);
  const isLetter = isAsciiLetter(character);
  let error: ParserErrorCode | undefined;
  // This comes first because letters would otherwise be reported as unrecognized. Digits fail only
  // here: outside a substitution, `\8` gets no error from this function.
  if (context.state.env.mode === "substitution" && (isLetter || isAsciiDigit(character))) {
    error = ParserErrorCode.ESCAPE_SUBSTITUTION_NOT_ALLOWED;
  } else if (isLetter) {
    error = ParserErrorCode.ESCAPE_UNRECOGNIZED;
  } else if (character === nul) {
    error = ParserErrorCode.TOKEN_NULL_BYTE_NOT_ALLOWED;
  }
  return createEscapedLiteralToken(context, { error });
}

/** Builds the token of a hexadecimal escape; "\x" without digits stands for the character zero. */
export function createPcreHexEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  const isBare = context.string === "\\x";
  const result = createHexEscapeToken(context, isBare ? { hex: "00" } : {});
  const { token } = result;
  // With Unicode parsing `\x{d800}` is refused; without it that value passes, and the limit is
  // 0xffff, so `\x{10000}` is too large.
  if (context.state.unicode.parsingEnabled) {
    if (isSurrogate(token.charCode)) {
      setTokenError(token, ParserErrorCode.ESCAPE_HEX_SURROGATE_NOT_ALLOWED);
    }
  } else if ((token.charCode ?? 0) > LAST_PLAIN_VALUE) {
    setTokenError(token, ParserErrorCode.ESCAPE_HEX_VALUE_TOO_LARGE);
  }
  return result;
}
