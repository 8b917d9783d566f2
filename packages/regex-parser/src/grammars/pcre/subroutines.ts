/*
 * Reads calls of a group or of the whole pattern, in the "(?" and "\g" spellings, and builds their
 * tokens. A tokenizer matches a form and its slots, resolveSubroutineReference turns the slot into
 * a name or number, and createSubroutineToken makes the token and looks up the called group. Since
 * a call may come before its group, existence is checked after the pass, when the tables and the
 * group count in the state are complete. The PCRE2 builders add the rules for lookbehinds and
 * other assertions, and a call with returned captures also has its list parsed and checked.
 */
import { defineLazyProperty, parseReferenceSlot } from "../../families/backreferences/index.ts";
import { checkAfterPass, withLookbehindCheck } from "../../families/checks.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isIntegerString, startsWithDigit } from "../../frame/scanner.ts";
import type { ParserState } from "../../frame/state.ts";
import { addTaint } from "../../frame/taints.ts";
import {
  digits,
  formFinder,
  formReader,
  getSlots,
  hasEmptySlot,
  identifier,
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
  type TokenSlot,
} from "../../frame/tokens.ts";
import { checkSubroutineInLookbehind, checkSubroutineMatchReset } from "./lookbehinds.ts";
import { resolveGroupNumber } from "./references.ts";

/**
 * The relative sources carry a direction because their sign is a literal in front of the slot and
 * is not part of the slot's text.
 */
const numbered: SlotSource = { type: "reference", kind: "numeric" };
const named: SlotSource = { type: "reference", kind: "named" };
const forwards: SlotSource = { type: "reference", kind: "relative", direction: "forwards" };
const backwards: SlotSource = { type: "reference", kind: "relative", direction: "backwards" };

/**
 * Requires a subroutine kind on the form, since the tokenizers and the builder choose how to read
 * a reference by it.
 */
type SubroutineTemplate = SyntaxTemplate<"subroutine"> & { kind: SubroutineToken["kind"] };

function callSyntax(
  kind: SubroutineToken["kind"],
  template: readonly TemplateElement[],
): SubroutineTemplate {
  return { type: "subroutine", kind, template };
}

/** The forms of a call of one group that begin with "(?". */
function groupCallForms(ending: readonly TemplateElement[]): SubroutineTemplate[] {
  // The ending is a parameter so that plain calls, closed by ")", and calls with a list of
  // returned groups share these openings.
  const call = (kind: SubroutineToken["kind"], opening: string, source: SlotSource) =>
    callSyntax(kind, [
      templateLiteral(opening),
      templateSlot("reference", kind === "named" ? identifier : digits, { source }),
      ...ending,
    ]);
  // The numeric opening "(?" is a prefix of the other four, and comes after them.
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
  // These two forms have no slot, as they call the whole pattern and need no reference.
  const syntax = [
    callSyntax("pattern", [templateLiteral("(?R)")]),
    callSyntax("pattern", [templateLiteral("(?0)")]),
    ...groupCallForms([templateLiteral(")")]),
  ];
  const readForm = formReader(syntax, tokenFn);
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form) return undefined;
      const isFilled = !hasEmptySlot(form);
      if (isFilled && form.isComplete) return form;
      // A form that is not finished counts only if the text ends right after its slot. So "(?1"
      // and "(?&" at the end are kept as incomplete calls, while "(?1x" is not a call. A bare "(?"
      // is refused even at the end, because many other constructs begin that way.
      const canBeCutOff = isFilled || form.syntax.kind !== "numeric";
      const isCutOff = form.slots[0]?.end === scanner.stringLength;
      return canBeCutOff && isCutOff ? form : undefined;
    },
  };
}

/** Reads calls that "\g" writes with angle brackets or quotes; any other "\g" is a call without a group. */
export function gSubroutineTokenizer({ tokenFn }: { tokenFn: TokenFunction }): TokenizerDefinition {
  const angled = bracketedCalls("<", ">");
  const quoted = bracketedCalls("'", "'");
  // Maps a named form to the numeric one with the same brackets. The numeric forms are listed in
  // the syntax but not given to the reader: the named form reads the text first, and the form is
  // exchanged afterwards.
  const numericForms = new Map([angled, quoted].map((calls) => [calls.named, calls.numeric]));
  const relative = [angled.backwards, angled.forwards, quoted.backwards, quoted.forwards];
  const readForm = formReader([angled.named, quoted.named, ...relative], tokenFn);
  return {
    syntax: [angled.named, quoted.named, angled.numeric, quoted.numeric, ...relative],
    preflight: outsideCharClass,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form) {
        // No bracketed form fits, so the "\g" alone is consumed and passed on without a syntax.
        // createSubroutineToken answers that with an error for a missing name or number.
        if (!scanner.matchString("\\g")) return undefined;
        return { syntax: undefined, isComplete: false, createToken: tokenFn };
      }
      const [reference = ""] = scanner.textOf(form.slots);
      // "\g<12>" is read by the named form, and its text "12" switches it to the numeric one. In
      // "\g<-1>" the slot text "1" is an integer too, but the map has no entry for relative forms,
      // so that form stays.
      return {
        ...form,
        syntax: (isIntegerString(reference) && numericForms.get(form.syntax)) || form.syntax,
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
      templateSlot(slot, kind === "relative" ? digits : identifier, { source }),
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
  // The slots have no pattern of their own: the tokenizer for returned captures takes the whole
  // list in one go and splits it with listSlots.
  const slot = (source: SlotSource) => templateSlot(name, undefined, { source });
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

/** The items of such a list between two offsets of a text. */
export function listSlots(name: string, text: string, start: number, end: number): TokenSlot[] {
  // Offsets count from the start of the text, and the added one skips the comma. For "(?1(2,<n>))"
  // with the range 4 to 9 the slots are 4 to 5 and 6 to 9. An empty range still gives one empty
  // slot, which lets a missing item be reported.
  let itemStart = start;
  return text
    .slice(start, end)
    .split(",")
    .map((item) => {
      const slot = { name, start: itemStart, end: itemStart + item.length };
      itemStart = slot.end + 1;
      return slot;
    });
}

/**
 * Takes any run of characters that can occur in a list, without judging their order, so that a
 * malformed item ends up in the token and gets its own error. It can match nothing, and the y flag
 * ties the match to the current position.
 */
const returnedListPattern = /[\p{L}\p{Nd}_<>',+-]*/uy;

/** Reads calls that keep what some of the called groups captured, such as `(?1(2,<name>))`. */
export function subroutineWithReturnsTokenizer(): TokenizerDefinition {
  const list = [referenceListSlot("returnedReferences"), templateLiteral("))")];
  const syntax = [
    callSyntax("pattern", [templateLiteral("(?R("), ...list]),
    ...groupCallForms([templateLiteral("("), ...list]),
  ];
  const findForm = formFinder(syntax);
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer(scanner) {
      const match = findForm(scanner);
      if (!match) return undefined;
      const slots: TokenSlot[] = [];
      // The opening for the whole pattern, "(?R(", already includes the second parenthesis. The
      // other forms still need their reference and that parenthesis read here.
      if (match.kind !== "pattern") {
        const start = scanner.mark();
        const reference =
          match.kind === "named" ? scanner.eatIdentifierWord() : scanner.eatNumbers();
        slots.push({ name: "reference", start, end: scanner.mark() });
        // Without the second parenthesis this is not a call with returns; "(?1)" is left to the
        // tokenizer for plain calls.
        if (reference === undefined || !scanner.eatChar("(")) return undefined;
      }
      const start = scanner.mark();
      scanner.match(returnedListPattern);
      slots.push(...listSlots("returnedReferences", scanner.string, start, scanner.mark()));
      const isComplete = scanner.matchString("))");
      // A single ")" is still taken into the token, so "(?1(2)" becomes one incomplete call and no
      // stray parenthesis remains behind it.
      if (!isComplete) scanner.eatChar(")");
      return { syntax: match, slots, isComplete, createToken: createSubroutineWithReturnsToken };
    },
  };
}

/** What a call refers to. */
interface SubroutineReference
  extends Pick<SubroutineToken, "kind" | "reference" | "offset" | "direction"> {
  /**
   * Set when the reference itself is wrong; an error passed in by the caller of
   * createSubroutineToken ranks above it.
   */
  error?: ParserErrorCode;
}

/** Finds out which group a call of a kind means. */
function resolveSubroutineReference(
  context: TokenContext,
  kind: SubroutineToken["kind"],
): SubroutineReference {
  if (kind === "pattern") return { kind };
  const { reference: text, direction, error } = parseReferenceSlot(context);
  if (kind === "named") {
    // "(?&1a)" fails here, after any error that the slot already had.
    const startError = startsWithDigit(text ?? "")
      ? ParserErrorCode.REFERENCE_NAME_STARTS_WITH_DIGIT
      : undefined;
    return { kind, reference: text, error: error ?? startError };
  }
  // A missing number must stay undefined: Number(undefined) is NaN, which the later range check
  // would take for a group out of range.
  const number = text === undefined ? undefined : Number(text);
  if (kind === "numeric") {
    // Zero calls the whole pattern, so "\g<0>" becomes the same kind as "(?R)" and has no group
    // reference.
    return number === 0 ? { kind: "pattern", error } : { kind, reference: number, error };
  }
  const { captureGroupCount } = context.state.status;
  const sign = direction === "backwards" ? "-" : "+";
  // With 3 groups counted so far, "(?-1)" calls group 3 and "(?+1)" group 4. The offset is kept
  // without its sign, which is found in the direction; a relative backreference keeps a signed
  // offset instead.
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
  // Calls of the whole pattern and calls with a missing reference have no key, and so no group.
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
  // The order of the spreads matters: what was resolved from the text replaces fields of the same
  // name from the caller, except for the error, where the caller's wins.
  const result = makeKindedTokenResult("subroutine", kind, context, {
    returnedReferences: [],
    ...fields,
    ...reference,
    referencedToken,
    error: fields.error ?? error,
  });
  const { token } = result;
  // In "(?1)(a)" the group is not in the table yet when the call is built, so the lookup is put
  // off. A call of the whole pattern has no group to wait for.
  if (kind !== "pattern" && !referencedToken) {
    defineLazyProperty(token, "referencedToken", () =>
      findFirstSubpatternToken(state, token.reference),
    );
  }
  return checkAfterPass(result, checkSubroutineTarget);
}

/**
 * Relative references can leave the range on both sides: "-3" after one group gives 1 - 3 + 1 =
 * -1. The upper bound is final only after the pass.
 */
function hasGroupNumber({ status }: ParserState, number: number): boolean {
  return number >= 1 && number <= status.captureGroupCount;
}

/** After the pass: the called group must exist. */
function checkSubroutineTarget(token: SubroutineToken, state: ParserState): void {
  // Names are looked up in the table, numbers are compared with the group count, and a call
  // without a reference passes untouched.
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
  // Whether the call is inside an assertion is read from the state now, while parsing still stands
  // at the call; only the check itself runs later.
  return context.state.context.insideAssertion
    ? checkAfterPass(checked, checkSubroutineMatchReset)
    : checked;
}

/** Builds a call that keeps captures of the called group. */
function createSubroutineWithReturnsToken(context: TokenContext): TokenResult<SubroutineToken> {
  const { isComplete, state } = context;
  const { references, error } = parseReturnedReferences(
    getSlots(context, "returnedReferences"),
    state.status.captureGroupCount,
  );
  const cutOff = isComplete ? undefined : ParserErrorCode.REFERENCE_CLOSING_DELIMITER_MISSING;
  // An error in the list comes before a missing closing delimiter, and both rank above an error in
  // the called reference.
  const result = createSubroutineToken(context, {
    returnedReferences: references,
    error: error ?? cutOff,
  });
  // The width check for lookbehinds reads this taint and treats an alternative that has it as one
  // of variable width, even if its lengths are known.
  addTaint(result.token, "returned-captures");
  return checkAfterPass(addPcre2SubroutineChecks(result, context), checkReturnedReferences);
}

/** Reads the groups whose captures a call returns, up to the first that is wrong. */
function parseReturnedReferences(
  items: readonly string[],
  captureGroupCount: number,
): { references: (number | string)[]; error?: ParserErrorCode } {
  const references: (number | string)[] = [];
  for (const item of items) {
    if (isIntegerString(item)) {
      // A signed zero must be caught before it is resolved: "+0" after 3 groups would turn into
      // the valid number 3. An unsigned "0" passes here and fails the range check after the pass.
      if (/^[+-]0+$/.test(item)) {
        return { references, error: ParserErrorCode.SUBROUTINE_RELATIVE_OFFSET_ZERO };
      }
      // After 3 groups, the items "2", "<n>" and "-1" give 2, "n" and 3.
      references.push(resolveGroupNumber(item, captureGroupCount));
      continue;
    }
    // A name needs matching brackets or quotes around it, so a bare word is unrecognized syntax.
    // Only one of the two captures is set, depending on the delimiter.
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
  // Signed items were already resolved at the place of the call, so "+5" after 3 groups is judged
  // here as 8, with the same error as a written 8.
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
