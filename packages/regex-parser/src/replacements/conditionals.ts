/*
 * Reads the conditionals of a replacement text piece by piece: the opener up to its operator, the
 * separator, the closing brace, and a stray opening brace as an error. The pieces share the
 * state's conditional depth, which the opener raises and which must be above zero for the other
 * three to be read at all. The separator also relies on the parent stack, whose top entry it
 * removes before it creates the next alternative.
 */
import { checkAfterPass } from "../families/checks.ts";
import { validateReferenceCondition } from "../families/conditionals/index.ts";
import { createDisallowedCharacterToken } from "../families/escapes/index.ts";
import { fixedFormsTokenizer, fixedTextsTokenizer } from "../families/fixed-texts.ts";
import {
  createGroupAlternatorToken,
  createGroupCloseToken,
  createGroupToken,
} from "../families/groups/index.ts";
import { ParserErrorCode } from "../frame/error-codes.ts";
import { isIntegerString } from "../frame/scanner.ts";
import type { StateView } from "../frame/state.ts";
import {
  getSlot,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateCursor,
  templateLiteral,
  templateSlot,
} from "../frame/templates.ts";
import type { AlternatorToken, GroupToken, TokenResult } from "../frame/tokens.ts";

const MAX_OPEN_CONDITIONALS = 10;

function isInConditional(state: StateView): boolean {
  return state.context.conditionalDepth > 0;
}

/**
 * The closing brace belongs to the template but is not consumed, because it becomes a token of its
 * own.
 */
function conditionalSyntax(operator: ":-" | ":+"): SyntaxTemplate<"group"> {
  return {
    type: "group",
    kind: "subst-conditional",
    template: [
      templateLiteral("${"),
      templateSlot("reference", undefined, { source: { type: "reference", kind: "all" } }),
      templateLiteral(operator),
      templateCursor(),
      templateLiteral("}", { consume: false }),
    ],
  };
}

/** Reads the opener of `${1:-text}` and `${1:+text:text}`, up to the text. */
export function substitutionConditionalTokenizer(): TokenizerDefinition {
  // The reader returns these same two objects, so a match always names one of the listed forms.
  const withDefault = conditionalSyntax(":-");
  const withBranches = conditionalSyntax(":+");
  return {
    syntax: [withDefault, withBranches],
    tokenizer(scanner) {
      if (!scanner.matchString("${")) return undefined;
      const start = scanner.mark();
      // Digits are tried before a name, and the operator must follow directly: "${1a:-" stops
      // after "1" and is not read here, nor is a plain "${1}".
      if (!scanner.eatNumbers() && !scanner.eatIdentifierWord()) return undefined;
      // The slot covers the reference alone; in "${12:-" it runs from 2 to 4.
      const slot = { name: "reference", start, end: scanner.mark() };
      const hasDefault = scanner.matchString(":-");
      if (!hasDefault && !scanner.matchString(":+")) return undefined;
      return {
        syntax: hasDefault ? withDefault : withBranches,
        slots: [slot],
        isComplete: true,
        createToken: createSubstitutionConditionalToken,
      };
    },
  };
}

/** Opens a part of the replacement that depends on whether a group took part in the match. */
function createSubstitutionConditionalToken(context: TokenContext): TokenResult<GroupToken> {
  const { context: progress } = context.state;
  const originalReference = getSlot(context, "reference") ?? "";
  const isNumber = isIntegerString(originalReference);
  // Compared before the depth is raised, so ten nested conditionals pass and the eleventh gets the
  // error. The depth rises for that one as well, which keeps its separator and end readable.
  const isTooDeep = progress.conditionalDepth >= MAX_OPEN_CONDITIONALS;
  progress.conditionalDepth += 1;
  // The operator decides about the else branch: "${1:-" ends with a hyphen and has an implicit
  // one, "${1:+" does not. A reference of digits is stored as a number, any other as its text.
  const result = createGroupToken("subst-conditional", context, {
    conditionType: "backreference",
    originalReference,
    reference: isNumber ? Number(originalReference) : originalReference,
    referenceType: isNumber ? "numeric" : "name",
    hasImplicitElseBranch: context.string.endsWith("-"),
    error: isTooDeep ? ParserErrorCode.PCRE2_SUBSTITUTION_CONDITIONAL_NESTING_TOO_DEEP : undefined,
  });
  return checkAfterPass(result, validateReferenceCondition);
}

/** Reads the ":" between a conditional's two texts. */
export function substitutionConditionalSeparatorTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate = {
    type: "alternator",
    kind: "group",
    template: [templateLiteral(":")],
  };
  // Outside a conditional the guard fails, and a colon is not taken as a separator.
  return fixedFormsTokenizer([{ syntax, createToken: createSeparatorToken }], isInConditional);
}

function createSeparatorToken(context: TokenContext): TokenResult<AlternatorToken> {
  // The text that ends here makes room for the next one.
  context.state.tables.parentStack.pop();
  return createGroupAlternatorToken(context);
}

export function substitutionConditionalCloseTokenizer(): TokenizerDefinition {
  return fixedTextsTokenizer(["}"], createGroupCloseToken, isInConditional);
}

/** Reports a "{" that would hide the conditional's end. */
export function substitutionConditionalBraceTokenizer(): TokenizerDefinition {
  return fixedTextsTokenizer(["{"], createDisallowedCharacterToken, isInConditional);
}
