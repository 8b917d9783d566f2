import {
  createOctalEscapeToken,
  createTextToken,
  createUnicodeEscapeToken,
  createUnsupportedSyntaxToken,
} from "../../families/escapes/index.ts";
import { fixedFormsTokenizer, fixedTextsTokenizer } from "../../families/fixed-texts.ts";
import { createMetaToken } from "../../families/meta-tokens.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { StateView } from "../../frame/state.ts";
import { addTaint } from "../../frame/taints.ts";
import {
  formReader,
  hasEmptySlot,
  insideCharClass,
  type SyntaxResult,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type {
  ErrorToken,
  MetaToken,
  TextEscapeToken,
  TextToken,
  TokenResult,
} from "../../frame/tokens.ts";

/** The bounds of a quantifier, which name no character. */
const boundsPattern = /\{ *(?:\d+ *(?:, *\d* *)?|, *\d+ *)\}/y;

/** Reads a character's code point as `\N{U+41}`; character names are not supported. */
export function namedCodePointEscapeTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate[] = [
    {
      type: "text-escape",
      kind: "unicode",
      template: [
        templateLiteral("\\N"),
        templateLiteral("{"),
        templateLiteral("U+"),
        templateSlot("hex", (scanner) => scanner.eatHex()),
        templateLiteral("}"),
      ],
      preflight: ({ unicode }) => (unicode.parsingEnabled ? "accept" : "error"),
    },
  ];
  const unsupported = {
    syntax: undefined,
    isComplete: true,
    createToken: createUnsupportedSyntaxToken,
  };
  const readForm = formReader(syntax, createNamedCodePointToken);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (form) return form;
      if (!scanner.matchString("\\N")) return undefined;
      // Outside a class "\N" alone is a shorthand, which may have a quantifier.
      if (!insideCharClass(state) && scanner.match(boundsPattern, false)) return undefined;
      if (!scanner.eatChar("{")) return insideCharClass(state) ? unsupported : undefined;
      scanner.eatAsciiWord();
      scanner.eatChar("}");
      return unsupported;
    },
  };
}

/** Builds the token of a code point; only a pattern that is read by code points may have one. */
function createNamedCodePointToken(
  context: TokenContext,
): TokenResult<ErrorToken | TextEscapeToken> {
  return context.isComplete && context.syntaxResult === "error"
    ? createUnsupportedSyntaxToken(context)
    : createUnicodeEscapeToken(context, { allowSurrogateValues: false });
}

/** Reads "\K", which moves the start of the match to where it stands. */
export function matchResetTokenizer(): TokenizerDefinition {
  const preflight = (state: StateView): SyntaxResult => {
    const isLegacy = state.env.flavor === "pcre";
    if (insideCharClass(state)) return isLegacy ? "skip" : "error";
    return !isLegacy && state.context.insideAssertion ? "error" : "accept";
  };
  const template = [templateLiteral("\\K")];
  return fixedFormsTokenizer([
    {
      syntax: { type: "meta", kind: "match-reset", template, preflight },
      createToken: createMatchResetToken,
    },
  ]);
}

/** Builds the token of "\K". */
function createMatchResetToken(context: TokenContext): TokenResult<MetaToken> {
  const result = createMetaToken("match-reset", context, {
    matchLength: 0,
    error:
      context.syntaxResult === "error"
        ? ParserErrorCode.PCRE_META_KEEP_LOOKAROUND_NOT_ALLOWED
        : undefined,
  });
  addTaint(result.token, "match-reset");
  return result;
}

/** Reads an octal escape with braces. */
export function bracedOctalEscapeTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate[] = [
    {
      type: "text-escape",
      kind: "octal",
      template: [
        templateLiteral("\\o"),
        templateLiteral("{"),
        templateSlot("octal", (scanner) => scanner.eatOctal()),
        templateLiteral("}"),
      ],
    },
  ];
  const createToken = createBracedOctalEscapeToken;
  const readForm = formReader(syntax, createToken);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (form) return { ...form, isComplete: form.isComplete && !hasEmptySlot(form), createToken };
      if (!scanner.matchString("\\o")) return undefined;
      return { syntax: syntax[0], isComplete: false, createToken };
    },
  };
}

/** Builds the token of an octal escape with braces, cut off or whole. */
function createBracedOctalEscapeToken(context: TokenContext): TokenResult<TextEscapeToken> {
  return createOctalEscapeToken(context, {
    error: context.isComplete ? undefined : ParserErrorCode.ESCAPE_CLOSING_BRACE_MISSING,
  });
}

/** Reports an "\E" that ends no quoted literal. */
export function strayQuoteEndTokenizer(): TokenizerDefinition {
  return fixedTextsTokenizer(["\\E"], createStrayQuoteEndToken);
}

function createStrayQuoteEndToken(context: TokenContext): TokenResult<TextToken> {
  return createTextToken("lonely-end-quote", context, {
    error: ParserErrorCode.QUOTE_END_WITHOUT_START,
  });
}
