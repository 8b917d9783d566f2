import type { UnicodeConfig } from "./flags.ts";
import type { FeatureFlags, FeatureFlagsByFlavor, RegexFlavor } from "./flavors.ts";
import type { AlternatorToken, ContainerToken, GroupToken, Token } from "./tokens.ts";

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

export interface ParserEnvironment {
  readonly flavor: RegexFlavor;
  readonly delimiter: string;
  readonly mode: ParserMode;
  readonly featureFlags: Readonly<FeatureFlags>;
  readonly decomposeQuotedLiterals: boolean;
}

/** The part of the context that every token's snapshot keeps. */
export interface SnapshotContext {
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

export interface ParserContext extends SnapshotContext {
  inDEFINE: boolean;
  branchResetDepth: number;
  /** The lookaround that follows is the condition of the conditional just opened. */
  expectingCondition: boolean;
  /** Top-level alternatives started so far. */
  patternAlternatives: number;
}

/** Group numbers to the number itself, or to the name of a named group. Sparse: see `group-table.ts`. */
export type GroupTable = (number | string | undefined)[];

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

export interface ParserStatus {
  captureGroupCount: number;
  numericCaptureGroupCount: number;
  suppressedCaptureGroupCount: number;
  namedCaptureGroupCount: number;
  branchResetGroupCount: number;
  patternError: boolean;
  backtrackingDisabled: boolean;
}

export interface Transformer {
  /** The case that a replacement string's case modifiers have set. */
  textCase: "uppercase" | "lowercase" | undefined;
}

/** What the live state and a token's snapshot have in common; preflights and queries read only this. */
export interface StateView {
  readonly env: ParserEnvironment;
  readonly context: Readonly<SnapshotContext>;
  readonly tables: { readonly lineTerminators: readonly string[] };
  readonly flags: { readonly initial: readonly string[]; readonly current: readonly string[] };
  readonly unicode: Readonly<UnicodeConfig>;
  readonly status: Readonly<ParserStatus>;
  readonly transformer: Readonly<Transformer>;
}

/**
 * The one mutable record of a parse.
 *
 * Snapshots share `flags.current`, `unicode` and `tables.lineTerminators` with it, so these are replaced by new values,
 * never edited.
 */
export interface ParserState extends StateView {
  readonly env: ParserEnvironment;
  readonly context: ParserContext;
  readonly tables: ParserTables;
  readonly flags: { initial: readonly string[]; current: readonly string[] };
  unicode: Readonly<UnicodeConfig>;
  readonly status: ParserStatus;
  readonly transformer: Transformer;
}

/** The state in force just before a token. */
export interface StateSnapshot extends StateView {
  readonly flags: {
    readonly initial: readonly string[];
    readonly current: readonly string[];
    /** The flags in force after the token. */
    after: readonly string[];
  };
}

export declare function createParserState(mode: ParserMode, options: ParserOptions): ParserState;
export declare function snapshotState(state: ParserState): StateSnapshot;
export declare function deepMerge<T extends object>(target: T, source: object): T;
