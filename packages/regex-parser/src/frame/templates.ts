import type { RegexScanner } from "./scanner.ts";
import type { ParserState, StateSnapshot, StateView } from "./state.ts";
import type { KindOf, ReferenceDirection, Span, Token, TokenResult, TokenType } from "./tokens.ts";

/** Whether a form counts where it stands: "skip" leaves the text to the next definition, "error" reports it. */
export type SyntaxResult = "accept" | "skip" | "error";

/** Where the values of a slot come from. */
export type SlotSource =
  | { type: "registry"; key: string }
  | { type: "reference"; kind: "all" | "named" | "numeric" }
  | { type: "reference"; kind: "relative"; direction: ReferenceDirection }
  | { type: "unicode-property"; short?: true; bodyNegation?: "^" };

/** Fixed text. With `consume` false it belongs to the form but is read by a later token. */
export interface LiteralElement {
  type: "literal";
  value: string;
  consume: boolean;
}

/** Variable text that the tokenizer's own code reads. */
export interface SlotElement {
  type: "slot";
  name: string;
  source?: SlotSource;
  canBeEmpty: boolean;
}

/** One of several written forms, each of the shape [literal], slot, [literal]. */
export interface ChoiceElement {
  type: "choice";
  alternatives: readonly (readonly TemplateElement[])[];
}

export interface RepeatElement {
  type: "repeat";
  nodes: readonly TemplateElement[];
  min: number;
  /** Absent for an unbounded repetition. */
  max?: number;
  separator?: string;
  /** What ends the repetition; the template's next literal when absent. */
  terminator?: string;
}

/** Where the body of a container goes. */
export interface CursorElement {
  type: "cursor";
}

export type TemplateElement =
  LiteralElement | SlotElement | ChoiceElement | RepeatElement | CursorElement;

interface SyntaxTemplateOf<T extends TokenType> {
  type: T;
  kind?: KindOf<T>;
  template: readonly TemplateElement[];
  preflight?: (state: StateView) => SyntaxResult;
}

/** What a form looks like, element by element, and the token that it produces. */
export type SyntaxTemplate<T extends TokenType = TokenType> = {
  [Type in T]: SyntaxTemplateOf<Type>;
}[T];

/** What the driver hands to a token constructor. */
export interface TokenContext {
  state: ParserState;
  string: string;
  position: Span;
  stateData: StateSnapshot;
  syntax: SyntaxTemplate | undefined;
  isComplete: boolean;
  syntaxResult: "accept" | "error";
}

export type TokenFunction = (context: TokenContext) => TokenResult;

/** What a tokenizer returns when it recognises a form. */
export interface TokenizerMatch {
  syntax: SyntaxTemplate | undefined;
  isComplete: boolean;
  createToken: TokenFunction;
}

/** One entry of a grammar: recognises one family of forms at the scanner's position. */
export interface TokenizerDefinition {
  /** May leave the scanner anywhere when it declines. */
  tokenizer: (
    scanner: RegexScanner,
    firstCharacter: string,
    state: ParserState,
  ) => TokenizerMatch | undefined;
  /** False skips the definition. */
  preflight?: (state: StateView) => boolean;
  /** Every form that the definition can produce. */
  syntax: readonly SyntaxTemplate[];
  /** Of the quantifier definition: the suffixes that it accepts. */
  quantifierModifiers?: readonly string[];
}

/** What stands between a form's delimiters. */
export interface DelimitedMatch<S extends SyntaxTemplate> {
  syntax: S;
  isComplete: boolean;
  value: string | undefined;
}

export declare function templateLiteral(
  value: string,
  options?: { consume?: boolean },
): LiteralElement;
export declare function templateSlot(
  name: string,
  options?: { source?: SlotSource; canBeEmpty?: boolean },
): SlotElement;
export declare function templateChoice(
  ...alternatives: readonly (readonly TemplateElement[])[]
): ChoiceElement;
export declare function templateRepeat(
  nodes: readonly TemplateElement[],
  options?: { min?: number; max?: number; separator?: string; terminator?: string },
): RepeatElement;
export declare function templateOptional(...nodes: readonly TemplateElement[]): RepeatElement;
export declare function templateCursor(): CursorElement;

export declare function outsideCharClass(state: StateView): boolean;
export declare function insideCharClass(state: StateView): boolean;
export declare function hasCaptureGroups(state: StateView): boolean;
export declare function namedGroupsAllowed(state: StateView): boolean;

export declare function getLiteralPrefix(syntax: SyntaxTemplate): string;
export declare function getClosingLiteral(syntax: SyntaxTemplate): LiteralElement;
export declare function startsTemplate(character: string, syntax: SyntaxTemplate): boolean;
export declare function firstCharacterSet(templates: readonly SyntaxTemplate[]): Set<string>;
export declare function findLongestTemplate<S extends SyntaxTemplate>(
  scanner: RegexScanner,
  templates: readonly S[],
): S | undefined;
export declare function matchLongestTemplate<S extends SyntaxTemplate>(
  scanner: RegexScanner,
  templates: readonly S[],
): S | undefined;
export declare function matchDelimitedTemplate<S extends SyntaxTemplate>(
  scanner: RegexScanner,
  templates: readonly S[],
  readValue: (scanner: RegexScanner, syntax: S) => string | undefined,
): DelimitedMatch<S> | undefined;
export declare function getSlotText(
  source: Pick<TokenContext | Token, "string" | "syntax" | "isComplete">,
): string | undefined;
