import {
  createNamedBackreferenceToken,
  createNumericBackreferenceToken,
} from "../families/backreferences/index.ts";
import type { DelimiterPair } from "../families/groups/index.ts";
import { isAsciiDigit, startsWithDigit } from "../frame/scanner.ts";
import {
  getClosingLiteral,
  matchDelimitedTemplate,
  type SyntaxTemplate,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../frame/templates.ts";

const unbounded = Number.POSITIVE_INFINITY;

/** The form of a reference to a group with fixed text before it and, if it is closed, behind it. */
export function referenceSyntax(
  kind: "numeric" | "named",
  open: string,
  close?: string,
): SyntaxTemplate<"backreference"> {
  return {
    type: "backreference",
    kind,
    template: [
      templateLiteral(open),
      templateSlot("reference", { source: { type: "reference", kind } }),
      ...(close === undefined ? [] : [templateLiteral(close)]),
    ],
  };
}

/** How a prefix tells a group's number from other digits. */
type PrefixedReferenceForm =
  | { prefix: "$"; supportsZeroPadding?: boolean }
  /** "pcre" leaves a number of several digits without its group to the octal escapes, "python" one of more than two. */
  | { prefix: "\\"; behavior: "pcre" | "python" };

/** Reads a prefix and a group's number; zero is left to other entries. */
export function prefixedNumericReferenceTokenizer({
  syntax: forms,
  maxLength = unbounded,
}: {
  syntax: readonly PrefixedReferenceForm[];
  /** The most digits; "state-defined" allows as many as the pattern's group count has. */
  maxLength?: number | "state-defined";
}): TokenizerDefinition {
  const entries = forms.map((form) => ({ form, syntax: referenceSyntax("numeric", form.prefix) }));
  return {
    syntax: entries.map(({ syntax }) => syntax),
    tokenizer(scanner, { status: { captureGroupCount } }) {
      const entry = entries.find(({ form }) => scanner.matchString(form.prefix));
      if (!entry) return undefined;
      const { form, syntax } = entry;
      if (form.prefix === "$" && form.supportsZeroPadding) scanner.eatZeros();
      const limit = maxLength === "state-defined" ? String(captureGroupCount).length : maxLength;
      const digits = scanner.eatNumbers(1, limit);
      if (digits === undefined || digits.startsWith("0")) return undefined;
      if (form.prefix === "\\" && !isBackslashReference(digits, form.behavior, captureGroupCount)) {
        return undefined;
      }
      return { syntax, isComplete: true, createToken: createNumericBackreferenceToken };
    },
  };
}

function isBackslashReference(
  digits: string,
  behavior: "pcre" | "python",
  captureGroupCount: number,
): boolean {
  if (behavior === "python") return digits.length <= 2;
  return digits.length === 1 || /^[89]/.test(digits) || Number(digits) <= captureGroupCount;
}

/** Reads a group's number between two texts, such as "${" and "}". */
export function delimitedNumericReferenceTokenizer({
  syntax: pairs,
}: {
  syntax: readonly DelimiterPair[];
}): TokenizerDefinition {
  const syntax = pairs.map(({ open, close }) => referenceSyntax("numeric", open, close));
  return {
    syntax,
    tokenizer(scanner) {
      const match = matchDelimitedTemplate(scanner, syntax, () => scanner.eatNumbers(1));
      if (match?.value === undefined) return undefined;
      const { isComplete } = match;
      const end = scanner.mark();
      // "${12a}" is a name.
      if (!isComplete && scanner.eatIdentifierWord() !== undefined) return undefined;
      scanner.reset(end);
      return { syntax: match.syntax, isComplete, createToken: createNumericBackreferenceToken };
    },
  };
}

/** Reads "$" and a group's name. */
export function dollarNamedReferenceTokenizer({
  allowLeadingDigitPrefix = false,
}: {
  /** "$1a" is a name, "$12" still a number. */
  allowLeadingDigitPrefix?: boolean;
} = {}): TokenizerDefinition {
  const syntax = referenceSyntax("named", "$");
  return {
    syntax: [syntax],
    tokenizer(scanner) {
      const name = scanner.eatChar("$") && scanner.eatIdentifierWord();
      if (name === undefined) return undefined;
      const isNumber = allowLeadingDigitPrefix
        ? Array.from(name).every(isAsciiDigit)
        : startsWithDigit(name);
      if (isNumber) return undefined;
      return { syntax, isComplete: true, createToken: createNamedBackreferenceToken };
    },
  };
}

/** Reads a group's name between two texts; once the first stands there, what is missing is an error. */
export function delimitedNamedReferenceTokenizer({
  syntax: pairs,
  nameScanBehavior,
}: {
  syntax: readonly DelimiterPair[];
  /** Whether a name may hold anything but its closing text; it is an identifier when absent. */
  nameScanBehavior?: "until-closing-delimiter";
}): TokenizerDefinition {
  const syntax = pairs.map(({ open, close }) => referenceSyntax("named", open, close));
  return {
    syntax,
    tokenizer(scanner) {
      const match = matchDelimitedTemplate(scanner, syntax, (_scanner, form) =>
        nameScanBehavior === "until-closing-delimiter"
          ? scanner.eatUntil(getClosingLiteral(form).value, {
              escape: null,
              includeTerminator: false,
            })
          : scanner.eatIdentifierWord(),
      );
      if (!match) return undefined;
      const { isComplete } = match;
      return { syntax: match.syntax, isComplete, createToken: createNamedBackreferenceToken };
    },
  };
}
