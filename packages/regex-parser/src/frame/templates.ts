import type { CharacterTable } from "./character-tables.ts";
import type { RegexScanner } from "./scanner.ts";
import { type ParserState, type StateSnapshot, type StateView, snapshotState } from "./state.ts";
import type {
  KindOf,
  ReferenceDirection,
  Span,
  Token,
  TokenResult,
  TokenSlot,
  TokenType,
} from "./tokens.ts";

/** Whether a form counts where it stands: "skip" leaves the text to the next definition, "error" reports it. */
export type SyntaxResult = "accept" | "skip" | "error";

/** Where the values of a slot come from. */
export type SlotSource =
  | { type: "table"; values: CharacterTable }
  | { type: "reference"; kind: "all" | "named" | "numeric" }
  | { type: "reference"; kind: "relative"; direction: ReferenceDirection }
  | { type: "unicode-property"; short?: true; bodyNegation?: "^" };

/** Fixed text. With `consume` false it belongs to the form but is read by a later token. */
export interface LiteralElement {
  type: "literal";
  value: string;
  consume: boolean;
}

/** Moves the scanner over a slot's text; a text that does not fit is left alone. */
export type SlotReader = (scanner: RegexScanner, state: StateView) => unknown;

/** Variable text. */
export interface SlotElement {
  type: "slot";
  name: string;
  /** Absent where tokens of their own follow, as behind the "-" of a range. */
  read?: SlotReader;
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
  slots: readonly TokenSlot[];
  isComplete: boolean;
  syntaxResult: "accept" | "error";
}

/** The slots of a token that has none. */
export const noSlots: readonly TokenSlot[] = [];

/** The context of a token that no tokenizer has read, such as the first alternative of a group. */
export function createContext(state: ParserState, position: Span, string = ""): TokenContext {
  return {
    state,
    string,
    position,
    stateData: snapshotState(state),
    syntax: undefined,
    slots: noSlots,
    isComplete: true,
    syntaxResult: "accept",
  };
}

export type TokenFunction = (context: TokenContext) => TokenResult;

/** What a tokenizer returns when it recognises a form. */
export interface TokenizerMatch {
  syntax: SyntaxTemplate | undefined;
  /** None when absent. */
  slots?: readonly TokenSlot[];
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

/** A form as it stands in the text; it is complete when all its fixed texts are there. */
export interface FormMatch<S extends SyntaxTemplate = SyntaxTemplate> extends TokenizerMatch {
  syntax: S;
  slots: readonly TokenSlot[];
}

export function templateLiteral(
  value: string,
  { consume = true }: { consume?: boolean } = {},
): LiteralElement {
  return { type: "literal", value, consume };
}

export function templateSlot(
  name: string,
  read?: SlotReader,
  { source, canBeEmpty = false }: { source?: SlotSource; canBeEmpty?: boolean } = {},
): SlotElement {
  return { type: "slot", name, read, source, canBeEmpty };
}

/** Reads a group's name. */
export const identifier: SlotReader = (scanner) => scanner.eatIdentifierWord();

export const digits: SlotReader = (scanner) => scanner.eatNumbers();

/** Reads what stands before the closing brace, in the same line. */
export const textInBraces: SlotReader = (scanner) =>
  scanner.eatUntil("}", {
    escape: null,
    pred: (character) => character !== "\n",
    includeTerminator: false,
  });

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

/** The forms with the fixed texts that they begin with, the longest first; the earlier one wins a tie. */
function sortForms<S extends SyntaxTemplate>(forms: readonly S[]) {
  return forms
    .map((syntax) => ({ syntax, prefix: getLiteralPrefix(syntax) }))
    .sort((a, b) => b.prefix.length - a.prefix.length);
}

/** Makes a function that moves the scanner past the longest fixed text with which a form begins, and gives that form. */
export function formFinder<S extends SyntaxTemplate>(
  forms: readonly S[],
): (scanner: RegexScanner) => S | undefined {
  const sorted = sortForms(forms);
  return (scanner) => {
    for (const { syntax, prefix } of sorted) if (scanner.matchString(prefix)) return syntax;
    return undefined;
  };
}

/** Makes a function that reads the form that `formFinder` would find, up to where the text differs from it. */
export function formReader<S extends SyntaxTemplate>(
  forms: readonly S[],
  createToken: TokenFunction,
): (scanner: RegexScanner, state: StateView) => FormMatch<S> | undefined {
  const sorted = sortForms(forms).map(({ syntax, prefix }) => {
    const start = syntax.template.findIndex(({ type }) => type !== "literal");
    return { syntax, prefix, rest: start < 0 ? [] : syntax.template.slice(start) };
  });
  return (scanner, state) => {
    for (const { syntax, prefix, rest } of sorted) {
      if (!scanner.matchString(prefix)) continue;
      const slots: TokenSlot[] = [];
      const isComplete = readElements(scanner, state, rest, slots);
      return { syntax, slots, isComplete, createToken };
    }
    return undefined;
  };
}

/** Reads the elements up to a body, which has tokens of its own; false where a fixed text is missing. */
function readElements(
  scanner: RegexScanner,
  state: StateView,
  elements: readonly TemplateElement[],
  slots: TokenSlot[],
): boolean {
  for (const element of elements) {
    if (element.type === "slot") {
      const start = scanner.mark();
      element.read?.(scanner, state);
      slots.push({ name: element.name, start, end: scanner.mark() });
    } else if (element.type === "repeat") {
      const [mark] = element.nodes;
      const isThere = mark?.type === "literal" && scanner.matchString(mark.value, false);
      if (isThere && !readElements(scanner, state, element.nodes, slots)) return false;
    } else if (element.type !== "literal" || !element.consume) {
      return true;
    } else if (!scanner.matchString(element.value)) {
      return false;
    }
  }
  return true;
}

/** Whether a slot of the form holds nothing. */
export function hasEmptySlot({ slots }: Pick<FormMatch, "slots">): boolean {
  return slots.some(({ start, end }) => start === end);
}

/** What stands in the slots of a name, in source order. */
export function getSlots(
  { string, position, slots }: Pick<TokenContext | Token, "string" | "position" | "slots">,
  name: string,
): string[] {
  return slots
    .filter((slot) => slot.name === name)
    .map(({ start, end }) => string.slice(start - position.start, end - position.start));
}

/** What stands in a token's slot; nothing when it has no such slot. */
export function getSlot(
  token: Pick<TokenContext | Token, "string" | "position" | "slots">,
  name: string,
): string | undefined {
  return getSlots(token, name)[0];
}
