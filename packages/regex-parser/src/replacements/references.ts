import {
  createNamedBackreferenceToken,
  createNumericBackreferenceToken,
  referenceSyntax,
} from "../families/backreferences/index.ts";
import type { DelimiterPair } from "../families/groups/index.ts";
import { isAsciiDigit, startsWithDigit } from "../frame/scanner.ts";
import { formReader, hasEmptySlot, type TokenizerDefinition } from "../frame/templates.ts";

const unbounded = Number.POSITIVE_INFINITY;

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
  const syntax = forms.map((form) =>
    referenceSyntax("numeric", form.prefix, undefined, (scanner, { status }) => {
      if (form.prefix === "$" && form.supportsZeroPadding) scanner.eatZeros();
      const count = String(status.captureGroupCount).length;
      scanner.eatNumbers(1, maxLength === "state-defined" ? count : maxLength);
    }),
  );
  const readForm = formReader(syntax, createNumericBackreferenceToken);
  return {
    syntax,
    tokenizer(scanner, state) {
      const match = readForm(scanner, state);
      const form = match && forms[syntax.indexOf(match.syntax)];
      if (!form) return undefined;
      const [written = ""] = scanner.textOf(match.slots);
      const isPadded = form.prefix === "$" && form.supportsZeroPadding;
      const number = isPadded ? written.replace(/^0+/, "") : written;
      if (number === "" || number.startsWith("0")) return undefined;
      const { captureGroupCount } = state.status;
      if (form.prefix === "\\" && !isBackslashReference(number, form.behavior, captureGroupCount)) {
        return undefined;
      }
      return match;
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
  const readForm = formReader(syntax, createNumericBackreferenceToken);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form || hasEmptySlot(form)) return undefined;
      const end = scanner.mark();
      // "${12a}" is a name.
      if (!form.isComplete && scanner.eatIdentifierWord() !== undefined) return undefined;
      scanner.reset(end);
      return form;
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
  const syntax = [referenceSyntax("named", "$")];
  const readForm = formReader(syntax, createNamedBackreferenceToken);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form || hasEmptySlot(form)) return undefined;
      const [name = ""] = scanner.textOf(form.slots);
      const isNumber = allowLeadingDigitPrefix
        ? Array.from(name).every(isAsciiDigit)
        : startsWithDigit(name);
      return isNumber ? undefined : form;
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
  const syntax = pairs.map(({ open, close }) =>
    referenceSyntax("named", open, close, (scanner) =>
      nameScanBehavior === "until-closing-delimiter"
        ? scanner.eatUntil(close, { escape: null, includeTerminator: false })
        : scanner.eatIdentifierWord(),
    ),
  );
  return {
    syntax,
    tokenizer: formReader(syntax, createNamedBackreferenceToken),
  };
}
