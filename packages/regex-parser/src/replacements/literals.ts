import {
  createDisallowedCharacterToken,
  createEscapedLiteralToken,
  createOctalEscapeToken,
  createUnsupportedSyntaxToken,
} from "../families/escapes/index.ts";
import {
  type FixedForm,
  fixedFormsTokenizer,
  fixedTextsTokenizer,
} from "../families/fixed-texts.ts";
import { ParserErrorCode } from "../frame/error-codes.ts";
import {
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
} from "../frame/templates.ts";
import {
  setTokenError,
  type TextEscapeToken,
  type TextToken,
  type TokenResult,
} from "../frame/tokens.ts";

/** Reads "$$", a dollar sign. */
export function doubleDollarTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate = {
    type: "text",
    kind: "escaped-literal",
    template: [templateLiteral("$$")],
  };
  return fixedFormsTokenizer([{ syntax, createToken: createEscapedLiteralToken }]);
}

/** Reports a "$" that begins nothing; comes after every entry that reads one. */
export function loneDollarTokenizer(): TokenizerDefinition {
  return fixedTextsTokenizer(["$"], createDisallowedCharacterToken);
}

const nullEscape: FixedForm = {
  syntax: { type: "text-escape", kind: "octal", template: [templateLiteral("\\0")] },
  createToken: createOctalEscapeToken,
};

/** Reads "\0"; digits after it are text. */
export function substitutionNullEscapeTokenizer(): TokenizerDefinition {
  return fixedFormsTokenizer([nullEscape]);
}

/** Reads a backslash and digits as JavaScript's strings do: all but "\0" are refused. */
export function stringOctalEscapeTokenizer(): TokenizerDefinition {
  return {
    syntax: [nullEscape.syntax],
    tokenizer(scanner) {
      const digits = scanner.eatChar("\\") && scanner.eatNumbers();
      if (digits === undefined) return undefined;
      return digits === "0"
        ? { ...nullEscape, isComplete: true }
        : { syntax: undefined, isComplete: true, createToken: createUnsupportedSyntaxToken };
    },
  };
}

/** Builds an octal escape, which Go's strings want to have three digits. */
export function createGolangOctalEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  const result = createOctalEscapeToken(context);
  if (context.string.length !== 4) {
    setTokenError(result.token, ParserErrorCode.GOLANG_ESCAPE_OCTAL_DIGIT_COUNT_INVALID);
  }
  return result;
}

const javaEscapeErrors: Record<string, ParserErrorCode> = {
  "\\u": ParserErrorCode.ESCAPE_CODE_POINT_MISSING,
  "\\x": ParserErrorCode.ESCAPE_UNRECOGNIZED,
  "\\v": ParserErrorCode.ESCAPE_UNRECOGNIZED,
};

/** Builds an escaped literal of Java's replacement strings, where a backslash makes almost anything literal. */
export function createJavaReplacementEscapeToken(context: TokenContext): TokenResult<TextToken> {
  return createEscapedLiteralToken(context, { error: javaEscapeErrors[context.string] });
}
