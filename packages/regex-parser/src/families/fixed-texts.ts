import {
  matchLongestTemplate,
  type SyntaxTemplate,
  type TokenFunction,
  type TokenizerDefinition,
} from "../frame/templates.ts";

/** A form whose own token is one fixed text, and what builds that token. */
export interface FixedForm {
  syntax: SyntaxTemplate;
  createToken: TokenFunction;
}

/** Reads the longest of the forms that fits. */
export function fixedFormsTokenizer(
  forms: readonly FixedForm[],
  preflight?: TokenizerDefinition["preflight"],
): TokenizerDefinition {
  const syntax = forms.map((form) => form.syntax);
  const matches = new Map(forms.map((form) => [form.syntax, { ...form, isComplete: true }]));
  return {
    syntax,
    preflight,
    tokenizer(scanner) {
      const form = matchLongestTemplate(scanner, syntax);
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
  const match = { syntax: undefined, isComplete: true, createToken };
  return {
    syntax: [],
    firstCharacters: texts.map((text) => text.charAt(0)).join(""),
    preflight,
    tokenizer: (scanner) => (scanner.matchOneOf(texts) ? match : undefined),
  };
}
