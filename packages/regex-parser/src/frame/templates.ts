import type { RegexScanner } from "./scanner.ts";
import { type ParserState, type StateSnapshot, type StateView, snapshotState } from "./state.ts";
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

/** The context of a token that no tokenizer has read, such as the first alternative of a group. */
export function createContext(state: ParserState, position: Span, string = ""): TokenContext {
  return {
    state,
    string,
    position,
    stateData: snapshotState(state),
    syntax: undefined,
    isComplete: true,
    syntaxResult: "accept",
  };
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
  tokenizer: (scanner: RegexScanner, state: ParserState) => TokenizerMatch | undefined;
  /** False skips the definition. */
  preflight?: (state: StateView) => boolean;
  /** Every form that the definition can produce. */
  syntax: readonly SyntaxTemplate[];
  /** With which characters a text can begin that no template describes; with any when absent. */
  firstCharacters?: string;
  /** Of the quantifier definition: the suffixes that it accepts. */
  quantifierModifiers?: readonly string[];
}

/** What stands between a form's delimiters. */
export interface DelimitedMatch<S extends SyntaxTemplate> {
  syntax: S;
  isComplete: boolean;
  value: string | undefined;
}

export function templateLiteral(
  value: string,
  { consume = true }: { consume?: boolean } = {},
): LiteralElement {
  return { type: "literal", value, consume };
}

export function templateSlot(
  name: string,
  { source, canBeEmpty = false }: { source?: SlotSource; canBeEmpty?: boolean } = {},
): SlotElement {
  return { type: "slot", name, source, canBeEmpty };
}

export function templateChoice(
  ...alternatives: readonly (readonly TemplateElement[])[]
): ChoiceElement {
  return { type: "choice", alternatives };
}

export function templateRepeat(
  nodes: readonly TemplateElement[],
  options: Partial<Omit<RepeatElement, "type" | "nodes">> = {},
): RepeatElement {
  return { type: "repeat", nodes, min: 0, ...options };
}

export function templateOptional(...nodes: readonly TemplateElement[]): RepeatElement {
  return templateRepeat(nodes, { min: 0, max: 1 });
}

export function templateCursor(): CursorElement {
  return { type: "cursor" };
}

export function outsideCharClass(state: StateView): boolean {
  return state.context.charClassDepth === 0;
}

export function insideCharClass(state: StateView): boolean {
  return state.context.charClassDepth > 0;
}

/** Whether at least one capture group has been counted. */
export function hasCaptureGroups(state: StateView): boolean {
  return state.status.captureGroupCount > 0;
}

export function namedGroupsAllowed(state: StateView): boolean {
  const { flavor, featureFlags } = state.env;
  return outsideCharClass(state) && (flavor !== "javascript" || featureFlags.namedGroups === true);
}

const literalPrefixes = new WeakMap<SyntaxTemplate, string>();

/** The text with which every occurrence of the form begins. */
export function getLiteralPrefix(syntax: SyntaxTemplate): string {
  let prefix = literalPrefixes.get(syntax);
  if (prefix === undefined) {
    prefix = "";
    for (const element of syntax.template) {
      if (element.type !== "literal") break;
      prefix += element.value;
    }
    literalPrefixes.set(syntax, prefix);
  }
  return prefix;
}

/** The literal that ends the form. */
export function getClosingLiteral(syntax: SyntaxTemplate): LiteralElement {
  const last = syntax.template.at(-1);
  if (last?.type !== "literal") throw new Error("Parser syntax must end with a literal");
  return last;
}

/** The first code units of the templates. */
export function firstCharacterSet(templates: readonly SyntaxTemplate[]): Set<string> {
  return new Set(templates.map((syntax) => getLiteralPrefix(syntax).charAt(0)));
}

/** The template with the longest literal prefix that stands at the position; the earlier one wins a tie. */
export function findLongestTemplate<S extends SyntaxTemplate>(
  scanner: RegexScanner,
  templates: readonly S[],
): S | undefined {
  const found = sortPrefixes(templates).find(({ prefix }) => scanner.matchString(prefix, false));
  return found && templates[found.index];
}

interface IndexedPrefix {
  prefix: string;
  index: number;
}

const sortedPrefixes = new WeakMap<readonly SyntaxTemplate[], readonly IndexedPrefix[]>();

/** The literal prefixes, longest first. Grammars never change their lists, so each is sorted once. */
function sortPrefixes(templates: readonly SyntaxTemplate[]): readonly IndexedPrefix[] {
  let sorted = sortedPrefixes.get(templates);
  if (!sorted) {
    sorted = templates
      .map((syntax, index) => ({ prefix: getLiteralPrefix(syntax), index }))
      .sort((a, b) => b.prefix.length - a.prefix.length);
    sortedPrefixes.set(templates, sorted);
  }
  return sorted;
}

/** Finds the longest template and moves the scanner past its literal prefix. */
export function matchLongestTemplate<S extends SyntaxTemplate>(
  scanner: RegexScanner,
  templates: readonly S[],
): S | undefined {
  const syntax = findLongestTemplate(scanner, templates);
  if (syntax) scanner.matchString(getLiteralPrefix(syntax));
  return syntax;
}

/** Reads a form of the shape opening literal, slot, closing literal; it is complete when the closing literal is there. */
export function matchDelimitedTemplate<S extends SyntaxTemplate>(
  scanner: RegexScanner,
  templates: readonly S[],
  readValue: (scanner: RegexScanner, syntax: S) => string | undefined,
): DelimitedMatch<S> | undefined {
  const syntax = matchLongestTemplate(scanner, templates);
  if (!syntax) return undefined;
  const closing = syntax.template[2];
  const value = readValue(scanner, syntax);
  const isComplete = closing?.type === "literal" && scanner.matchString(closing.value);
  return { syntax, isComplete, value };
}

/** The variable text of a token: what stands between its literal prefix and its closing literal. */
export function getSlotText({
  string,
  syntax,
  isComplete,
}: Pick<TokenContext | Token, "string" | "syntax" | "isComplete">): string | undefined {
  if (!syntax) return undefined;
  const { template } = syntax;
  const prefix = getLiteralPrefix(syntax);
  const slotIndex = template.findIndex((element) => element.type !== "literal");
  if (slotIndex < 0 || !string.startsWith(prefix)) return undefined;
  const closing = template
    .slice(slotIndex + 1)
    .findLast((element) => element.type === "literal" && element.consume);
  const closingLength = isComplete && closing?.type === "literal" ? closing.value.length : 0;
  return string.slice(prefix.length, string.length - closingLength);
}
