/*
 * Reads `\q{...}` inside classes under flag "v", with its opening, the "|" between strings and the
 * closing brace. The three builders share the parent stack and qEscapeDepth: the opening pushes
 * itself and a first string, each "|" swaps the current string for the next, and the closing brace
 * removes both entries. The depth tells the other JavaScript tokenizers that they are within
 * strings. Once the pass is over, a check walks the finished tree and reports content that strings
 * may not hold.
 */
import { isClassOpener } from "../../families/character-classes/index.ts";
import { checkAfterPass } from "../../families/checks.ts";
import { fixedFormsTokenizer, fixedTextsTokenizer } from "../../families/fixed-texts.ts";
import { createAlternatorToken, createGroupAlternatorToken } from "../../families/groups/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { addTaint } from "../../frame/taints.ts";
import {
  createContext,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import {
  type AlternatorToken,
  type JsCharClassQuoteToken,
  makeKindedTokenResult,
  relateTokens,
  setTokenError,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";
import { insideClassSet, insideStringDisjunction } from "./modes.ts";

/** Reads the opening of `\q{abc|d}`, which puts strings into a class. */
export function classStringDisjunctionTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate = {
    type: "js-char-class-quote",
    kind: "open",
    template: [
      templateLiteral("\\q{"),
      templateSlot("strings", undefined, { canBeEmpty: true }),
      templateLiteral("}"),
    ],
  };
  return fixedFormsTokenizer(
    [{ syntax, createToken: createClassStringDisjunctionToken }],
    insideClassSet,
  );
}

/**
 * Reads "|" only within a string disjunction; elsewhere in a class this reader leaves it alone.
 */
export function classStringAlternatorTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate = {
    type: "alternator",
    kind: "char-class-quote",
    template: [templateLiteral("|")],
  };
  return fixedFormsTokenizer(
    [{ syntax, createToken: createClassStringAlternatorToken }],
    insideStringDisjunction,
  );
}

/**
 * Reads "}" as an end only while a disjunction is open, so the closing builder can count on an
 * opener on the stack.
 */
export function classStringDisjunctionCloseTokenizer(): TokenizerDefinition {
  return fixedTextsTokenizer(
    ["}"],
    createClassStringDisjunctionCloseToken,
    insideStringDisjunction,
  );
}

/** Opens a string disjunction and its first string; one inside another is an error. */
function createClassStringDisjunctionToken(
  context: TokenContext,
): TokenResult<JsCharClassQuoteToken> {
  const { state } = context;
  const result = makeKindedTokenResult("js-char-class-quote", "open", context, {
    closeQEscape: undefined,
    // The first string has no "|" of its own.
    alternatives: 1,
    children: [],
    matchLength: 0,
    error: insideStringDisjunction(state)
      ? ParserErrorCode.JAVASCRIPT_Q_ESCAPE_TOKEN_NOT_ALLOWED
      : undefined,
  });
  addTaint(result.token, "string-member");
  // The opener must be on the stack before the first string is created, since that string is its
  // child.
  state.tables.parentStack.push(result.token);
  // Raised for a faulty nested opening too, so that each "}" lowers it by one: in `\q{\q{a}}` it
  // goes 1, 2, 1, 0.
  state.context.qEscapeDepth++;
  // Opens the first string above the opener on the stack. The builders for "|" and "}" rely on
  // this entry, as they pop one string before they expect the opener.
  createGroupAlternatorToken(createContext(state, context.position));
  // A nested disjunction already has its error and needs no check of its own.
  return result.token.error ? result : checkAfterPass(result, checkClassStringDisjunction);
}

function createClassStringAlternatorToken(context: TokenContext): TokenResult<AlternatorToken> {
  const { parentStack } = context.state.tables;
  // Ends the current string, which brings the opener to the top.
  parentStack.pop();
  const opener = parentStack.at(-1);
  if (opener?.type !== "js-char-class-quote") {
    throw new Error("String alternative outside a string disjunction");
  }
  // The count starts at 1 for the first string, so in `\q{a|b|c}` the bars get the numbers 1 and
  // 2, and the opener ends with 3 alternatives.
  const alternativeNumber = opener.alternatives ?? 0;
  opener.alternatives = alternativeNumber + 1;
  return createAlternatorToken("char-class-quote", context, alternativeNumber);
}

function createClassStringDisjunctionCloseToken(
  context: TokenContext,
): TokenResult<JsCharClassQuoteToken> {
  const { state } = context;
  // Two entries go: first the last string, then the opener itself.
  state.tables.parentStack.pop();
  const opener = state.tables.parentStack.pop();
  if (opener?.type !== "js-char-class-quote") {
    throw new Error("End of a string disjunction without its start");
  }
  const result = makeKindedTokenResult("js-char-class-quote", "close", context, {
    openQEscape: opener,
    matchLength: 0,
    error: opener.error,
  });
  relateTokens(opener, result.token);
  // The check after the pass takes a missing link as a missing brace, and the class operators use
  // it to find where the operand ends.
  opener.closeQEscape = result.token;
  state.context.qEscapeDepth--;
  return result;
}

const allowedTypes: ReadonlySet<Token["type"]> = new Set(["text", "text-escape", "alternator"]);

/** After the pass: the disjunction holds nothing but characters, and no string where only characters can be left out. */
function checkClassStringDisjunction(opener: JsCharClassQuoteToken): void {
  if (!opener.closeQEscape) {
    setTokenError(opener, ParserErrorCode.JAVASCRIPT_Q_ESCAPE_CLOSING_BRACE_MISSING);
  }
  let hasFailed = false;
  for (const token of listDescendants(opener)) {
    // An unescaped "-" or "]" is refused although it is text; with a backslash its string differs,
    // and it passes.
    const isAllowed =
      allowedTypes.has(token.type) &&
      !(token.kind === "plain" && (token.string === "-" || token.string === "]"));
    if (!isAllowed) setTokenError(token, ParserErrorCode.JAVASCRIPT_Q_ESCAPE_TOKEN_NOT_ALLOWED);
    // Also counts errors that were set while the token was read, not just the one above.
    if (token.error) hasFailed = true;
  }
  const strings = opener.children ?? [];
  // A string counts as long unless it has exactly one child, so both "bc" in `\q{a|bc}` and the
  // empty string in `\q{}` do.
  const holdsLongString = strings.some(
    (string) => string.type === "alternator" && string.children.length !== 1,
  );
  // Skipped after another failure, so the opener gets no further error on top of those inside.
  if (!hasFailed && holdsLongString && isInsideNegatedClass(opener)) {
    setTokenError(opener, ParserErrorCode.JAVASCRIPT_CHAR_CLASS_NEGATED_Q_STRING_NOT_ALLOWED);
  }
}

/** Yields everything that a token contains; errors can nest thousands deep, so it keeps its own stack. */
function* listDescendants(token: Token): Generator<Token> {
  const waiting = [token];
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    // Yields a token's direct children before anything deeper; the starting token itself is not
    // yielded.
    for (const child of next.children ?? []) {
      yield child;
      waiting.push(child);
    }
  }
}

function isInsideNegatedClass(token: Token): boolean {
  // Climbs through all enclosing classes, so `[^[\q{ab}]]` is caught although the inner class is
  // not negated.
  for (let ancestor = token.parent; ancestor; ancestor = ancestor.parent) {
    if (isClassOpener(ancestor) && ancestor.negated) return true;
  }
  return false;
}
