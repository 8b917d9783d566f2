import {
  controlEscapeSyntax,
  createEscapedLiteralToken,
  createLetterControlEscapeToken,
  createOctalEscapeToken,
  createPatternTextToken,
  createUnicodeEscapeToken,
  octalEscapeTokenizer,
} from "../../families/escapes/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  formReader,
  hasEmptySlot,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
  textInBraces,
} from "../../frame/templates.ts";
import type { TextEscapeToken, TextToken, TokenResult } from "../../frame/tokens.ts";
import { usesUnicodeSyntax } from "./modes.ts";

/** Reads `\u{1F600}`. */
export function bracedUnicodeEscapeTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate[] = [
    {
      type: "text-escape",
      kind: "unicode",
      template: [templateLiteral("\\u{"), templateSlot("hex", textInBraces), templateLiteral("}")],
    },
  ];
  return {
    syntax,
    preflight: usesUnicodeSyntax,
    tokenizer: formReader(syntax, (context) =>
      createUnicodeEscapeToken(context, { allowSurrogateValues: true }),
    ),
  };
}

/** Reads "\c" and a character. Without one, the lenient rules make the backslash a character of its own. */
export function javascriptControlEscapeTokenizer(): TokenizerDefinition {
  const syntax = [controlEscapeSyntax((scanner) => scanner.peek() !== "\n" && scanner.next())];
  const readForm = formReader(syntax, createLetterControlEscapeToken);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form) return undefined;
      const isComplete = !hasEmptySlot(form);
      if (isComplete || usesUnicodeSyntax(state)) {
        return { ...form, isComplete };
      }
      scanner.backUp(1);
      return { syntax: undefined, isComplete: true, createToken: createPatternTextToken };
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
  if (state.env.mode === "substitution") {
    const isDigitless = string === "\\u" || string === "\\x";
    return isDigitless ? ParserErrorCode.ESCAPE_CODE_POINT_MISSING : undefined;
  }
  const inCharClass = state.context.charClassDepth > 0;
  if (inCharClass && string === "\\k") {
    return ParserErrorCode.JAVASCRIPT_ESCAPE_CHAR_CLASS_K_NOT_ALLOWED;
  }
  return isJavaScriptIdentityEscapeValid(string, state.flags.current, inCharClass)
    ? undefined
    : ParserErrorCode.JAVASCRIPT_ESCAPE_IDENTITY_INVALID;
}
