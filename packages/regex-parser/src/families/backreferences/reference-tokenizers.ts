import {
  digits,
  formReader,
  hasEmptySlot,
  identifier,
  outsideCharClass,
  type SlotReader,
  type SyntaxTemplate,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { DelimiterPair } from "../groups/index.ts";
import {
  createNamedBackreferenceToken,
  createNumericBackreferenceToken,
} from "./reference-tokens.ts";

/** The form of a reference between two texts, such as "\k<" and ">", or behind one. */
export function referenceSyntax(
  kind: "numeric" | "named",
  open: string,
  close?: string,
  read: SlotReader = kind === "numeric" ? digits : identifier,
): SyntaxTemplate<"backreference"> {
  return {
    type: "backreference",
    kind,
    template: [
      templateLiteral(open),
      templateSlot("reference", read, { source: { type: "reference", kind } }),
      ...(close === undefined ? [] : [templateLiteral(close)]),
    ],
  };
}

/** Decides whether digits after a backslash are a reference, and not an octal escape. */
type BackreferenceTest = (
  digits: string,
  number: number,
  /** The groups opened so far, and whether later ones count too. */
  info: { captureGroupCount: number; supportsFutureReferences: boolean },
) => boolean;

const isDefaultBackreferenceCandidate: BackreferenceTest = (digits, number, info) =>
  digits.length === 1 ||
  digits.startsWith("8") ||
  digits.startsWith("9") ||
  info.supportsFutureReferences ||
  number <= info.captureGroupCount;

/** Reads a backslash and a group's number. */
export function numericBackreferenceTokenizer(
  options: {
    maxLength?: number;
    readNumber?: SlotReader;
    isBackreferenceCandidate?: BackreferenceTest;
    supportsFutureReferences?: boolean;
    allowInCharClass?: boolean;
    tokenFn?: TokenFunction;
  } = {},
): TokenizerDefinition {
  const {
    maxLength = 3,
    readNumber = (scanner) => scanner.eatNumbers(1, maxLength),
    isBackreferenceCandidate = isDefaultBackreferenceCandidate,
    supportsFutureReferences = false,
    tokenFn: createToken = createNumericBackreferenceToken,
  } = options;
  const syntax = [referenceSyntax("numeric", "\\", undefined, readNumber)];
  const readForm = formReader(syntax, createToken);
  return {
    syntax,
    ...(!options.allowInCharClass && { preflight: outsideCharClass }),
    tokenizer: (scanner, state) => {
      const form = readForm(scanner, state);
      if (!form || hasEmptySlot(form)) return undefined;
      const [number = ""] = scanner.textOf(form.slots);
      if (number.startsWith("0")) return undefined;
      const isCandidate = isBackreferenceCandidate(number, Number(number), {
        captureGroupCount: state.status.captureGroupCount,
        supportsFutureReferences,
      });
      return isCandidate ? form : undefined;
    },
  };
}

/** Reads "\k" with a name or a number between delimiters. */
export function kBackreferenceTokenizer(options: {
  type: "named" | "numeric";
  syntax: readonly DelimiterPair[];
  /** Leaves the text to a later definition when nothing can be read behind the opening delimiter. */
  backtrackOnFail?: boolean;
  tokenFn?: TokenFunction;
}): TokenizerDefinition {
  const { type, backtrackOnFail = false } = options;
  const createToken =
    options.tokenFn ??
    (type === "named" ? createNamedBackreferenceToken : createNumericBackreferenceToken);
  const syntax = options.syntax.map(({ open, close }) =>
    referenceSyntax(type, `\\k${open}`, close),
  );
  const readForm = formReader(syntax, createToken);
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer: (scanner, state) => {
      const form = readForm(scanner, state);
      if (form) return backtrackOnFail && hasEmptySlot(form) ? undefined : form;
      if (!scanner.matchString("\\k")) return undefined;
      return { syntax: undefined, isComplete: false, createToken };
    },
  };
}

/** Reads Python's form of a reference by name, `(?P=name)`. */
export function pythonStyleBackreferenceTokenizer({
  tokenFn: createToken = createNamedBackreferenceToken,
}: {
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  const syntax = [referenceSyntax("named", "(?P=", ")")];
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer: formReader(syntax, createToken),
  };
}

/** Reads the .NET forms `\<name>` and `\'name'`. */
export function dotnetNamedBackreferenceTokenizer(): TokenizerDefinition {
  const syntax = [referenceSyntax("named", "\\<", ">"), referenceSyntax("named", "\\'", "'")];
  const readForm = formReader(syntax, createNamedBackreferenceToken);
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer: (scanner, state) => {
      const form = readForm(scanner, state);
      // Anything else is an escaped "<" or quote, as in `\<b\>`.
      if (!form?.isComplete || hasEmptySlot(form)) return undefined;
      return form;
    },
  };
}
