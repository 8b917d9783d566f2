/*
 * Reads three kinds of special parentheses: verbs such as `(*SKIP:go)`, callouts, and conditions
 * on the engine's version. Each tokenizer matches the text against a syntax form, records slots as
 * start and end offsets, and leaves the token to a create function that reads the slots back
 * through the context. Malformed text is either declined, so that another tokenizer may take it,
 * or kept as a token with an error. Valid start options also change the line terminators or
 * Unicode settings in the shared parser state, so verbs must be built in reading order.
 */
import { createUnsupportedSyntaxToken } from "../../families/escapes/index.ts";
import { createGroupToken } from "../../families/groups/index.ts";
import {
  bareVerbs,
  type CharacterTable,
  namedVerbs,
  numericVerbs,
  startVerbs,
} from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { resolveUnicodeConfig, type UnicodeOverrides } from "../../frame/flags.ts";
import { createSearch } from "../../frame/search-once.ts";
import type { ParserState } from "../../frame/state.ts";
import {
  digits,
  formReader,
  getSlot,
  outsideCharClass,
  type SlotReader,
  type SyntaxTemplate,
  type TemplateElement,
  type TokenContext,
  type TokenizerDefinition,
  templateCursor,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import {
  type CalloutToken,
  type ErrorToken,
  type GroupToken,
  makeKindedTokenResult,
  makeTokenResult,
  type Token,
  type TokenResult,
  type TokenSlot,
  type VerbToken,
} from "../../frame/tokens.ts";

/**
 * Compared with the string's length, so it counts UTF-16 code units; a name of exactly this length
 * is still accepted.
 */
const MAX_MARK_LENGTH = 65_535;

/** Whether an option for the whole pattern may follow the token: nothing but such options stands before it. */
function isAtPatternStart(token: Token | undefined): boolean {
  // Start options form a chain: in `(*UTF)(*UCP)` the second is allowed because the first is a
  // valid start verb. A verb with an error, or one like `(*FAIL)`, breaks the chain for what
  // follows.
  if (token?.type === "verb") return token.isStartVerb && !token.error;
  return token?.type === "alternator" && token.kind === "pattern" && token.invisible;
}

/** Reads backtracking verbs, their mark names, and the options at the start of a pattern. */
export function verbTokenizer({
  withName,
  withNumber,
  atStart,
}: {
  withName: CharacterTable;
  withNumber: CharacterTable;
  /** Those that can begin a pattern. */
  atStart: CharacterTable;
}): TokenizerDefinition {
  const form = (
    kind: VerbToken["kind"],
    elements: readonly TemplateElement[],
    preflight?: SyntaxTemplate["preflight"],
  ): SyntaxTemplate<"verb"> => ({
    type: "verb",
    kind,
    template: [templateLiteral("(*"), ...elements, templateLiteral(")")],
    ...(preflight && { preflight }),
  });
  const name = (values: CharacterTable) =>
    templateSlot("verb", undefined, { source: { type: "table", values } });
  // An empty value still matches the form, which lets `findVerbError` report it as missing.
  const value = templateSlot("value", undefined, { canBeEmpty: true });
  // The result "error" keeps the match and arrives in `findVerbError` as `syntaxResult`, where it
  // becomes `VERB_NOT_AT_START`.
  const onlyAtStart: SyntaxTemplate["preflight"] = ({ context }) =>
    isAtPatternStart(context.prevPhysical) ? "accept" : "error";

  const implicitMark = form("implicit-mark", [templateLiteral(":"), value]);
  const bareAtStart = form("bare", [name(atStart)], onlyAtStart);
  // Gives way at the start of the pattern, where `bareAtStart` covers the bare verbs, so the two
  // forms never both accept at one position.
  const bareLater = form("bare", [name(bareVerbs)], ({ context }) =>
    isAtPatternStart(context.prevPhysical) ? "skip" : "accept",
  );
  const numeric = form(
    "numeric-argument",
    [name(withNumber), templateLiteral("="), templateSlot("value")],
    onlyAtStart,
  );
  const payload = form("payload", [name(withName), templateLiteral(":"), value]);

  // No escape character is set, so a backslash before the parenthesis does not keep it from
  // closing the name. A newline cannot be part of the name.
  const eatMark = createSearch(")", { escape: null, pred: (character) => character !== "\n" });
  const match = (syntax: SyntaxTemplate, slots: readonly TokenSlot[], isComplete: boolean) => ({
    syntax,
    slots,
    isComplete,
    createToken: createVerbToken,
  });

  return {
    syntax: [implicitMark, bareAtStart, bareLater, numeric, payload],
    preflight: outsideCharClass,
    tokenizer(scanner, { context }) {
      if (!scanner.matchString("(*")) return undefined;
      const slots: TokenSlot[] = [];
      const addSlot = (slotName: string, start: number, end = scanner.mark()) =>
        slots.push({ name: slotName, start, end });
      const readMark = () => {
        const start = scanner.mark();
        const isComplete = eatMark(scanner).endsWith(")");
        // The search consumes the closing parenthesis, which must stay out of the value. In
        // `(*:go)` the value starts at 3 and the scanner stops at 6, so the slot ends at 5 and
        // holds "go".
        addSlot("value", start, scanner.mark() - (isComplete ? 1 : 0));
        return isComplete;
      };
      if (scanner.eatChar(":")) {
        const isComplete = readMark();
        // An unclosed name is kept as an incomplete verb only when the pattern ends there. If a
        // newline stopped it, the text is declined.
        return isComplete || scanner.eof() ? match(implicitMark, slots, isComplete) : undefined;
      }
      const verbStart = scanner.mark();
      const verb = scanner.eatUpperWord(1);
      // Lowercase forms such as `(*nlb:a)` end here and are left to the group tokenizers.
      if (verb === undefined) return undefined;
      addSlot("verb", verbStart);
      if (scanner.eatChar("=")) {
        const start = scanner.mark();
        const hasDigits = scanner.eatNumbers(1) !== undefined;
        addSlot("value", start);
        const isComplete = scanner.eatChar(")") !== undefined;
        // `(*LIMIT_MATCH=)` is kept so that its missing value can be reported, and so is
        // `(*LIMIT_MATCH=10` without its end. `(*LIMIT_MATCH=x)` has neither digits nor a
        // parenthesis at that point and is declined.
        const isNumeric = isComplete || hasDigits || scanner.eof();
        return isNumeric ? match(numeric, slots, isComplete) : undefined;
      }
      // `slots` is passed before `readMark` runs, but it is the same array, so the value slot
      // added by the call is in the match. Unlike a nameless mark, an unclosed payload is always
      // kept.
      if (scanner.eatChar(":")) return match(payload, slots, readMark());
      // A verb that is valid only at the start takes the start form wherever it stands. That way
      // `a(*UTF)` fails the position check and is reported as misplaced instead of passing as a
      // later verb.
      const isStartForm =
        isAtPatternStart(context.prevPhysical) || (atStart.has(verb) && !bareVerbs.has(verb));
      return match(
        isStartForm ? bareAtStart : bareLater,
        slots,
        scanner.eatChar(")") !== undefined,
      );
    },
  };
}

/** The code-unit width that the engine must have for an option to be known. */
const widthsByVerb: ReadonlyMap<string, number> = new Map([
  ["UTF8", 8],
  ["UTF16", 16],
  ["UTF32", 32],
]);

/** What a verb's text says. */
interface VerbText {
  kind: VerbToken["kind"];
  name: string;
  value: string;
}

function readVerb(context: TokenContext): VerbText {
  const kind = context.syntax?.type === "verb" ? context.syntax.kind : undefined;
  // `(*:go)` has no verb slot, so the default name makes it equal to `(*MARK:go)`.
  return {
    kind: kind ?? "bare",
    name: getSlot(context, "verb") ?? "MARK",
    value: getSlot(context, "value") ?? "",
  };
}

/** Builds a verb's token; a valid option at the start of the pattern changes how the rest is read. */
function createVerbToken(context: TokenContext): TokenResult<ErrorToken | VerbToken> {
  const { state } = context;
  const { featureFlags } = state.env;
  const flavor = state.env.flavor === "pcre" ? "pcre" : "pcre2";
  const verb = readVerb(context);
  const { kind, name, value } = verb;
  const width = widthsByVerb.get(name);
  // `(*UTF16)` is known only if the engine's `utfMode` is 16; with no mode set, each of the three
  // widths is unsupported. Returning here also keeps the option from touching the state. An
  // unclosed verb goes on, to be reported for its missing parenthesis.
  if (context.isComplete && width !== undefined && width !== featureFlags.utfMode) {
    return createUnsupportedSyntaxToken(context);
  }
  const isStartVerb = startVerbs[flavor].has(name);
  const error = findVerbError(context, verb, isStartVerb, namedVerbs[flavor].has(name));
  // A faulty verb carries no value, even if one was written. A numeric argument becomes a number:
  // "1000" is stored as 1000.
  const hasValue = error === undefined && value !== "";
  const result = makeKindedTokenResult("verb", kind, context, {
    isStartVerb,
    verbName: name,
    verbValue: hasValue ? (kind === "numeric-argument" ? Number(value) : value) : undefined,
    matchLength: 0,
    quantifiable: flavor === "pcre2" && name === "ACCEPT",
    error,
  });
  // An option with an error, such as a misplaced `(*UTF)`, must leave the state as it was.
  if (isStartVerb && !error) applyStartVerb(name, state);
  return result;
}

/**
 * Returns the first error that applies, so the order of the checks decides the report: a missing
 * parenthesis hides an unknown name, which in turn hides a wrong position.
 */
function findVerbError(
  { isComplete, syntaxResult }: TokenContext,
  { kind, name, value }: VerbText,
  isStartVerb: boolean,
  isNamed: boolean,
): ParserErrorCode | undefined {
  const isKnown = isStartVerb || isNamed || bareVerbs.has(name);
  if (!isComplete) return ParserErrorCode.VERB_CLOSING_PARENTHESIS_MISSING;
  if (!isKnown) return ParserErrorCode.VERB_UNKNOWN;
  if (syntaxResult === "error") return ParserErrorCode.VERB_NOT_AT_START;
  if (name === "MARK" && kind === "bare") return ParserErrorCode.VERB_VALUE_MISSING;
  // A named verb without an argument skips this block and, having an empty value, passes at the
  // end. With a colon it needs a non-empty name, so `(*PRUNE)` is valid but `(*PRUNE:)` lacks its
  // value.
  if (isNamed && kind !== "bare") {
    if (kind === "numeric-argument") return ParserErrorCode.VERB_UNKNOWN;
    if (value.length > MAX_MARK_LENGTH) return ParserErrorCode.VERB_NAME_TOO_LONG;
    return value === "" ? ParserErrorCode.VERB_VALUE_MISSING : undefined;
  }
  if (numericVerbs.pcre2.has(name)) {
    if (kind !== "numeric-argument") return ParserErrorCode.VERB_UNKNOWN;
    return value === "" ? ParserErrorCode.VERB_VALUE_MISSING : undefined;
  }
  // What remains are verbs that take no argument, so `(*COMMIT:go)` is an error.
  return value === "" ? undefined : ParserErrorCode.VERB_VALUE_NOT_ALLOWED;
}

/** The line terminators that an option selects, in escaped form. */
const lineTerminatorsByVerb: ReadonlyMap<string, readonly string[]> = new Map([
  ["CR", ["\\r"]],
  ["LF", ["\\n"]],
  ["NUL", ["\\0"]],
  ["CRLF", ["\\r\\n"]],
  ["ANYCRLF", ["\\n", "\\r", "\\r\\n"]],
  ["ANY", ["\\n", "\\r", "\\r\\n", "\\f", "\\v", "\\x85", "\\u2028", "\\u2029"]],
]);

function applyStartVerb(name: string, state: ParserState): void {
  // Other options keep the current table, so `(*UCP)` after `(*CRLF)` does not undo it. Of two
  // line terminator options, the later one wins.
  state.tables.lineTerminators = lineTerminatorsByVerb.get(name) ?? state.tables.lineTerminators;
  if (name === "UCP") overrideUnicode(state, { matchingEnabled: true });
  // The prefix covers plain `UTF` as well as the names with a width, which have passed the width
  // check by now.
  if (name.startsWith("UTF")) {
    overrideUnicode(state, { parsingEnabled: true, identifierParsingMode: "unicode" });
  }
}

function overrideUnicode(state: ParserState, overrides: UnicodeOverrides): void {
  const { env, flags, unicode } = state;
  // Earlier overrides are merged in first, so `(*UTF)(*UCP)` ends with both parsing and matching
  // enabled.
  state.unicode = resolveUnicodeConfig(env.flavor, flags.current, {
    ...unicode.overrides,
    ...overrides,
  });
}

/** Reads `(?C)` and `(?C1)`, where the engine reports back to its caller. */
export function calloutTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate[] = [
    {
      type: "callout",
      template: [
        templateLiteral("(?C"),
        templateSlot("number", digits, { canBeEmpty: true }),
        templateLiteral(")"),
      ],
      // Only an explicit `false` switches callouts off; an unset option leaves them allowed.
      preflight: ({ env }) => (env.featureFlags.callouts === false ? "error" : "accept"),
    },
  ];
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer: formReader(syntax, createCalloutToken),
  };
}

/** Builds the token of a callout, or reports it where callouts are switched off. */
function createCalloutToken(context: TokenContext): TokenResult<CalloutToken | ErrorToken> {
  // An unclosed `(?C1` skips this and is reported for its parenthesis, even where callouts are
  // switched off.
  if (context.isComplete && context.syntaxResult === "error") {
    return createUnsupportedSyntaxToken(context);
  }
  const number = getSlot(context, "number");
  // The test is on the text, not the number: `(?C0)` yields 0 because "0" is a non-empty string,
  // while `(?C)` yields undefined.
  return makeTokenResult("callout", context, {
    number: number ? Number(number) : undefined,
    matchLength: 0,
    error: context.isComplete ? undefined : ParserErrorCode.CALLOUT_CLOSING_PARENTHESIS_MISSING,
  });
}

/**
 * The sticky flag ties the match to the current position, so digits further on are not picked up.
 * The pattern takes more than is valid; the tokenizer below narrows it.
 */
const versionPattern = /[0-9]+(?:\.[0-9]*)?/y;
const eatVersion: SlotReader = (scanner) => scanner.match(versionPattern);

/** Reads a condition on the engine's version, such as `(?(VERSION>=10.4)`. */
export function versionCheckTokenizer(): TokenizerDefinition {
  const syntax = ["=", "<=", ">="].map(
    (comparison): SyntaxTemplate<"group"> => ({
      type: "group",
      kind: "version-checker",
      template: [
        templateLiteral(`(?(VERSION${comparison}`),
        templateSlot("version", eatVersion),
        templateLiteral(")"),
        templateCursor(),
        templateLiteral(")", { consume: false }),
      ],
    }),
  );
  const readForm = formReader(syntax, createVersionCheckToken);
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      const [version = ""] = form ? scanner.textOf(form.slots) : [];
      // Up to three digits may be followed by a dot and one or two more: "10.4" passes, "10." and
      // "10.123" do not. An empty version is kept only where the pattern ends, as an unfinished
      // condition; other text goes to the tokenizers behind this one.
      const isRead = /^\d{1,3}(?:\.\d\d?)?$/.test(version) || (version === "" && scanner.eof());
      return form && isRead ? form : undefined;
    },
  };
}

/** Opens a group that depends on the engine's version. */
function createVersionCheckToken(context: TokenContext): TokenResult<GroupToken> {
  return createGroupToken("version-checker", context, {
    version: getSlot(context, "version") ?? "",
    error: context.isComplete
      ? undefined
      : ParserErrorCode.CONDITIONAL_CONDITION_CLOSING_PARENTHESIS_MISSING,
  });
}
