import {
  createEscapedLiteralToken,
  createLetterControlEscapeToken,
  createOctalEscapeToken,
  createPatternTextToken,
  createUnicodeEscapeToken,
  octalEscapeTokenizer,
} from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { TextEscapeToken, TextToken, TokenResult } from "../../frame/tokens.ts";
import { usesUnicodeSyntax } from "./modes.ts";

/** Reads `\u{1F600}`. */
export function bracedUnicodeEscapeTokenizer(): TokenizerDefinition {
  const open = "\\u{";
  const syntax: SyntaxTemplate = {
    type: "text-escape",
    kind: "unicode",
    template: [templateLiteral(open), templateSlot("hex"), templateLiteral("}")],
  };
  return {
    syntax: [syntax],
    preflight: usesUnicodeSyntax,
    tokenizer(scanner) {
      if (!scanner.matchString(open)) return undefined;
      const digits = scanner.eatUntil("}", {
        escape: null,
        pred: (character) => character !== "\n",
      });
      return {
        syntax,
        isComplete: digits.endsWith("}"),
        createToken: (context) => createUnicodeEscapeToken(context, { allowSurrogateValues: true }),
      };
    },
  };
}

/** Reads "\c" and a character. Without one, the lenient rules make the backslash a character of its own. */
export function javascriptControlEscapeTokenizer(): TokenizerDefinition {
  const prefix = "\\c";
  const syntax: SyntaxTemplate = {
    type: "text-escape",
    kind: "control-character",
    template: [templateLiteral(prefix), templateSlot("character")],
  };
  return {
    syntax: [syntax],
    tokenizer(scanner, state) {
      if (!scanner.matchString(prefix)) return undefined;
      const hasCharacter = !scanner.eof() && scanner.peek() !== "\n";
      if (hasCharacter) {
        scanner.next();
      } else if (!usesUnicodeSyntax(state)) {
        scanner.backUp(1);
        return { syntax: undefined, isComplete: true, createToken: createPatternTextToken };
      }
      return { syntax, isComplete: hasCharacter, createToken: createLetterControlEscapeToken };
    },
  };
}

/** Reads "\0" and the digits that may not follow it under the strict rules. */
export function javascriptNullEscapeTokenizer(): TokenizerDefinition {
  const text = "\\0";
  const syntax: SyntaxTemplate = {
    type: "text-escape",
    kind: "octal",
    template: [templateLiteral(text)],
  };
  return {
    syntax: [syntax],
    preflight: usesUnicodeSyntax,
    tokenizer(scanner) {
      if (!scanner.matchString(text)) return undefined;
      scanner.eatNumbers();
      return { syntax, isComplete: true, createToken: createJavaScriptNullEscapeToken };
    },
  };
}

function createJavaScriptNullEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  return createOctalEscapeToken(context, {
    error:
      context.string === "\\0"
        ? undefined
        : ParserErrorCode.JAVASCRIPT_ESCAPE_LEGACY_OCTAL_UNICODE_NOT_ALLOWED,
  });
}

/** Reads octal escapes, which only the lenient rules have; comes after the backreferences. */
export function javascriptLegacyOctalTokenizer(): TokenizerDefinition {
  return {
    ...octalEscapeTokenizer({ supportsBinaryZero: true }),
    preflight: (state) => !usesUnicodeSyntax(state),
  };
}

const syntaxCharacters = new Set("$()*+./?[\\]^{|}");
const classSetPunctuators = new Set("&!#%,.:;<=>`~@");

/** Whether a backslash may stand before a character, to make it literal, under the flags and inside or outside classes. */
export function isJavaScriptIdentityEscapeValid(
  text: string,
  flags: readonly string[] | string,
  inCharClass: boolean,
): boolean {
  if (!flags.includes("u") && !flags.includes("v")) return true;
  const character = text.slice(1);
  if (syntaxCharacters.has(character)) return true;
  return (
    inCharClass &&
    (character === "-" || (flags.includes("v") && classSetPunctuators.has(character)))
  );
}

/** Builds the token of a backslash and a character without a meaning, in patterns and replacement strings. */
export function createJavaScriptEscapeToken(context: TokenContext): TokenResult<TextToken> {
  return createEscapedLiteralToken(context, { error: findEscapeError(context) });
}

function findEscapeError({ string, state }: TokenContext): ParserErrorCode | undefined {
  const inCharClass = state.context.charClassDepth > 0;
  if (inCharClass && string === "\\k") {
    return ParserErrorCode.JAVASCRIPT_ESCAPE_CHAR_CLASS_K_NOT_ALLOWED;
  }
  if (!isJavaScriptIdentityEscapeValid(string, state.flags.current, inCharClass)) {
    return ParserErrorCode.JAVASCRIPT_ESCAPE_IDENTITY_INVALID;
  }
  const isDigitless = string === "\\u" || string === "\\x";
  return state.env.mode === "substitution" && isDigitless
    ? ParserErrorCode.ESCAPE_CODE_POINT_MISSING
    : undefined;
}
