import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  createContext,
  formReader,
  getSlot,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { TextToken, TokenResult } from "../../frame/tokens.ts";
import { createPlainTextToken, createTextToken } from "./plain-text.ts";

const quoteStart = "\\Q";
const quoteEnd = "\\E";

/** Gives what stands between "\Q" and "\E", or after a "\Q" that nothing ends. */
function readQuotedLiteralContent(context: TokenContext): {
  isEmpty: boolean;
  content: string;
  error: ParserErrorCode | undefined;
} {
  const content = getSlot(context, "literal") ?? "";
  const isEmpty = content === "";
  const isError = isEmpty && context.state.env.flavor !== "posix_ere";
  return { isEmpty, content, error: isError ? ParserErrorCode.QUOTE_EMPTY : undefined };
}

/** Builds the one token of a whole quoted literal; a quantifier after it repeats its last character only. */
function createQuotedLiteralToken(context: TokenContext): TokenResult<TextToken> {
  const { isEmpty, content, error } = readQuotedLiteralContent(context);
  const last = content.length - 1;
  const endsInPair = (content.codePointAt(last - 1) ?? 0) > 0xffff;
  return createTextToken("quoted-literals", context, {
    content,
    error,
    matchLength: content.length,
    quantifiable: !isEmpty,
    startCharCode: isEmpty ? undefined : content.charCodeAt(0),
    startCodePoint: content.codePointAt(0),
    endCharCode: isEmpty ? undefined : content.charCodeAt(last),
    endCodePoint: content.codePointAt(last),
    lastCharacter: content.slice(endsInPair && context.state.unicode.parsingEnabled ? -2 : -1),
  });
}

/** Builds a quoted literal as an ignored container and one plain text token for each character. */
function createDecomposedQuotedLiteralToken(context: TokenContext): TokenResult<TextToken> {
  const { state } = context;
  const { isEmpty, content, error } = readQuotedLiteralContent(context);
  const result = createTextToken("decomposed-quoted-literal", context, {
    ignoreToken: true,
    quantifiable: !isEmpty,
    content,
    children: [],
    error,
  });
  let start = context.position.start + quoteStart.length;
  result.token.children = Array.from(content, (character) => {
    const position = { start, end: start + character.length };
    start = position.end;
    return createPlainTextToken(createContext(state, position, character), {
      matchLength: character.length,
    }).token;
  });
  return result;
}

/** Reads "\Q", the literal text after it and "\E", or everything to the end when there is no "\E". */
export function quotedLiteralTokenizer(): TokenizerDefinition {
  const template = [
    templateLiteral(quoteStart),
    templateSlot(
      "literal",
      // No backslash protects "\E": inside the quotes every character is literal.
      (scanner) => scanner.eatUntil(quoteEnd, { escape: null, includeTerminator: false }),
      { canBeEmpty: true },
    ),
    templateLiteral(quoteEnd),
  ];
  const whole: SyntaxTemplate = {
    type: "text",
    kind: "quoted-literals",
    template,
    preflight: (state) => (state.env.decomposeQuotedLiterals ? "skip" : "accept"),
  };
  const decomposed: SyntaxTemplate = {
    type: "text",
    kind: "decomposed-quoted-literal",
    template,
    preflight: (state) => (state.env.decomposeQuotedLiterals ? "accept" : "skip"),
  };
  const readWhole = formReader([whole], createQuotedLiteralToken);
  const readDecomposed = formReader([decomposed], createDecomposedQuotedLiteralToken);
  return {
    syntax: [whole, decomposed],
    tokenizer: (scanner, state) =>
      state.env.decomposeQuotedLiterals
        ? readDecomposed(scanner, state)
        : readWhole(scanner, state),
  };
}
