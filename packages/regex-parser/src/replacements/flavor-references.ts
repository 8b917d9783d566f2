import {
  createDotnetNumericBackreferenceToken,
  createNamedBackreferenceToken,
  createNumericBackreferenceToken,
} from "../families/backreferences/index.ts";
import { MAX_DOTNET_GROUP_NUMBER } from "../families/conditionals/index.ts";
import { createEscapedLiteralToken } from "../families/escapes/index.ts";
import { fixedFormsTokenizer } from "../families/fixed-texts.ts";
import {
  matchDelimitedTemplate,
  matchLongestTemplate,
  type SyntaxTemplate,
  type TokenizerDefinition,
  templateLiteral,
} from "../frame/templates.ts";
import { isValidGroupNumber } from "../frame/tokens.ts";
import { createFullMatchToken, insertionForm, insertionSyntax } from "./insertions.ts";
import { referenceSyntax } from "./references.ts";

/** The forms of a number between two texts, which is zero for the whole match. */
function numberForms(open: string, close = "") {
  return {
    match: insertionSyntax("full-match", `${open}0${close}`),
    group: referenceSyntax("numeric", open, close || undefined),
  };
}

/** Reads "$n" and "${n}" in POSIX replacement strings. */
export function dollarNumericReferenceTokenizer(): TokenizerDefinition {
  const bare = numberForms("$");
  const braced = numberForms("${", "}");
  return {
    syntax: [bare.match, braced.match, bare.group, braced.group],
    tokenizer(scanner) {
      const isBraced = scanner.matchString("${");
      if (!isBraced && !scanner.eatChar("$")) return undefined;
      const digits = scanner.eatNumbers();
      if (digits === undefined || (isBraced && !scanner.eatChar("}"))) return undefined;
      const form = isBraced ? braced : bare;
      return Number(digits) === 0
        ? { syntax: form.match, isComplete: true, createToken: createFullMatchToken }
        : { syntax: form.group, isComplete: true, createToken: createNumericBackreferenceToken };
    },
  };
}

/** Reads "$n" and "${n}" in .NET's replacement strings; without such a group they are plain text. */
export function dotnetNumericSubstitutionTokenizer(): TokenizerDefinition {
  const bare = numberForms("$");
  const braced = numberForms("${", "}");
  return {
    syntax: [bare.match, braced.match, bare.group, braced.group],
    tokenizer(scanner, state) {
      const isBraced = scanner.matchString("${");
      if (!isBraced && !scanner.eatChar("$")) return undefined;
      const digits = scanner.eatNumbers();
      if (digits === undefined) return undefined;
      const number = Number(digits);
      const isComplete = !isBraced || scanner.eatChar("}") !== undefined;
      const form = isBraced ? braced : bare;
      if (isComplete && number === 0) {
        return { syntax: form.match, isComplete, createToken: createFullMatchToken };
      }
      const isReference =
        number > MAX_DOTNET_GROUP_NUMBER || (isComplete && isValidGroupNumber(state, number));
      if (!isReference) return undefined;
      return { syntax: form.group, isComplete, createToken: createDotnetNumericBackreferenceToken };
    },
  };
}

/** Reads "${name}" in .NET's replacement strings; without such a group it is plain text. */
export function dotnetNamedSubstitutionTokenizer(): TokenizerDefinition {
  const syntax = [referenceSyntax("named", "${", "}")];
  return {
    syntax,
    tokenizer(scanner, { tables }) {
      const match = matchDelimitedTemplate(scanner, syntax, () => scanner.eatIdentifierWord());
      if (!match?.isComplete || !match.value) return undefined;
      if (!tables.subpatternNames.includes(match.value)) return undefined;
      return { syntax: match.syntax, isComplete: true, createToken: createNamedBackreferenceToken };
    },
  };
}

/** Reads "$n" in JavaScript's replacement strings, also behind a backslash, which the string drops. */
export function javascriptNumericSubstitutionTokenizer(): TokenizerDefinition {
  const syntax = ["$", "\\$"].map((prefix) => referenceSyntax("numeric", prefix));
  return {
    syntax,
    tokenizer(scanner, { status: { captureGroupCount } }) {
      const match = matchLongestTemplate(scanner, syntax);
      const digits = match && scanner.eatNumbers(1, 2);
      if (digits === undefined || Number(digits) === 0) return undefined;
      const first = Number(digits.charAt(0));
      const isShortReference =
        digits.length === 2 &&
        Number(digits) > captureGroupCount &&
        first >= 1 &&
        first <= captureGroupCount;
      if (isShortReference) scanner.backUp(1);
      return { syntax: match, isComplete: true, createToken: createNumericBackreferenceToken };
    },
  };
}

/** Reads `$<name>` in JavaScript's replacement strings. */
export function javascriptNamedSubstitutionTokenizer(): TokenizerDefinition {
  const syntax = ["$<", "\\$<"].map((open) => referenceSyntax("named", open, ">"));
  return {
    syntax,
    preflight: ({ env }) => env.flavor !== "javascript" || env.featureFlags.namedGroups === true,
    tokenizer(scanner) {
      const match = matchDelimitedTemplate(scanner, syntax, () => scanner.eatIdentifierWord());
      if (!match) return undefined;
      const { isComplete } = match;
      return { syntax: match.syntax, isComplete, createToken: createNamedBackreferenceToken };
    },
  };
}

/** Reads JavaScript's "$$", "$&" and their like behind a backslash, which the string drops. */
export function javascriptEscapedInsertionTokenizer(): TokenizerDefinition {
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
  ]);
}
