import {
  defaultLineTerminators,
  flagLineTerminators,
  isBacktrackingDisabled,
  resolveUnicodeConfig,
  type UnicodeConfig,
  validateFlags,
} from "./flags.ts";
import {
  type FeatureFlags,
  type FeatureFlagsByFlavor,
  type RegexFlavor,
  resolveFeatureFlags,
} from "./flavors.ts";
import {
  type AlternatorToken,
  type ContainerToken,
  type GroupToken,
  isLookbehind,
  type Token,
} from "./tokens.ts";

export type ParserMode = "regex" | "substitution";

/** What a caller says about the text besides the text itself. */
export interface ParserOptions {
  flavor: RegexFlavor;
  /** The pattern's flag letters, possibly none. */
  flags: string;
  /** The delimiter around the pattern; "/" when absent. */
  delimiter?: string;
  featureFlags?: FeatureFlagsByFlavor;
  /** What happens to a flag that the flavour lacks or that excludes another one; "throw" when absent. */
  invalidFlagsBehavior?: InvalidFlagsBehavior;
  /** Values laid over the fresh state, to read a text in the context of another one. */
  overrideState?: StateOverride;
  /** Reads "\Q...\E" as one text token per character. */
  decomposeQuotedLiterals?: boolean;
}

export type InvalidFlagsBehavior = "throw" | "sanitize";

/** Any part of a `ParserState`; lists and maps replace the fresh ones as a whole. */
export type StateOverride = {
  [Section in keyof ParserState]?: Partial<ParserState[Section]>;
};

interface ParserEnvironment {
  readonly flavor: RegexFlavor;
  readonly delimiter: string;
  readonly mode: ParserMode;
  readonly featureFlags: Readonly<FeatureFlags>;
  readonly decomposeQuotedLiterals: boolean;
  /** The whole text. */
  readonly source: string;
}

/** The part of the context that every token's snapshot keeps. */
interface SnapshotContext {
  charClassDepth: number;
  /** Lookaround conditions that are open or still awaited by their conditional. */
  conditionDepth: number;
  conditionalDepth: number;
  groupDepth: number;
  /** The innermost open assertion scope is a lookbehind. */
  hasActiveLookbehind: boolean;
  insideAssertion: boolean;
  /** .NET: the next "(" opens the lookahead that is a conditional's expression. */
  injectImplicitLookahead: boolean;
  /** The last token that counts for what follows: a quantifier's target, a range's left end. */
  prevLogical: Token | undefined;
  /** The last token built, whatever it is. */
  prevPhysical: Token | undefined;
  /** Open "\q{" string disjunctions. */
  qEscapeDepth: number;
  /** .NET: the next plain "(" does not capture. */
  suppressNextCapture: boolean;
}

interface ParserContext extends SnapshotContext {
  inDEFINE: boolean;
  branchResetDepth: number;
  /** The lookaround that follows is the condition of the conditional just opened. */
  expectingCondition: boolean;
  /** Top-level alternatives started so far. */
  patternAlternatives: number;
}

/**
 * Group numbers to the number itself, or to the name of a named group.
 *
 * A record, not a list: a .NET group may call itself 2147483647, and walking, copying or storing a list of that length
 * would never end.
 */
export type GroupTable = { [groupNumber: number]: number | string | undefined };

export interface ParserTables {
  /** The open containers, innermost last; the top one is the parent of the next token. */
  parentStack: ContainerToken[];
  patternAlternators: AlternatorToken[];
  /** The open lookaround, DEFINE and scan-substring groups, innermost last. */
  assertionScopeStack: GroupToken[];
  subpatternByNumber: GroupTable;
  subpatternByName: Map<string, number>;
  /** The first group opener of a number or name. */
  firstTokenBySubpattern: Map<number | string, GroupToken>;
  /** The last group opener of a number or name. */
  tokenBySubpattern: Map<number | string, GroupToken>;
  subpatternNames: string[];
  /** Numbers of the groups opened inside a DEFINE group. */
  definedSubpatterns: number[];
  /** Every complete group opener, in source order. */
  allGroups: GroupToken[];
  /** In escaped form: "\\n" is a backslash and a letter. */
  lineTerminators: readonly string[];
}

interface ParserStatus {
  readonly captureGroupCount: number;
  readonly numericCaptureGroupCount: number;
  readonly suppressedCaptureGroupCount: number;
  readonly namedCaptureGroupCount: number;
  readonly branchResetGroupCount: number;
  readonly patternError: boolean;
  readonly backtrackingDisabled: boolean;
}

interface Transformer {
  /** The case that a replacement string's case modifiers have set. */
  readonly textCase: "uppercase" | "lowercase" | undefined;
}

/** What the live state and a token's snapshot have in common; preflights and queries read only this. */
export interface StateView {
  readonly env: ParserEnvironment;
  readonly context: Readonly<SnapshotContext>;
  readonly tables: { readonly lineTerminators: readonly string[] };
  readonly flags: { readonly initial: readonly string[]; readonly current: readonly string[] };
  readonly unicode: Readonly<UnicodeConfig>;
  readonly status: ParserStatus;
  readonly transformer: Transformer;
}

/**
 * The one mutable record of a parse.
 *
 * Snapshots share `flags.current`, `unicode`, `status`, `transformer` and `tables.lineTerminators` with it, so these are
 * replaced by new values, never edited.
 */
export interface ParserState extends StateView {
  readonly env: ParserEnvironment;
  readonly context: ParserContext;
  readonly tables: ParserTables;
  readonly flags: { initial: readonly string[]; current: readonly string[] };
  unicode: Readonly<UnicodeConfig>;
  status: ParserStatus;
  transformer: Transformer;
}

/** The state in force just before a token. */
export interface StateSnapshot extends StateView {
  /** Tokens share it, so it is replaced, never edited. */
  flags: {
    readonly initial: readonly string[];
    readonly current: readonly string[];
    /** The flags in force after the token. */
    readonly after: readonly string[];
  };
}

/** The state of a parse that starts; raises the errors of `validateFlags`. */
export function createParserState(
  mode: ParserMode,
  options: ParserOptions,
  source = "",
): ParserState {
  const { flavor, overrideState } = options;
  const flags = validateFlags(flavor, options.flags, options.invalidFlagsBehavior);
  const state: ParserState = {
    env: {
      flavor,
      delimiter: options.delimiter ?? "/",
      mode,
      featureFlags: resolveFeatureFlags(flavor, options.featureFlags),
      decomposeQuotedLiterals: options.decomposeQuotedLiterals ?? false,
      source,
    },
    context: {
      hasActiveLookbehind: false,
      insideAssertion: false,
      inDEFINE: false,
      groupDepth: 0,
      charClassDepth: 0,
      branchResetDepth: 0,
      qEscapeDepth: 0,
      conditionalDepth: 0,
      conditionDepth: 0,
      prevLogical: undefined,
      prevPhysical: undefined,
      expectingCondition: false,
      suppressNextCapture: false,
      injectImplicitLookahead: false,
      patternAlternatives: 0,
    },
    tables: {
      parentStack: [],
      patternAlternators: [],
      assertionScopeStack: [],
      subpatternByNumber: {},
      subpatternByName: new Map(),
      firstTokenBySubpattern: new Map(),
      tokenBySubpattern: new Map(),
      subpatternNames: [],
      definedSubpatterns: [],
      allGroups: [],
      lineTerminators: defaultLineTerminators(flavor),
    },
    flags: { initial: flags, current: [...flags] },
    unicode: resolveUnicodeConfig(flavor, flags),
    status: {
      captureGroupCount: 0,
      numericCaptureGroupCount: 0,
      suppressedCaptureGroupCount: 0,
      namedCaptureGroupCount: 0,
      branchResetGroupCount: 0,
      patternError: false,
      backtrackingDisabled: isBacktrackingDisabled(flavor, flags),
    },
    transformer: { textCase: undefined },
  };
  if (overrideState) applyOverride(state, overrideState);
  if (!overrideState?.tables?.lineTerminators) {
    state.tables.lineTerminators =
      flagLineTerminators(flavor, state.flags.current) ?? state.tables.lineTerminators;
  }
  return state;
}

function applyOverride(state: ParserState, override: StateOverride): void {
  deepMerge(state, override);
  const { assertionScopeStack } = state.tables;
  const innermost = assertionScopeStack.at(-1);
  state.unicode = resolveUnicodeConfig(
    state.env.flavor,
    state.flags.current,
    state.unicode.overrides,
  );
  state.context.hasActiveLookbehind = innermost !== undefined && isLookbehind(innermost);
  state.context.insideAssertion = assertionScopeStack.some(
    (scope) => scope.kind !== "define-structure",
  );
}

/**
 * Keeps what a token has to remember of the state; later changes of the state don't reach it.
 *
 * What is as it was at the token before is shared with it: a long pattern's parse takes most of its time for memory.
 */
export function snapshotState(state: ParserState): StateSnapshot {
  const { context, flags } = state;
  const { initial, current } = flags;
  const { lineTerminators } = state.tables;
  const last = context.prevPhysical?.stateData;
  return {
    env: state.env,
    context: {
      charClassDepth: context.charClassDepth,
      conditionDepth: context.conditionDepth,
      conditionalDepth: context.conditionalDepth,
      groupDepth: context.groupDepth,
      hasActiveLookbehind: context.hasActiveLookbehind,
      insideAssertion: context.insideAssertion,
      injectImplicitLookahead: context.injectImplicitLookahead,
      prevLogical: context.prevLogical,
      prevPhysical: context.prevPhysical,
      qEscapeDepth: context.qEscapeDepth,
      suppressNextCapture: context.suppressNextCapture,
    },
    tables: last?.tables.lineTerminators === lineTerminators ? last.tables : { lineTerminators },
    flags:
      last && isUnchanged(last.flags, flags) ? last.flags : { initial, current, after: current },
    unicode: state.unicode,
    status: state.status,
    transformer: state.transformer,
  };
}

function isUnchanged(last: StateSnapshot["flags"], { initial, current }: ParserState["flags"]) {
  return last.initial === initial && last.current === current && last.after === current;
}

export function updateStatus(state: ParserState, changes: Partial<ParserStatus>): void {
  state.status = { ...state.status, ...changes };
}

/** Lays the source over the target in place: records merge, everything else replaces; absent values change nothing. */
function deepMerge<T extends object>(target: T, source: object): T {
  for (const [key, value] of Object.entries(source)) {
    if (value === undefined) continue;
    const current: unknown = Reflect.get(target, key);
    if (isRecord(current) && isRecord(value)) deepMerge(current, value);
    else Reflect.set(target, key, value);
  }
  return target;
}

/** Lists and maps are values, not records. */
function isRecord(value: unknown): value is object {
  return (
    typeof value === "object" && value !== null && Object.getPrototypeOf(value) === Object.prototype
  );
}
