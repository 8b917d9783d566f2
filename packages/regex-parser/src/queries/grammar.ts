import { type AnchorInfo, getAnchorInfo, getShorthandClassInfo } from "../families/meta-tokens.ts";
import { allowsQuantifiedLookaround, type RegexFlavor } from "../frame/flavors.ts";
import type { ParserMode, StateView } from "../frame/state.ts";
import type { SyntaxTemplate, TokenizerDefinition } from "../frame/templates.ts";
import {
  isLookaround,
  isQuantifiableType,
  type MetaToken,
  type Token,
  type TokenType,
} from "../frame/tokens.ts";
import { getRegexGrammar, getSubstitutionGrammar } from "../grammars/index.ts";

/** An entry of a grammar without the code that reads it. */
export type GrammarDefinition = Omit<TokenizerDefinition, "tokenizer">;

/** A syntax template or a token: anything that says what it is. */
export interface SyntaxEntry {
  type: TokenType;
  kind?: Token["kind"];
}

/** What a syntax entry means for the text written for it. */
export type SyntaxDescription = SyntaxEntry &
  Partial<AnchorInfo & Pick<MetaToken, "matches" | "negated" | "shorthandClass">>;

const boundarySides: Record<string, MetaToken["matches"]> = { "\\<": "start", "\\>": "end" };

/** The flavour's forms for a mode, in the order in which the parser tries them. */
export function listGrammarDefinitions(mode: ParserMode, flavor: RegexFlavor): GrammarDefinition[] {
  const grammar = mode === "regex" ? getRegexGrammar(flavor) : getSubstitutionGrammar(flavor);
  return grammar.tokenizers.map(({ tokenizer: _, ...definition }) => definition);
}

/** Whether a form is valid in a state. */
export function passesPreflights(
  definition: Pick<GrammarDefinition, "preflight">,
  syntax: SyntaxTemplate,
  state: StateView,
): boolean {
  if (definition.preflight?.(state) === false) return false;
  return (syntax.preflight?.(state) ?? "accept") === "accept";
}

/** Whether a quantifier may follow an entry; unknown where it depends on the text. */
export function getQuantifiability(entry: SyntaxEntry, state: StateView): boolean | undefined {
  const { type, kind } = entry;
  if (type === "verb" || kind === "quoted-literals") return undefined;
  if (isLookaround(entry)) {
    return allowsQuantifiedLookaround(state.env.flavor);
  }
  return isQuantifiableType(type, kind);
}

/** An entry with the facts of the text written for it. */
export function describeSyntaxEntry(
  entry: SyntaxEntry,
  text: string,
  state: StateView,
): SyntaxDescription {
  const { type, kind } = entry;
  if (type === "char-class" && (kind === "empty" || kind === "left-bracket")) {
    return { type, kind, negated: text.startsWith("[^") };
  }
  if (type !== "meta") return entry;
  switch (kind) {
    case "anchor":
      return { type, kind, ...getAnchorInfo(text, state) };
    case "short-hand": {
      const { shorthandClass, negated } = getShorthandClassInfo(text, state);
      return { type, kind, shorthandClass, negated };
    }
    case "word-boundary":
      return { type, kind, matches: boundarySides[text] ?? "both", negated: text === "\\B" };
    default:
      return entry;
  }
}
