/*
 * Reads the operators "&&" and "--" in classes under flag "v" and reports those whose operands are
 * not allowed. Both exported tokenizers go through one shared definition that differs only in kind
 * and text. The builder hands each new token to a check that waits until the pass is over, because
 * the operand on the right has not been read when the operator is created. That check then looks
 * at the operator's neighbours and its parent class, and sets an error on the operator itself.
 */
import {
  classOperatorTokenizer,
  createCharClassModifierToken,
  isClassOpener,
} from "../../families/character-classes/index.ts";
import { checkAfterPass } from "../../families/checks.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { TokenContext, TokenizerDefinition } from "../../frame/templates.ts";
import {
  type CharClassModifierToken,
  type ClassOperator,
  setTokenError,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";
import { insideClassSet, insideStringDisjunction } from "./modes.ts";

export function javascriptClassIntersectionTokenizer(): TokenizerDefinition {
  return javascriptClassOperatorTokenizer("intersection", "&&");
}

export function javascriptClassSubtractionTokenizer(): TokenizerDefinition {
  return javascriptClassOperatorTokenizer("subtraction", "--");
}

function javascriptClassOperatorTokenizer(kind: ClassOperator, text: string): TokenizerDefinition {
  return {
    ...classOperatorTokenizer(kind, text, createJavaScriptClassOperatorToken),
    // Stands after the spread so that it replaces a preflight from the family. Inside `\q{...}`
    // the two texts are not operators, so this reader steps aside there.
    preflight: (state) => insideClassSet(state) && !insideStringDisjunction(state),
  };
}

/** Builds an operator that stands between single operands, all of one level joined by the same operator. */
function createJavaScriptClassOperatorToken(
  context: TokenContext,
): TokenResult<CharClassModifierToken> {
  const kind = context.string === "--" ? "subtraction" : "intersection";
  return checkAfterPass(createCharClassModifierToken(kind, context), checkJavaScriptClassOperator);
}

function checkJavaScriptClassOperator(operator: CharClassModifierToken): void {
  const { parent } = operator;
  // Without a class opener as parent there are no operands to judge, so the token stays as it is.
  if (!isClassOpener(parent)) return;
  // More than one entry in the class's set of modifiers means mixed operators, as in `[a&&b--c]`;
  // a class without the set counts as zero.
  const isMixed = (parent.classModifiers?.size ?? 0) > 1;
  if (isMixed || !hasSingleLeftOperand(operator) || !hasSingleRightOperand(operator)) {
    setTokenError(
      operator,
      operator.kind === "subtraction"
        ? ParserErrorCode.CHAR_CLASS_SUBTRACTION_MISPLACED
        : ParserErrorCode.CHAR_CLASS_INTERSECTION_MISPLACED,
    );
  }
}

function isOperator(token: Token | undefined): boolean {
  return token?.type === "char-class-modifier";
}

function hasSingleLeftOperand(operator: CharClassModifierToken): boolean {
  // In `[ab&&c]` the operand ends and starts at "b", and "a" before it is neither an operator nor
  // the class opener, so the check fails. In `[a&&c]` the opener comes before "a", and it passes.
  const last = operator.previousToken.logical;
  if (!last || isOperator(last)) return false;
  const first = getOperandStart(last);
  if (!first) return false;
  const before = first.previousToken.logical;
  return !before || isOperator(before) || before === operator.parent;
}

function hasSingleRightOperand(operator: CharClassModifierToken): boolean {
  const siblings = operator.parent?.children ?? [];
  const first = siblings[siblings.indexOf(operator) + 1];
  if (!first || isOperator(first)) return false;
  // "&&&" has no meaning, so that it can be given one some day.
  if (operator.kind === "intersection" && first.string === "&") return false;
  // A nested class or `\q{...}` counts as one operand, so the search jumps to its closer before it
  // looks at what follows. One that was never closed has no end and fails.
  const last = getOperandEnd(first);
  if (!last) return false;
  const after = siblings[siblings.indexOf(last) + 1];
  return !after || isOperator(after);
}

/** The token at which an operand begins that ends with the given one; none when it is no operand. */
function getOperandStart(last: Token): Token | undefined {
  if (last.type === "char-class") return last.openClass;
  return last.type === "js-char-class-quote" ? last.openQEscape : last;
}

/**
 * The mirror of getOperandStart: a token that is neither a class nor a string disjunction is its
 * own end.
 */
function getOperandEnd(first: Token): Token | undefined {
  if (first.type === "char-class") return first.closeClass;
  return first.type === "js-char-class-quote" ? first.closeQEscape : first;
}
