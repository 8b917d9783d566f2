import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  insideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateCursor,
  templateLiteral,
} from "../../frame/templates.ts";
import {
  type CharClassModifierToken,
  type ClassOperator,
  type ExtraFields,
  makeKindedTokenResult,
  setTokenError,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";
import { checkAfterPass, checkWithNext } from "../checks.ts";
import { fixedFormsTokenizer } from "../fixed-texts.ts";
import { isClassOpener } from "./brackets.ts";

const misplacedErrors: Record<ClassOperator, ParserErrorCode> = {
  subtraction: ParserErrorCode.CHAR_CLASS_SUBTRACTION_MISPLACED,
  intersection: ParserErrorCode.CHAR_CLASS_INTERSECTION_MISPLACED,
  "symmetric-difference": ParserErrorCode.CHAR_CLASS_SYMMETRIC_DIFFERENCE_MISPLACED,
};

/** Whether a token may stand before a class operator. */
export function isClassOperand(token: Token | undefined): boolean {
  return token !== undefined && !isClassOpener(token) && token.type !== "char-class-modifier";
}

/** Builds an operator between two parts of a class, such as "&&". */
export function createCharClassModifierToken(
  kind: ClassOperator,
  context: TokenContext,
  fields: ExtraFields<"char-class-modifier"> = {},
): TokenResult<CharClassModifierToken> {
  const result = makeKindedTokenResult("char-class-modifier", kind, context, {
    ...fields,
    matchLength: 0,
  });
  const { parent } = result.token;
  if (parent?.type !== "char-class") {
    const found = parent ? `"${parent.type}"` : "parent is null";
    throw new Error(`Unsupported parent for class modifier ${found}`);
  }
  parent.classModifiers?.add(kind);
  return checkWithNext(result, checkOperands);
}

/** An operator needs an operand on either side. */
function checkOperands(
  token: CharClassModifierToken,
  _state: unknown,
  tokens: readonly Token[],
): void {
  const right = tokens.at(-1);
  const hasRight =
    right !== undefined &&
    right.type !== "char-class-modifier" &&
    !(right.type === "char-class" && right.kind === "right-bracket");
  if (!isClassOperand(token.previousToken.logical) || !hasRight) {
    setTokenError(token, misplacedErrors[token.kind]);
  }
}

/** Reads an operator, such as "&&", between two parts of a class. */
export function classOperatorTokenizer(
  kind: ClassOperator,
  text: string,
  createToken: TokenFunction = (context) => createCharClassModifierToken(kind, context),
): TokenizerDefinition {
  const template = [templateLiteral(text)];
  return fixedFormsTokenizer(
    [{ syntax: { type: "char-class-modifier", kind, template }, createToken }],
    insideCharClass,
  );
}
/** Builds the "-" before the class that a .NET class subtracts. */
function createDotnetSubtractionToken(context: TokenContext): TokenResult<CharClassModifierToken> {
  return checkAfterPass(
    createCharClassModifierToken("subtraction", context),
    checkSubtractionEndsClass,
  );
}

function checkSubtractionEndsClass(token: CharClassModifierToken): void {
  // Behind the operator stand the subtracted class's two brackets and nothing more.
  if (token.parent && token.parent.children?.at(-3) !== token) {
    setTokenError(token, misplacedErrors.subtraction);
  }
}

/** Reads the "-" of "-[" inside a class, which subtracts the class that follows. */
export function charClassSubtractionTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate = {
    type: "char-class-modifier",
    kind: "subtraction",
    template: [
      templateLiteral("-"),
      templateLiteral("[", { consume: false }),
      templateCursor(),
      templateLiteral("]", { consume: false }),
    ],
  };
  return {
    syntax: [syntax],
    preflight: insideCharClass,
    tokenizer(scanner) {
      if (!scanner.eatChar("-") || !scanner.matchString("[", false)) return undefined;
      return { syntax, isComplete: true, createToken: createDotnetSubtractionToken };
    },
  };
}
