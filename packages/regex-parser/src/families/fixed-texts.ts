import {
  formFinder,
  noSlots,
  type SyntaxTemplate,
  type TokenFunction,
  type TokenizerDefinition,
  type TokenizerMatch,
} from "../frame/templates.ts";

/** A form whose own token is one fixed text, and what builds that token. */
export interface FixedForm {
  syntax: SyntaxTemplate;
  createToken: TokenFunction;
}

/** All matches have their fields in one order, which lets the engine read them faster. */
function toFixedMatch({
  syntax,
  createToken,
}: Pick<TokenizerMatch, "syntax" | "createToken">): TokenizerMatch {
  return { syntax, slots: noSlots, isComplete: true, createToken };
}

/** Reads the longest of the forms that fits. */
export function fixedFormsTokenizer(
  forms: readonly FixedForm[],
  preflight?: TokenizerDefinition["preflight"],
): TokenizerDefinition {
  const syntax = forms.map((form) => form.syntax);
  const matches = new Map(forms.map((form) => [form.syntax, toFixedMatch(form)]));
  const findForm = formFinder(syntax);
  return {
    syntax,
    preflight,
    tokenizer(scanner) {
      const form = findForm(scanner);
      return form && matches.get(form);
    },
  };
}

/** Reads the first that fits of some texts without a form of their own: closing texts and errors. */
export function fixedTextsTokenizer(
  texts: readonly string[],
  createToken: TokenFunction,
  preflight?: TokenizerDefinition["preflight"],
): TokenizerDefinition {
  const match = toFixedMatch({ syntax: undefined, createToken });
  return {
    syntax: [],
    firstCharacters: texts.map((text) => text.charAt(0)).join(""),
    preflight,
    tokenizer: (scanner) => (scanner.matchOneOf(texts) ? match : undefined),
  };
}
