import { createUnsupportedSyntaxToken } from "../../families/escapes/index.ts";
import { createGroupToken } from "../../families/groups/index.ts";
import { characterTableRegistry } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { resolveUnicodeConfig, type UnicodeOverrides } from "../../frame/flags.ts";
import { createSearch } from "../../frame/search-once.ts";
import type { ParserState } from "../../frame/state.ts";
import {
  getSlotText,
  matchLongestTemplate,
  outsideCharClass,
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
  type VerbToken,
} from "../../frame/tokens.ts";

const bareVerbKey = "pcre-bare-verb-names";
const namedVerbKey = "pcre-named-verbs";
const numericVerbKey = "pcre-numeric-verbs";
const MAX_MARK_LENGTH = 65_535;

/** Whether an option for the whole pattern may follow the token: nothing but such options stands before it. */
function isAtPatternStart(token: Token | undefined): boolean {
  if (token?.type === "verb") return token.isStartVerb && !token.error;
  return token?.type === "alternator" && token.kind === "pattern" && token.invisible;
}

/** Reads backtracking verbs, their mark names, and the options at the start of a pattern. */
export function verbTokenizer({
  numericRegistryKey,
  startRegistryKey,
}: {
  numericRegistryKey: string;
  startRegistryKey: string;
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
  const name = (key: string) => templateSlot("verb", { source: { type: "registry", key } });
  const value = templateSlot("value", { canBeEmpty: true });
  const onlyAtStart: SyntaxTemplate["preflight"] = ({ context }) =>
    isAtPatternStart(context.prevPhysical) ? "accept" : "error";

  const implicitMark = form("implicit-mark", [templateLiteral(":"), value]);
  const bareAtStart = form("bare", [name(startRegistryKey)], onlyAtStart);
  const bareLater = form("bare", [name(bareVerbKey)], ({ context }) =>
    isAtPatternStart(context.prevPhysical) ? "skip" : "accept",
  );
  const numeric = form(
    "numeric-argument",
    [name(numericRegistryKey), templateLiteral("="), templateSlot("value")],
    onlyAtStart,
  );
  const payload = form("payload", [name(namedVerbKey), templateLiteral(":"), value]);

  const eatMark = createSearch(")", { escape: null, pred: (character) => character !== "\n" });
  const isOnlyAtStart = (verb: string) =>
    characterTableRegistry.has(startRegistryKey, verb) &&
    !characterTableRegistry.has(bareVerbKey, verb);
  const match = (syntax: SyntaxTemplate, isComplete: boolean) => ({
    syntax,
    isComplete,
    createToken: createVerbToken,
  });

  return {
    syntax: [implicitMark, bareAtStart, bareLater, numeric, payload],
    preflight: outsideCharClass,
    tokenizer(scanner, { context }) {
      if (!scanner.matchString("(*")) return undefined;
      if (scanner.eatChar(":")) {
        const isComplete = eatMark(scanner).endsWith(")");
        return isComplete || scanner.eof() ? match(implicitMark, isComplete) : undefined;
      }
      const verb = scanner.eatUpperWord(1);
      if (verb === undefined) return undefined;
      if (scanner.eatChar("=")) {
        const hasDigits = scanner.eatNumbers(1) !== undefined;
        const isComplete = scanner.eatChar(")") !== undefined;
        return isComplete || hasDigits || scanner.eof() ? match(numeric, isComplete) : undefined;
      }
      if (scanner.eatChar(":")) return match(payload, eatMark(scanner).endsWith(")"));
      const isStartForm = isAtPatternStart(context.prevPhysical) || isOnlyAtStart(verb);
      return match(isStartForm ? bareAtStart : bareLater, scanner.eatChar(")") !== undefined);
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
  const text = getSlotText(context) ?? "";
  const kind = context.syntax?.type === "verb" ? context.syntax.kind : undefined;
  const split = (separator: string) => {
    const at = text.indexOf(separator);
    return at < 0
      ? { name: text, value: "" }
      : { name: text.slice(0, at), value: text.slice(at + 1) };
  };
  switch (kind) {
    case "implicit-mark":
      return { kind, name: "MARK", value: text };
    case "numeric-argument":
      return { kind, ...split("=") };
    case "payload":
      return { kind, ...split(":") };
    default:
      return { kind: "bare", name: text, value: "" };
  }
}

/** Builds a verb's token; a valid option at the start of the pattern changes how the rest is read. */
function createVerbToken(context: TokenContext): TokenResult<ErrorToken | VerbToken> {
  const { state } = context;
  const { flavor, featureFlags } = state.env;
  const verb = readVerb(context);
  const { kind, name, value } = verb;
  const width = widthsByVerb.get(name);
  if (context.isComplete && width !== undefined && width !== featureFlags.utfMode) {
    return createUnsupportedSyntaxToken(context);
  }
  const startVerbKey = flavor === "pcre" ? "pcre-start-verb-names" : "pcre2-start-verb-names";
  const isStartVerb = characterTableRegistry.has(startVerbKey, name);
  const error = findVerbError(context, verb, isStartVerb);
  const hasValue = error === undefined && value !== "";
  const result = makeKindedTokenResult("verb", kind, context, {
    isStartVerb,
    verbName: name,
    verbValue: hasValue ? (kind === "numeric-argument" ? Number(value) : value) : undefined,
    matchLength: 0,
    quantifiable: flavor === "pcre2" && name === "ACCEPT",
    error,
  });
  if (isStartVerb && !error) applyStartVerb(name, state);
  return result;
}

function findVerbError(
  { isComplete, syntaxResult }: TokenContext,
  { kind, name, value }: VerbText,
  isStartVerb: boolean,
): ParserErrorCode | undefined {
  const isNamed = characterTableRegistry.has(namedVerbKey, name);
  const isKnown = isStartVerb || isNamed || characterTableRegistry.has(bareVerbKey, name);
  if (!isComplete) return ParserErrorCode.VERB_CLOSING_PARENTHESIS_MISSING;
  if (!isKnown) return ParserErrorCode.VERB_UNKNOWN;
  if (syntaxResult === "error") return ParserErrorCode.VERB_NOT_AT_START;
  if (name === "MARK" && kind === "bare") return ParserErrorCode.VERB_VALUE_MISSING;
  if (isNamed && kind !== "bare") {
    if (kind === "numeric-argument") return ParserErrorCode.VERB_UNKNOWN;
    if (value.length > MAX_MARK_LENGTH) return ParserErrorCode.VERB_NAME_TOO_LONG;
    return value === "" ? ParserErrorCode.VERB_VALUE_MISSING : undefined;
  }
  if (characterTableRegistry.has(numericVerbKey, name)) {
    if (kind !== "numeric-argument") return ParserErrorCode.VERB_UNKNOWN;
    return value === "" ? ParserErrorCode.VERB_VALUE_MISSING : undefined;
  }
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
  state.tables.lineTerminators = lineTerminatorsByVerb.get(name) ?? state.tables.lineTerminators;
  if (name === "UCP") overrideUnicode(state, { matchingEnabled: true });
  if (name.startsWith("UTF")) {
    overrideUnicode(state, { parsingEnabled: true, identifierParsingMode: "unicode" });
  }
}

function overrideUnicode(state: ParserState, overrides: UnicodeOverrides): void {
  const { env, flags, unicode } = state;
  state.unicode = resolveUnicodeConfig(env.flavor, flags.current, {
    ...unicode.overrides,
    ...overrides,
  });
}

/** Reads `(?C)` and `(?C1)`, where the engine reports back to its caller. */
export function calloutTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate<"callout"> = {
    type: "callout",
    template: [
      templateLiteral("(?C"),
      templateSlot("number", { canBeEmpty: true }),
      templateLiteral(")"),
    ],
    preflight: ({ env }) => (env.featureFlags.callouts === false ? "error" : "accept"),
  };
  return {
    syntax: [syntax],
    preflight: outsideCharClass,
    tokenizer(scanner) {
      if (!scanner.matchString("(?C")) return undefined;
      scanner.eatNumbers();
      const isComplete = scanner.eatChar(")") !== undefined;
      return { syntax, isComplete, createToken: createCalloutToken };
    },
  };
}

/** Builds the token of a callout, or reports it where callouts are switched off. */
function createCalloutToken(context: TokenContext): TokenResult<CalloutToken | ErrorToken> {
  if (context.isComplete && context.syntaxResult === "error") {
    return createUnsupportedSyntaxToken(context);
  }
  const digits = getSlotText(context);
  return makeTokenResult("callout", context, {
    number: digits ? Number(digits) : undefined,
    matchLength: 0,
    error: context.isComplete ? undefined : ParserErrorCode.CALLOUT_CLOSING_PARENTHESIS_MISSING,
  });
}

/** Reads a condition on the engine's version, such as `(?(VERSION>=10.4)`. */
export function versionCheckTokenizer(): TokenizerDefinition {
  const syntax = ["=", "<=", ">="].map(
    (comparison): SyntaxTemplate<"group"> => ({
      type: "group",
      kind: "version-checker",
      template: [
        templateLiteral(`(?(VERSION${comparison}`),
        templateSlot("version"),
        templateLiteral(")"),
        templateCursor(),
        templateLiteral(")", { consume: false }),
      ],
    }),
  );
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer(scanner) {
      const match = matchLongestTemplate(scanner, syntax);
      if (!match) return undefined;
      const result = (isComplete: boolean) => ({
        syntax: match,
        isComplete,
        createToken: createVersionCheckToken,
      });
      const major = scanner.eatNumbers(1);
      if (major === undefined) return scanner.eof() ? result(false) : undefined;
      const minor = scanner.eatChar(".") ? (scanner.eatNumbers(1) ?? "") : "0";
      if (major.length > 3 || minor.length < 1 || minor.length > 2) return undefined;
      return result(scanner.eatChar(")") !== undefined);
    },
  };
}

/** Opens a group that depends on the engine's version. */
function createVersionCheckToken(context: TokenContext): TokenResult<GroupToken> {
  return createGroupToken("version-checker", context, {
    version: getSlotText(context) ?? "",
    error: context.isComplete
      ? undefined
      : ParserErrorCode.CONDITIONAL_CONDITION_CLOSING_PARENTHESIS_MISSING,
  });
}
