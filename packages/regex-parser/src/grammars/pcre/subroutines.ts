import {
  defineLazyProperty,
  parseReferenceSlot,
  type ReferenceSlot,
} from "../../families/backreferences/index.ts";
import { checkAfterPass, withLookbehindCheck } from "../../families/checks.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isIntegerString, type RegexScanner, startsWithDigit } from "../../frame/scanner.ts";
import type { ParserState } from "../../frame/state.ts";
import { addTaint } from "../../frame/taints.ts";
import {
  getClosingLiteral,
  getLiteralPrefix,
  matchLongestTemplate,
  outsideCharClass,
  type RepeatElement,
  type SlotSource,
  type SyntaxTemplate,
  type TemplateElement,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateChoice,
  templateLiteral,
  templateRepeat,
  templateSlot,
} from "../../frame/templates.ts";
import {
  type ExtraFields,
  type GroupToken,
  makeKindedTokenResult,
  type SubroutineToken,
  setTokenError,
  type TokenResult,
} from "../../frame/tokens.ts";
import { checkSubroutineInLookbehind, checkSubroutineMatchReset } from "./lookbehinds.ts";
import { resolveGroupNumber } from "./references.ts";

const numbered: SlotSource = { type: "reference", kind: "numeric" };
const named: SlotSource = { type: "reference", kind: "named" };
const forwards: SlotSource = { type: "reference", kind: "relative", direction: "forwards" };
const backwards: SlotSource = { type: "reference", kind: "relative", direction: "backwards" };

type SubroutineTemplate = SyntaxTemplate<"subroutine"> & { kind: SubroutineToken["kind"] };

function callSyntax(
  kind: SubroutineToken["kind"],
  template: readonly TemplateElement[],
): SubroutineTemplate {
  return { type: "subroutine", kind, template };
}

/** The forms of a call of one group that begin with "(?". */
function groupCallForms(ending: readonly TemplateElement[]): SubroutineTemplate[] {
  const call = (kind: SubroutineToken["kind"], opening: string, source: SlotSource) =>
    callSyntax(kind, [templateLiteral(opening), templateSlot("reference", { source }), ...ending]);
  return [
    call("relative", "(?+", forwards),
    call("relative", "(?-", backwards),
    call("named", "(?P>", named),
    call("named", "(?&", named),
    call("numeric", "(?", numbered),
  ];
}

/** Reads calls of a group, or of the whole pattern, between "(?" and ")". */
export function subroutineTokenizer({ tokenFn }: { tokenFn: TokenFunction }): TokenizerDefinition {
  const syntax = [
    callSyntax("pattern", [templateLiteral("(?R)")]),
    callSyntax("pattern", [templateLiteral("(?0)")]),
    ...groupCallForms([templateLiteral(")")]),
  ];
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer(scanner) {
      const match = matchLongestTemplate(scanner, syntax);
      if (!match) return undefined;
      const result = (isComplete: boolean) => ({ syntax: match, isComplete, createToken: tokenFn });
      if (match.kind === "pattern") return result(true);
      const reference = eatCallReference(scanner, match);
      if (reference !== undefined && scanner.eatChar(")")) return result(true);
      const canBeCutOff = reference !== undefined || match.kind !== "numeric";
      return canBeCutOff && scanner.eof() ? result(false) : undefined;
    },
  };
}

function eatCallReference(scanner: RegexScanner, { kind }: SubroutineTemplate): string | undefined {
  return kind === "named" ? scanner.eatIdentifierWord() : scanner.eatNumbers(1);
}

/** Reads calls that "\g" writes with angle brackets or quotes; any other "\g" is a call without a group. */
export function gSubroutineTokenizer({ tokenFn }: { tokenFn: TokenFunction }): TokenizerDefinition {
  const angled = bracketedCalls("<", ">");
  const quoted = bracketedCalls("'", "'");
  const numericForms = new Map([angled, quoted].map((calls) => [calls.named, calls.numeric]));
  const relative = [angled.backwards, angled.forwards, quoted.backwards, quoted.forwards];
  const readable = [angled.named, quoted.named, ...relative];
  return {
    syntax: [angled.named, quoted.named, angled.numeric, quoted.numeric, ...relative],
    preflight: outsideCharClass,
    tokenizer(scanner) {
      const match = matchLongestTemplate(scanner, readable);
      if (!match) {
        if (!scanner.matchString("\\g")) return undefined;
        return { syntax: undefined, isComplete: false, createToken: tokenFn };
      }
      const reference = eatCallReference(scanner, match) ?? "";
      return {
        syntax: (isIntegerString(reference) && numericForms.get(match)) || match,
        isComplete: scanner.matchString(getClosingLiteral(match).value),
        createToken: tokenFn,
      };
    },
  };
}

function bracketedCalls(open: string, close: string) {
  const call = (
    kind: SubroutineToken["kind"],
    slot: string,
    source: SlotSource,
    sign?: "-" | "+",
  ) =>
    callSyntax(kind, [
      templateLiteral("\\g"),
      templateLiteral(open),
      ...(sign ? [templateLiteral(sign)] : []),
      templateSlot(slot, { source }),
      templateLiteral(close),
    ]);
  return {
    named: call("named", "name", named),
    numeric: call("numeric", "number", numbered),
    backwards: call("relative", "offset", backwards, "-"),
    forwards: call("relative", "offset", forwards, "+"),
  };
}

/** The form of a list of groups: numbers, names in brackets or quotes, and numbers with a sign. */
export function referenceListSlot(name: string): RepeatElement {
  const slot = (source: SlotSource) => templateSlot(name, { source });
  return templateRepeat(
    [
      templateChoice(
        [slot(numbered)],
        [templateLiteral("<"), slot(named), templateLiteral(">")],
        [templateLiteral("'"), slot(named), templateLiteral("'")],
        [templateLiteral("+"), slot(forwards)],
        [templateLiteral("-"), slot(backwards)],
      ),
    ],
    { min: 1, separator: ",", terminator: ")" },
  );
}

const returnedListPattern = /[\p{L}\p{Nd}_<>',+-]*/uy;

/** Reads calls that keep what some of the called groups captured, such as `(?1(2,<name>))`. */
export function subroutineWithReturnsTokenizer(): TokenizerDefinition {
  const list = [referenceListSlot("returnedReferences"), templateLiteral("))")];
  const syntax = [
    callSyntax("pattern", [templateLiteral("(?R("), ...list]),
    ...groupCallForms([templateLiteral("("), ...list]),
  ];
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer(scanner) {
      const match = matchLongestTemplate(scanner, syntax);
      if (!match) return undefined;
      if (match.kind !== "pattern") {
        const reference = eatCallReference(scanner, match);
        if (reference === undefined || !scanner.eatChar("(")) return undefined;
      }
      scanner.match(returnedListPattern);
      const isComplete = scanner.eatChar(")") !== undefined && scanner.eatChar(")") !== undefined;
      return { syntax: match, isComplete, createToken: createSubroutineWithReturnsToken };
    },
  };
}

/** What a call refers to. */
interface SubroutineReference
  extends Pick<SubroutineToken, "kind" | "reference" | "offset" | "direction"> {
  error?: ParserErrorCode;
}

/** Where the list of returned captures begins in a call's text: behind its own "("; -1 without a list. */
function findReturnedList(text: string): number {
  return text.indexOf("(", 2);
}

/** Reads the group out of the text of a call that is being built. */
function parseSubroutineReferenceSlot(context: TokenContext): ReferenceSlot {
  const { string, syntax } = context;
  const listStart = findReturnedList(string);
  if (!syntax || listStart < 0) return parseReferenceSlot(context);
  const opening = getLiteralPrefix(syntax);
  return {
    reference: string.slice(opening.length, listStart),
    // Of a relative call; the others don't ask.
    direction: opening.endsWith("-") ? "backwards" : "forwards",
    error: undefined,
  };
}

/** Finds out which group a call of a kind means. */
function resolveSubroutineReference(
  context: TokenContext,
  kind: SubroutineToken["kind"],
): SubroutineReference {
  if (kind === "pattern") return { kind };
  const { reference: text, direction, error } = parseSubroutineReferenceSlot(context);
  if (kind === "named") {
    const startError = startsWithDigit(text ?? "")
      ? ParserErrorCode.REFERENCE_NAME_STARTS_WITH_DIGIT
      : undefined;
    return { kind, reference: text, error: error ?? startError };
  }
  const number = text === undefined ? undefined : Number(text);
  if (kind === "numeric") {
    return number === 0 ? { kind: "pattern", error } : { kind, reference: number, error };
  }
  const { captureGroupCount } = context.state.status;
  const sign = direction === "backwards" ? "-" : "+";
  return {
    kind,
    reference: text && resolveGroupNumber(`${sign}${text}`, captureGroupCount),
    offset: number,
    direction,
    error: error ?? (number === 0 ? ParserErrorCode.SUBROUTINE_RELATIVE_OFFSET_ZERO : undefined),
  };
}

/** The first group opener so far that has the number or name: the one that a call runs. */
function findFirstSubpatternToken(
  { tables }: ParserState,
  key: number | string | undefined,
): GroupToken | undefined {
  return key === undefined ? undefined : tables.firstTokenBySubpattern.get(key);
}

/** Builds a call; a group that comes later is found when somebody first asks for it. */
export function createSubroutineToken(
  context: TokenContext,
  fields: ExtraFields<"subroutine"> = {},
): TokenResult<SubroutineToken> {
  const { state, syntax } = context;
  const { kind, error, ...reference }: SubroutineReference =
    syntax?.type === "subroutine" && syntax.kind
      ? resolveSubroutineReference(context, syntax.kind)
      : { kind: "named", error: ParserErrorCode.REFERENCE_NAME_OR_NUMBER_MISSING };
  const referencedToken = findFirstSubpatternToken(state, reference.reference);
  const result = makeKindedTokenResult("subroutine", kind, context, {
    returnedReferences: [],
    ...fields,
    ...reference,
    referencedToken,
    error: fields.error ?? error,
  });
  const { token } = result;
  if (kind !== "pattern" && !referencedToken) {
    defineLazyProperty(token, "referencedToken", () =>
      findFirstSubpatternToken(state, token.reference),
    );
  }
  return checkAfterPass(result, checkSubroutineTarget);
}

function hasGroupNumber({ status }: ParserState, number: number): boolean {
  return number >= 1 && number <= status.captureGroupCount;
}

/** After the pass: the called group must exist. */
function checkSubroutineTarget(token: SubroutineToken, state: ParserState): void {
  const { kind, reference } = token;
  if (typeof reference === "string") {
    if (!state.tables.subpatternByName.has(reference)) {
      setTokenError(token, ParserErrorCode.SUBROUTINE_TARGET_MISSING);
    }
  } else if (reference !== undefined && !hasGroupNumber(state, reference)) {
    setTokenError(
      token,
      kind === "relative"
        ? ParserErrorCode.SUBROUTINE_RELATIVE_OFFSET_OUT_OF_RANGE
        : ParserErrorCode.SUBROUTINE_NUMBER_OUT_OF_RANGE,
    );
  }
}

/** Builds a call under PCRE2's rules for assertions. */
export function createPcre2SubroutineToken(context: TokenContext): TokenResult<SubroutineToken> {
  return addPcre2SubroutineChecks(createSubroutineToken(context), context);
}

/** Adds PCRE2's rules for a call inside an assertion. */
function addPcre2SubroutineChecks(
  result: TokenResult<SubroutineToken>,
  context: TokenContext,
): TokenResult<SubroutineToken> {
  const checked = withLookbehindCheck(result, context, checkSubroutineInLookbehind);
  return context.state.context.insideAssertion
    ? checkAfterPass(checked, checkSubroutineMatchReset)
    : checked;
}

/** Builds a call that keeps captures of the called group. */
function createSubroutineWithReturnsToken(context: TokenContext): TokenResult<SubroutineToken> {
  const { string, isComplete, state } = context;
  const listStart = findReturnedList(string) + 1;
  const listEnd = string.indexOf(")", listStart);
  const { references, error } = parseReturnedReferences(
    string.slice(listStart, listEnd < 0 ? undefined : listEnd),
    state.status.captureGroupCount,
  );
  const cutOff = isComplete ? undefined : ParserErrorCode.REFERENCE_CLOSING_DELIMITER_MISSING;
  const result = createSubroutineToken(context, {
    returnedReferences: references,
    error: error ?? cutOff,
  });
  addTaint(result.token, "returned-captures");
  return checkAfterPass(addPcre2SubroutineChecks(result, context), checkReturnedReferences);
}

/** Reads the groups whose captures a call returns, up to the first that is wrong. */
function parseReturnedReferences(
  text: string,
  captureGroupCount: number,
): { references: (number | string)[]; error?: ParserErrorCode } {
  const references: (number | string)[] = [];
  for (const item of text.split(",")) {
    if (isIntegerString(item)) {
      if (/^[+-]0+$/.test(item)) {
        return { references, error: ParserErrorCode.SUBROUTINE_RELATIVE_OFFSET_ZERO };
      }
      references.push(resolveGroupNumber(item, captureGroupCount));
      continue;
    }
    const name = /^(?:<(.*)>|'(.*)')$/.exec(item);
    if (!name) {
      const error =
        item === ""
          ? ParserErrorCode.REFERENCE_NAME_OR_NUMBER_MISSING
          : ParserErrorCode.REFERENCE_SYNTAX_UNRECOGNIZED;
      return { references, error };
    }
    references.push(name[1] ?? name[2] ?? "");
  }
  return { references };
}

/** After the pass: the groups whose captures are returned must exist. */
function checkReturnedReferences(token: SubroutineToken, state: ParserState): void {
  for (const reference of token.returnedReferences) {
    if (typeof reference === "number") {
      if (!hasGroupNumber(state, reference)) {
        setTokenError(token, ParserErrorCode.SUBROUTINE_NUMBER_OUT_OF_RANGE);
      }
    } else if (!state.tables.subpatternByName.has(reference)) {
      setTokenError(token, ParserErrorCode.SUBROUTINE_TARGET_MISSING);
    }
  }
}
