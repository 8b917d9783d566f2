import { checkAfterPass } from "../../families/checks.ts";
import {
  conditionalSyntax,
  createLookaroundConditionalToken,
  createReferenceConditionalToken,
  validateReferenceCondition,
} from "../../families/conditionals/index.ts";
import { groupTemplate } from "../../families/groups/index.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { type RegexScanner, startsWithDigit } from "../../frame/scanner.ts";
import type { ParserState } from "../../frame/state.ts";
import {
  formFinder,
  getSlot,
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import {
  type GroupToken,
  type LookaroundKind,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";
import { alphaLookaheads, alphaLookbehinds } from "./groups.ts";
import { resolveGroupNumber } from "./references.ts";

/** Reads a conditional that asks whether a group has matched, or whether the pattern is being called. */
export function recursionConditionalTokenizer(): TokenizerDefinition {
  return {
    syntax: [conditionalSyntax],
    preflight: outsideCharClass,
    tokenizer(scanner) {
      if (!scanner.matchString("(?(")) return undefined;
      const start = scanner.mark();
      const condition = eatRecursionTest(scanner) ?? eatGroupReference(scanner);
      if (condition === "none") return undefined;
      const slot = { name: "condition", start, end: scanner.mark() };
      const isComplete = condition === "complete" && scanner.eatChar(")") !== undefined;
      return {
        syntax: conditionalSyntax,
        slots: [slot],
        isComplete,
        createToken: createPcre2ReferenceConditionalToken,
      };
    },
  };
}

type ConditionScan = "complete" | "cut-off" | "none";

/** Reads "R", which asks for a call: of the pattern, or of the group whose number or "&" and name follows. */
function eatRecursionTest(scanner: RegexScanner): ConditionScan | undefined {
  const start = scanner.mark();
  if (!scanner.eatChar("R")) return undefined;
  if (scanner.eatChar("&")) {
    return scanner.eatIdentifierWord() === undefined ? "cut-off" : "complete";
  }
  scanner.eatNumbers();
  if (scanner.eatIdentifierWord() === undefined) return "complete";
  // It is the first letter of a group's name.
  scanner.reset(start);
  return undefined;
}

function eatGroupReference(scanner: RegexScanner): ConditionScan {
  const hasSign = scanner.eatChar("+") !== undefined || scanner.eatChar("-") !== undefined;
  if (scanner.eatNumbers(1) !== undefined) return "complete";
  if (hasSign) return "none";
  const closing = scanner.eatChar("<") ? ">" : scanner.eatChar("'");
  if (scanner.eatIdentifierWord() === undefined) return "none";
  if (closing === undefined) return "complete";
  // The bracket goes with the parenthesis behind it: without that both are left to the next token.
  return scanner.matchString(`${closing})`, false) && scanner.eatChar(closing)
    ? "complete"
    : "cut-off";
}

type Condition = Pick<GroupToken, "reference" | "referenceType"> & {
  conditionType: "backreference" | "subroutine";
};

/** What the text of a condition means; the first form that fits counts. */
const conditionForms: readonly [
  form: RegExp,
  read: (reference: string, groupCount: number) => Condition,
][] = [
  [
    /^([+-]?[0-9]+)$/,
    (text, groupCount) => ({
      conditionType: "backreference",
      referenceType: "numeric",
      reference: resolveGroupNumber(text, groupCount),
    }),
  ],
  [/^(R)$/, (reference) => ({ conditionType: "subroutine", referenceType: "pattern", reference })],
  [
    /^R([0-9]+)$/,
    (text) => ({
      conditionType: "subroutine",
      referenceType: "numeric",
      reference: Number(text),
    }),
  ],
  [/^R&(.*)$/, (reference) => ({ conditionType: "subroutine", referenceType: "name", reference })],
  [
    /^[<']?(.*?)[>']?$/,
    (reference) => ({ conditionType: "backreference", referenceType: "name", reference }),
  ],
];

/** Opens a conditional; what its condition says decides what it asks. */
function createPcre2ReferenceConditionalToken(context: TokenContext): TokenResult<GroupToken> {
  const text = getSlot(context, "condition") ?? "";
  const { captureGroupCount } = context.state.status;
  for (const [form, read] of conditionForms) {
    const reference = form.exec(text)?.[1];
    if (reference === undefined) continue;
    const condition = read(reference, captureGroupCount);
    return checkAfterPass(
      createReferenceConditionalToken(context, condition),
      checkPcre2ReferenceCondition,
    );
  }
  throw new Error(`Unable to parse conditional ${context.string}`);
}

/** After the pass: the group that a condition refers to must exist. */
function checkPcre2ReferenceCondition(token: GroupToken, state: ParserState): void {
  if (token.referenceType === "name" && startsWithDigit(String(token.reference))) {
    setTokenError(token, ParserErrorCode.REFERENCE_NAME_STARTS_WITH_DIGIT);
  }
  if (token.referenceType === "pattern" && state.tables.subpatternByName.has("R")) {
    token.conditionType = "backreference";
    token.referenceType = "name";
  }
  if (/^[+-]?0+$/.test(token.originalReference ?? "")) {
    setTokenError(token, ParserErrorCode.PCRE_CONDITIONAL_REFERENCE_ZERO);
  }
  validateReferenceCondition(token, state);
}

type LookaroundForm = SyntaxTemplate<"group"> & { kind: LookaroundKind };

/** The assertions that both library generations know. */
const commonLookarounds: readonly LookaroundForm[] = [
  groupTemplate("positive-lookahead", "(?="),
  groupTemplate("negative-lookahead", "(?!"),
  groupTemplate("positive-lookbehind", "(?<="),
  groupTemplate("negative-lookbehind", "(?<!"),
];

/** Reads the "(?" of a conditional on an assertion, in symbols or in words. */
export function lookaroundConditionalTokenizer(): TokenizerDefinition {
  return assertionConditionalTokenizer([
    ...commonLookarounds,
    ...alphaLookaheads,
    ...alphaLookbehinds,
  ]);
}

/** Reads the "(?" of a conditional on an assertion; the older library has no assertions in words. */
export function pcreLookaroundConditionalTokenizer(): TokenizerDefinition {
  return assertionConditionalTokenizer(commonLookarounds);
}

/** Reads the "(?" of a conditional whose condition is the assertion right behind it. */
function assertionConditionalTokenizer(conditions: readonly LookaroundForm[]): TokenizerDefinition {
  const findCondition = formFinder(conditions);
  return {
    syntax: [],
    firstCharacters: "(",
    preflight: outsideCharClass,
    tokenizer(scanner) {
      if (!scanner.matchString("(?")) return undefined;
      const end = scanner.mark();
      const condition = findCondition(scanner);
      if (!condition) return undefined;
      scanner.reset(end);
      const isAtomic = !condition.kind.startsWith("non-atomic");
      return {
        syntax: conditionalSyntax,
        isComplete: true,
        createToken: isAtomic ? createAssertionConditionalToken : createRefusedConditionalToken,
      };
    },
  };
}

/** Opens a conditional that takes the assertion behind it as its condition. */
function createAssertionConditionalToken(context: TokenContext): TokenResult<GroupToken> {
  context.state.context.expectingCondition = true;
  return createLookaroundConditionalToken(context, { conditionType: "lookaround" });
}

/** Opens a conditional before an assertion that cannot be a condition, because it can be entered again. */
function createRefusedConditionalToken(context: TokenContext): TokenResult<GroupToken> {
  return createLookaroundConditionalToken(context, {
    conditionType: "lookaround",
    error: ParserErrorCode.GROUP_INCOMPLETE,
  });
}
