/*
 * Holds the repetition rules of both POSIX flavours: the bound limit, the brace options and the
 * tokenizers for stars and braces in basic patterns. Both flavours build quantifier tokens through
 * the same function, and so share one limit. The stray brace entries know nothing of valid
 * quantifiers and rely on standing after them in the grammar's list.
 */
import { createErrorToken, createPatternTextToken } from "../../families/escapes/index.ts";
import { fixedFormsTokenizer, fixedTextsTokenizer } from "../../families/fixed-texts.ts";
import {
  type BraceQuantifierOptions,
  braceReader,
  braceSyntax,
  createQuantifierToken,
} from "../../families/quantifiers.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  outsideCharClass,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
} from "../../frame/templates.ts";
import type { QuantifierToken, TokenResult } from "../../frame/tokens.ts";

/**
 * The greatest bound accepted, inclusive as a maximum; the Python grammar has its own limit, which
 * is one lower.
 */
const MAX_QUANTIFIER_BOUND = 4_294_967_295;

/** What the braces of both flavours may hold. */
export const posixBraceOptions: BraceQuantifierOptions = {
  supportsUnicodeDigits: true,
  supportsUnicodeWhitespace: true,
};

export function createPosixQuantifierToken(context: TokenContext): TokenResult<QuantifierToken> {
  return createQuantifierToken(context, { maxValue: MAX_QUANTIFIER_BOUND });
}

/** Reports braces that are no quantifier; comes after the entries that read quantifiers. */
function strayBraceTokenizer(braces: readonly string[]): TokenizerDefinition {
  const error = ParserErrorCode.POSIX_QUANTIFIER_INVALID;
  // Each brace is a fixed text of its own, so a broken quantifier such as "{x}" gives one error
  // for "{" and another for "}", with the text between them read separately.
  return fixedTextsTokenizer(
    braces,
    (context) => createErrorToken("disallowed-sequence", context, { error }),
    outsideCharClass,
  );
}

export function ereBraceTokenizer(): TokenizerDefinition {
  return strayBraceTokenizer(["{", "}"]);
}

export function breEscapedBraceTokenizer(): TokenizerDefinition {
  return strayBraceTokenizer(["\\{", "\\}"]);
}

/** Reads a "*" with nothing to repeat, which stands for itself. */
export function breLeadingStarTokenizer(): TokenizerDefinition {
  return fixedTextsTokenizer(["*"], createPatternTextToken, (state) => {
    const { prevLogical } = state.context;
    // In "^*a" the previous token is the anchor, so the star is literal; in "a*" it is the "a", so
    // this entry declines and breQuantifierTokenizer takes the star. Checking the type as well as
    // the string keeps a "^" that is plain text from counting as an anchor.
    const isFirst = !prevLogical || (prevLogical.type === "meta" && prevLogical.string === "^");
    return outsideCharClass(state) && isFirst;
  });
}

/** Reads "*" and bounds between "\{" and "\}". */
export function breQuantifierTokenizer(): TokenizerDefinition {
  const createToken = createPosixQuantifierToken;
  const star = fixedFormsTokenizer([
    { syntax: { type: "quantifier", template: [templateLiteral("*")] }, createToken },
  ]);
  const braces = braceSyntax("quantifier", "\\{", "\\}", posixBraceOptions);
  const readBraces = braceReader(braces, createToken);
  return {
    syntax: [...star.syntax, braces],
    preflight: outsideCharClass,
    // The star reader gives undefined on any other text, and only then are the braces tried.
    tokenizer: (scanner, state) => star.tokenizer(scanner, state) ?? readBraces(scanner, state),
  };
}
