import {
  createDotnetNumericBackreferenceToken,
  createNamedBackreferenceToken,
  createNumericBackreferenceToken,
  referenceSyntax,
} from "../families/backreferences/index.ts";
import { MAX_DOTNET_GROUP_NUMBER } from "../families/conditionals/index.ts";
import { createEscapedLiteralToken } from "../families/escapes/index.ts";
import { type FixedForm, fixedFormsTokenizer } from "../families/fixed-texts.ts";
import type { ParserState } from "../frame/state.ts";
import {
  type FormMatch,
  formReader,
  hasEmptySlot,
  type SlotReader,
  type SyntaxTemplate,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
} from "../frame/templates.ts";
import { isValidGroupNumber } from "../frame/tokens.ts";
import { createFullMatchToken, insertionForm, insertionSyntax } from "./insertions.ts";

/** The replacement is the text of a string literal, which drops a backslash before a dollar sign. */
const dollars = ["$", "\\$"];

/** Reads "$n" and "${n}", the whole match for zero; what refers to no group is left to later entries. */
function dollarNumberTokenizer(
  prefixes: readonly string[],
  createToken: TokenFunction,
  isReference: (form: FormMatch, number: number, state: ParserState) => boolean,
): TokenizerDefinition {
  const groups = prefixes.flatMap((prefix) => [
    referenceSyntax("numeric", prefix),
    referenceSyntax("numeric", `${prefix}{`, "}"),
  ]);
  const wholeMatch = prefixes.flatMap((prefix) => [
    insertionSyntax("full-match", `${prefix}0`),
    insertionSyntax("full-match", `${prefix}{0}`),
  ]);
  const readForm = formReader(groups, createToken);
  return {
    syntax: [...wholeMatch, ...groups],
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form || hasEmptySlot(form)) return undefined;
      const number = Number(scanner.textOf(form.slots)[0]);
      if (form.isComplete && number === 0) {
        const syntax = wholeMatch[groups.indexOf(form.syntax)];
        return { syntax, isComplete: true, createToken: createFullMatchToken };
      }
      return isReference(form, number, state) ? form : undefined;
    },
  };
}

/** Reads "$n" and "${n}" in POSIX replacement strings. */
export function dollarNumericReferenceTokenizer(): TokenizerDefinition {
  return dollarNumberTokenizer(
    ["$"],
    createNumericBackreferenceToken,
    ({ isComplete }) => isComplete,
  );
}

/** Reads "$n" and "${n}" in .NET's replacement strings; without such a group they are plain text. */
export function dotnetNumericSubstitutionTokenizer(): TokenizerDefinition {
  return dollarNumberTokenizer(
    dollars,
    createDotnetNumericBackreferenceToken,
    ({ isComplete }, number, state) =>
      number > MAX_DOTNET_GROUP_NUMBER || (isComplete && isValidGroupNumber(state, number)),
  );
}

/** Reads "${name}" in .NET's replacement strings; without such a group it is plain text. */
export function dotnetNamedSubstitutionTokenizer(): TokenizerDefinition {
  const syntax = dollars.map((dollar) => referenceSyntax("named", `${dollar}{`, "}"));
  const readForm = formReader(syntax, createNamedBackreferenceToken);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form?.isComplete) return undefined;
      const [name = ""] = scanner.textOf(form.slots);
      const isReference = state.tables.subpatternNames.includes(name);
      return isReference ? form : undefined;
    },
  };
}

/** Reads two digits, or one where only that is a group's number. */
const eatShortNumber: SlotReader = (scanner, { status: { captureGroupCount } }) => {
  const number = scanner.eatNumbers(1, 2);
  const first = Number(number?.charAt(0));
  const isShort = first >= 1 && first <= captureGroupCount && Number(number) > captureGroupCount;
  if (number?.length === 2 && isShort) scanner.backUp(1);
};

/** Reads "$n" in JavaScript's replacement strings, also behind a backslash, which the string drops. */
export function javascriptNumericSubstitutionTokenizer(): TokenizerDefinition {
  const syntax = dollars.map((prefix) =>
    referenceSyntax("numeric", prefix, undefined, eatShortNumber),
  );
  const readForm = formReader(syntax, createNumericBackreferenceToken);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      const isReference = form && Number(scanner.textOf(form.slots)[0]) > 0;
      return isReference ? form : undefined;
    },
  };
}

/** Reads `$<name>` in JavaScript's replacement strings. */
export function javascriptNamedSubstitutionTokenizer(): TokenizerDefinition {
  const syntax = dollars.map((dollar) => referenceSyntax("named", `${dollar}<`, ">"));
  return {
    syntax,
    preflight: ({ env }) => env.flavor !== "javascript" || env.featureFlags.namedGroups === true,
    tokenizer: formReader(syntax, createNamedBackreferenceToken),
  };
}

/** Reads "$$", "$&" and their like behind a backslash, which the string literal drops. */
export function escapedInsertionTokenizer(
  flavorForms: readonly FixedForm[] = [],
): TokenizerDefinition {
  const dollar: SyntaxTemplate = {
    type: "text",
    kind: "escaped-literal",
    template: [templateLiteral("\\$$")],
  };
  return fixedFormsTokenizer([
    { syntax: dollar, createToken: createEscapedLiteralToken },
    insertionForm("\\$&", "full-match"),
    insertionForm("\\$`", "precedes-match"),
    insertionForm("\\$'", "follows-match"),
    ...flavorForms,
  ]);
}
