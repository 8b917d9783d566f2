import { Compartment, type Extension, Facet } from "@codemirror/state";
import { type ParseResult, type ParserOptions, parseRegex } from "@sievelab/regex-parser";

/** How an editor reads its text. A new record with other members makes it read the text anew. */
export interface RegexParserBinding {
  parser: (text: string, options: ParserOptions) => ParseResult;
  options: ParserOptions;
  colorizeSyntax: boolean;
}

const unbound: RegexParserBinding = {
  parser: (source, options) => ({ ...parseRegex("", options), source, tokens: [] }),
  options: {
    flavor: "pcre2",
    flags: "",
    delimiter: "/",
    invalidFlagsBehavior: "sanitize",
  },
  colorizeSyntax: true,
};

/** The binding of an editor; without one no text has tokens. */
export const regexParserFacet = Facet.define<RegexParserBinding, RegexParserBinding>({
  combine: ([binding = unbound]) => binding,
});

/** Holds the binding, so that it can change while the editor lives. */
export const regexParserCompartment = new Compartment();

export function regexParserConfig(binding: RegexParserBinding): Extension {
  return regexParserCompartment.of(regexParserFacet.of(binding));
}
