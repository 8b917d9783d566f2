import type { ParserErrorCode } from "./error-codes.ts";
import type { knownLength, MatchLength } from "./match-length.ts";
import type { StateSnapshot } from "./state.ts";
import type { ownTaint, TaintKind, TaintLinks, taintLinks } from "./taints.ts";
import type { SyntaxTemplate } from "./templates.ts";

/** A stretch of the parsed text in code units, end exclusive. */
export interface Span {
  start: number;
  end: number;
}

/** Where a part stands that the form leaves open, such as a group's name. */
export interface TokenSlot extends Span {
  /** As the form's template names it; a list has several slots of one name. */
  name: string;
}

/** What every token has, whatever its type. */
export interface TokenBase {
  /** Empty for an invisible alternator. */
  string: string;
  position: Span;
  /** The state as it was just before the token. */
  stateData: StateSnapshot;
  syntax: SyntaxTemplate | undefined;
  /** In source order. */
  slots: readonly TokenSlot[];
  /** The token's own syntax was read to its end; an unclosed group's opener is complete. */
  isComplete: boolean;
  parent: ContainerToken | undefined;
  /** Of a container: the tokens directly inside, in source order. */
  children?: Token[];
  /** The token takes no part in matching. */
  ignoreToken: boolean;
  readonly previousToken: { logical: Token | undefined; physical: Token | undefined };
  quantifiable: boolean;
  quantifier: QuantifierToken | undefined;
  relatedTokens: Token[];
  /** `addTaint` changes it. */
  readonly taint: ReadonlySet<TaintKind>;
  /** The exact length when least and greatest agree, in code units. `setMatchLength` changes the lengths. */
  readonly matchLength: number | undefined;
  readonly minMatchLength: number | undefined;
  readonly maxMatchLength: number | undefined;
  readonly isStructurallyLimited: boolean;
  /** The first problem found; it is never replaced by a later one. */
  error: ParserErrorCode | undefined;
  [knownLength]: MatchLength | undefined;
  [ownTaint]: ReadonlySet<TaintKind>;
  [taintLinks]: TaintLinks | undefined;
}

export type ReferenceDirection = "backwards" | "forwards";

export interface AlternatorToken extends TokenBase {
  type: "alternator";
  kind: "pattern" | "group" | "char-class-quote";
  alternativeNumber: number;
  /** The tokens of this alternative. */
  children: Token[];
  /** Opens a first alternative and stands for no text. */
  invisible: boolean;
}

export interface BackreferenceToken extends TokenBase {
  type: "backreference";
  kind: "numeric" | "named" | "relative";
  reference: number | string | undefined;
  /** The target's opener; found on first read when the group comes later. */
  referencedToken: GroupToken | undefined;
  offset?: number;
  direction?: ReferenceDirection;
}

export interface CalloutToken extends TokenBase {
  type: "callout";
  kind?: undefined;
  number: number | undefined;
}

export interface CaseModifierToken extends TokenBase {
  type: "case-modifier";
  kind: "uppercase" | "lowercase" | "oneshot-uppercase" | "oneshot-lowercase" | "end";
}

export type ClassOperator = "subtraction" | "intersection" | "symmetric-difference";

export interface CharClassToken extends TokenBase {
  type: "char-class";
  kind: "left-bracket" | "right-bracket" | "empty";
  /** Of an opener: its "]". */
  closeClass?: CharClassToken;
  /** Of a "]": its opener. */
  openClass?: CharClassToken;
  /** Of an opener: the members. */
  children?: Token[];
  /** Of an opener: the operators used directly inside. */
  classModifiers?: Set<ClassOperator>;
  negated?: boolean;
}

export interface CharClassModifierToken extends TokenBase {
  type: "char-class-modifier";
  kind: ClassOperator;
}

export interface CharacterRangeToken extends TokenBase {
  type: "character-range";
  kind?: undefined;
  leftToken: Token | undefined;
  rightToken: Token | undefined;
}

export interface CommentToken extends TokenBase {
  type: "comment";
  kind: "group" | "line";
  comment: string;
}

export interface ErrorToken extends TokenBase {
  type: "error-token";
  kind:
    | "too-large-number"
    | "unescaped-delimiter"
    | "trailing-backslash"
    | "disallowed-character"
    | "invalid-in-char-class"
    | "unsupported-syntax"
    | "disallowed-sequence";
}

export type LookaroundKind =
  | "positive-lookahead"
  | "negative-lookahead"
  | "non-atomic-positive-lookahead"
  | "positive-lookbehind"
  | "negative-lookbehind"
  | "non-atomic-positive-lookbehind";

export type GroupKind =
  | LookaroundKind
  | "capturing"
  | "named-capturing"
  | "non-capturing"
  | "atomic"
  | "modifier"
  | "conditional"
  | "subst-conditional"
  | "define-structure"
  | "version-checker"
  | "branch-reset"
  | "balancing"
  | "named-balancing"
  | "script-run"
  | "atomic-script-run"
  | "scan-substring"
  | "unmatched";

/** A group's opener or its ")"; the two are siblings and share their kind. */
export interface GroupToken extends TokenBase {
  type: "group";
  kind: GroupKind;
  isClosing?: boolean;
  /** Groups open at the opener. */
  depth?: number;
  closeGroup?: GroupToken;
  openGroup?: GroupToken;
  /** Of an opener: the alternators built directly inside so far. */
  alternatives?: number;
  /** Of an opener: its alternators. */
  children?: Token[];
  /** What stands between "(?(" and its ")". */
  conditionPosition?: Span;
  groupNumber?: number;
  /** The group's name. */
  subpattern?: string;
  allowDuplicates?: boolean;
  balancedSubpattern?: number | string;
  onFlags?: readonly string[];
  offFlags?: readonly string[];
  /** Of a lookaround: it is a conditional's condition. */
  isCondition?: boolean;
  conditionType?: "backreference" | "subroutine" | "lookaround";
  /** Of a lookaround conditional: the lookaround that follows. */
  condition?: GroupToken;
  reference?: number | string;
  referenceType?: "numeric" | "name" | "pattern";
  /** The condition as written. */
  originalReference?: string;
  hasImplicitElseBranch?: boolean;
  /** Of a branch reset: the most groups that one alternative holds, of all kinds and of each. */
  definedCaptureGroups?: { total: number; numeric: number; named: number };
  version?: string;
  references?: readonly (number | string)[];
}

export interface InlineModifierToken extends TokenBase {
  type: "inline-modifier";
  kind?: undefined;
  onFlags: readonly string[];
  offFlags: readonly string[];
  allowDuplicates: boolean;
}

export interface JsCharClassQuoteToken extends TokenBase {
  type: "js-char-class-quote";
  kind: "open" | "close";
  closeQEscape?: JsCharClassQuoteToken;
  openQEscape?: JsCharClassQuoteToken;
  alternatives?: number;
  children?: Token[];
}

export type AnchorKind =
  "line-start" | "line-end" | "absolute-start" | "absolute-end" | "final-line-end" | "search-start";

export type ShorthandClass =
  | "any"
  | "dot"
  | "digit"
  | "word"
  | "space"
  | "horizontal-space"
  | "vertical-space"
  | "lowercase"
  | "uppercase"
  | "line-break"
  | "non-newline"
  | "code-unit";

export type WordCharacterMode = "ascii" | "unicode" | "unicode-case-folded-ascii";

export interface MetaToken extends TokenBase {
  type: "meta";
  kind: "anchor" | "short-hand" | "word-boundary" | "grapheme" | "match-reset";
  matchesUnicode: boolean;
  anchorKind?: AnchorKind;
  side?: "start" | "end";
  isExplicitAbsolute?: true;
  lineTerminators?: readonly string[];
  matchesAfterFinalNewline?: boolean;
  shorthandClass?: ShorthandClass;
  negated?: boolean;
  wordCharacterMode?: WordCharacterMode;
  /** Of a word boundary: the side of a word at which it stands. */
  matches?: "start" | "end" | "both" | "start-half" | "end-half";
  graphemeMode?: "extended" | "base-with-combining-marks";
}

export interface PosixClassToken extends TokenBase {
  type: "posix-class";
  kind?: undefined;
  posixClass: string;
  negated: boolean;
  matchesUnicode: boolean;
}

export interface PosixWordBoundaryToken extends TokenBase {
  type: "posix-word-boundary";
  kind?: undefined;
  matches: "start" | "end";
  wordCharacterMode: WordCharacterMode;
}

export interface QuantifierToken extends TokenBase {
  type: "quantifier";
  kind?: undefined;
  from: number;
  /** Infinite for unlimited repetition. */
  to: number;
  behavior: "normal" | "lazy" | "possessive";
  /** A quantifier without a modifier is lazy here. */
  defaultLazy: boolean;
  quantifiedToken: Token | undefined;
  maxValue: number;
  acceptsQuantifierModifier: boolean;
  modifierToken: QuantifierModifierToken | undefined;
  multiplierTokens: QuantifierMultiplierToken[];
}

export interface QuantifierModifierToken extends TokenBase {
  type: "quantifier-modifier";
  kind?: undefined;
  modifiedToken: QuantifierToken;
}

export interface QuantifierMultiplierToken extends TokenBase {
  type: "quantifier-multiplier";
  kind?: undefined;
  from: number;
  to: number;
  /** Bounds of the whole repetition, all multipliers so far included. */
  derivedFrom: number;
  derivedTo: number;
  maxValue: number;
  multipliedToken: QuantifierToken;
}

export interface SubroutineToken extends TokenBase {
  type: "subroutine";
  kind: "numeric" | "named" | "relative" | "pattern";
  reference?: number | string;
  /** The called group's opener; found on first read when the group comes later. */
  referencedToken: GroupToken | undefined;
  returnedReferences: readonly (number | string)[];
  offset?: number;
  direction?: ReferenceDirection;
}

export interface TextToken extends TokenBase {
  type: "text";
  kind:
    | "plain"
    | "escaped-literal"
    | "quoted-literals"
    | "decomposed-quoted-literal"
    | "surrogate-pair"
    | "lonely-end-quote";
  /** The code unit that the token stands for; the high surrogate of an astral character. */
  charCode: number | undefined;
  codePoint?: number;
  /** The token is an endpoint of a character range. */
  partOfRange: boolean;
  rangeToken: CharacterRangeToken | undefined;
  /** One half of a surrogate pair, or a surrogate without a partner. */
  isSplitSurrogate?: boolean;
  /** A hyphen between two endpoints that can form no range. */
  isPoorlyPlaced?: boolean;
  /** Of a quoted literal: the text between "\Q" and "\E". */
  content?: string;
  startCharCode?: number;
  startCodePoint?: number;
  endCharCode?: number;
  endCodePoint?: number;
  /** The character that a quantifier after a quoted literal repeats. */
  lastCharacter?: string;
  /** Of a decomposed quoted literal: one text token per character. */
  children?: Token[];
  /** Of a surrogate pair: the hexadecimal digits of each half as written. */
  highBits?: string;
  lowBits?: string;
}

export interface TextEscapeToken extends TokenBase {
  type: "text-escape";
  kind:
    | "bell"
    | "backspace"
    | "tab"
    | "carriage-return"
    | "line-feed"
    | "form-feed"
    | "escape"
    | "vertical-tab"
    | "control-character"
    | "hex"
    | "octal"
    | "unicode"
    | "named-character"
    | "collating-element"
    | "equivalence-class";
  /** The code point that the escape stands for. */
  charCode: number | undefined;
  partOfRange: boolean;
  rangeToken: CharacterRangeToken | undefined;
  /** The digits as written. */
  hex?: string;
  allowSurrogateValues?: boolean;
  calculation?: "ascii-xor" | "exact-xor" | "code-point-modulo-32";
  controlChar?: string;
  name?: string;
}

export interface TextInsertionToken extends TokenBase {
  type: "text-insertion";
  kind:
    | "full-match"
    | "precedes-match"
    | "follows-match"
    | "input-string"
    | "last-group"
    | "highest-group"
    | "regex-mark";
}

export interface UnicodePropertyToken extends TokenBase {
  type: "unicode-property";
  kind: "category" | "script" | "script-extension" | "block" | "bidi-class" | "binary" | "unknown";
  name: string;
  negated: boolean;
  /** The property holds strings, not only single characters. */
  matchesStrings: boolean;
}

export interface VerbToken extends TokenBase {
  type: "verb";
  kind: "bare" | "payload" | "numeric-argument" | "implicit-mark";
  isStartVerb: boolean;
  verbName: string;
  verbValue: number | string | undefined;
}

/** One piece of a parsed text. */
export type Token =
  | AlternatorToken
  | BackreferenceToken
  | CalloutToken
  | CaseModifierToken
  | CharClassToken
  | CharClassModifierToken
  | CharacterRangeToken
  | CommentToken
  | ErrorToken
  | GroupToken
  | InlineModifierToken
  | JsCharClassQuoteToken
  | MetaToken
  | PosixClassToken
  | PosixWordBoundaryToken
  | QuantifierToken
  | QuantifierModifierToken
  | QuantifierMultiplierToken
  | SubroutineToken
  | TextToken
  | TextEscapeToken
  | TextInsertionToken
  | UnicodePropertyToken
  | VerbToken;

/** The tokens that can be the parent of others. */
export type ContainerToken = AlternatorToken | CharClassToken | GroupToken | JsCharClassQuoteToken;

export type TokenType = Token["type"];
type TokensByType = { [T in TokenType]: Extract<Token, { type: T }> };
export type TokenOf<T extends TokenType> = TokensByType[T];
export type KindOf<T extends TokenType> = TokenOf<T>["kind"];

type OwnFields<T extends TokenType> = Omit<
  TokenOf<T>,
  Exclude<keyof TokenBase, "children"> | "type" | "kind"
>;

/** The shared fields that a constructor may set itself. */
export type SharedFields = Partial<
  Pick<TokenBase, "error" | "ignoreToken" | "matchLength" | "quantifiable">
>;

/** What a constructor hands over: the type's own fields and the shared ones that it sets. */
export type NewTokenFields<T extends TokenType> = OwnFields<T> & SharedFields;

/** Fields that a caller lays over a constructor's defaults. */
export type ExtraFields<T extends TokenType> = Partial<NewTokenFields<T>>;
