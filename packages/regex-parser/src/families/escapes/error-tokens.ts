import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  outsideCharClass,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import {
  type ErrorToken,
  type ExtraFields,
  makeKindedTokenResult,
  type TokenResult,
} from "../../frame/tokens.ts";
import { fixedTextsTokenizer } from "../fixed-texts.ts";

const defaultErrors: Record<ErrorToken["kind"], ParserErrorCode> = {
  "too-large-number": ParserErrorCode.TOKEN_NUMBER_TOO_LARGE,
  "unescaped-delimiter": ParserErrorCode.TOKEN_DELIMITER_UNESCAPED,
  "trailing-backslash": ParserErrorCode.ESCAPE_TRAILING_BACKSLASH,
  "disallowed-character": ParserErrorCode.TOKEN_CHARACTER_NOT_ALLOWED,
  "invalid-in-char-class": ParserErrorCode.CHAR_CLASS_TOKEN_NOT_ALLOWED,
  "unsupported-syntax": ParserErrorCode.TOKEN_SYNTAX_UNSUPPORTED,
  "disallowed-sequence": ParserErrorCode.TOKEN_SEQUENCE_NOT_ALLOWED,
};

/** Builds the token of a text that the flavour refuses; its kind says why unless `fields` name another error. */
export function createErrorToken(
  kind: ErrorToken["kind"],
  context: TokenContext,
  fields: ExtraFields<"error-token"> = {},
): TokenResult<ErrorToken> {
  return makeKindedTokenResult("error-token", kind, context, {
    matchLength: 1,
    ...fields,
    error: fields.error ?? defaultErrors[kind],
  });
}

/** Builds the error token of a form that the flavour's engine lacks. */
export function createUnsupportedSyntaxToken(context: TokenContext): TokenResult<ErrorToken> {
  return createErrorToken("unsupported-syntax", context);
}

/** Builds the error token of a character that needs a backslash where it stands. */
export function createDisallowedCharacterToken(context: TokenContext): TokenResult<ErrorToken> {
  return createErrorToken("disallowed-character", context);
}

/** Reports the "{" that begins no quantifier; comes after the quantifiers. */
export function loneBraceTokenizer(): TokenizerDefinition {
  return fixedTextsTokenizer(["{"], createDisallowedCharacterToken, outsideCharClass);
}

/** Reads the backslash that ends a text; every other one has been taken with the character after it. */
export function trailingBackslashTokenizer({
  tokenFn = (context) => createErrorToken("trailing-backslash", context),
}: {
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  return {
    syntax: [],
    firstCharacters: "\\",
    tokenizer(scanner) {
      if (scanner.eatChar("\\") === undefined) return undefined;
      return { syntax: undefined, isComplete: false, createToken: tokenFn };
    },
  };
}

/** Reports the pattern's own delimiter where no backslash hides it. */
export function unescapedDelimiterTokenizer({
  allowInCharClass = false,
}: {
  allowInCharClass?: boolean;
} = {}): TokenizerDefinition {
  return {
    syntax: [],
    ...(allowInCharClass && { preflight: outsideCharClass }),
    tokenizer(scanner, state) {
      if (!scanner.matchString(state.env.delimiter)) return undefined;
      return {
        syntax: undefined,
        isComplete: true,
        createToken: (context) => createErrorToken("unescaped-delimiter", context),
      };
    },
  };
}
