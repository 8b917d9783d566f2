import {
  matchLongestTemplate,
  outsideCharClass,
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
    isBackreferenceCandidate?: BackreferenceTest;
    supportsFutureReferences?: boolean;
    allowInCharClass?: boolean;
    tokenFn?: TokenFunction;
  } = {},
): TokenizerDefinition {
  const {
    maxLength = 3,
    isBackreferenceCandidate = isDefaultBackreferenceCandidate,
    supportsFutureReferences = false,
    tokenFn: createToken = createNumericBackreferenceToken,
  } = options;
  const syntax: SyntaxTemplate<"backreference"> = {
    type: "backreference",
    kind: "numeric",
    template: [
      templateLiteral("\\"),
      templateSlot("reference", { source: { type: "reference", kind: "numeric" } }),
    ],
  };
  return {
    syntax: [syntax],
    ...(!options.allowInCharClass && { preflight: outsideCharClass }),
    tokenizer: (scanner, { status }) => {
      if (!scanner.eatChar("\\")) return undefined;
      const digits = scanner.eatNumbers(1, maxLength);
      if (digits === undefined || digits.startsWith("0")) return undefined;
      const isCandidate = isBackreferenceCandidate(digits, Number(digits), {
        captureGroupCount: status.captureGroupCount,
        supportsFutureReferences,
      });
      return isCandidate ? { syntax, isComplete: true, createToken } : undefined;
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
  const forms = options.syntax.map(({ open, close }) => {
    const syntax: SyntaxTemplate<"backreference"> = {
      type: "backreference",
      kind: type,
      template: [
        templateLiteral("\\k"),
        templateLiteral(open),
        templateSlot("reference", { source: { type: "reference", kind: type } }),
        templateLiteral(close),
      ],
    };
    return { open, close, syntax };
  });
  return {
    syntax: forms.map(({ syntax }) => syntax),
    preflight: outsideCharClass,
    tokenizer: (scanner) => {
      if (!scanner.matchString("\\k")) return undefined;
      const form = forms.find(({ open }) => scanner.matchString(open));
      if (!form) return { syntax: undefined, isComplete: false, createToken };
      const reference = type === "named" ? scanner.eatIdentifierWord() : scanner.eatNumbers();
      if (reference === undefined && backtrackOnFail) return undefined;
      const isComplete = scanner.matchString(form.close);
      return { syntax: form.syntax, isComplete, createToken };
    },
  };
}

/** Reads Python's form of a reference by name, `(?P=name)`. */
export function pythonStyleBackreferenceTokenizer({
  tokenFn = createNamedBackreferenceToken,
}: {
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  const opening = "(?P=";
  const syntax: SyntaxTemplate<"backreference"> = {
    type: "backreference",
    kind: "named",
    template: [
      templateLiteral(opening),
      templateSlot("reference", { source: { type: "reference", kind: "named" } }),
      templateLiteral(")"),
    ],
  };
  return {
    syntax: [syntax],
    preflight: outsideCharClass,
    tokenizer(scanner) {
      if (!scanner.matchString(opening)) return undefined;
      const isComplete =
        scanner.eatIdentifierWord() !== undefined && scanner.eatChar(")") !== undefined;
      return { syntax, isComplete, createToken: tokenFn };
    },
  };
}

/** Reads the .NET forms `\<name>` and `\'name'`. */
export function dotnetNamedBackreferenceTokenizer(): TokenizerDefinition {
  const form = (open: string, close: string): SyntaxTemplate<"backreference"> => ({
    type: "backreference",
    kind: "named",
    template: [
      templateLiteral(open),
      templateSlot("reference", { source: { type: "reference", kind: "named" } }),
      templateLiteral(close),
    ],
  });
  const angled = form("\\<", ">");
  const quoted = form("\\'", "'");
  const syntax = [angled, quoted];
  return {
    syntax,
    preflight: outsideCharClass,
    tokenizer: (scanner) => {
      const match = matchLongestTemplate(scanner, syntax);
      if (!match) return undefined;
      const name = scanner.eatIdentifierWord();
      const isComplete = scanner.eatChar(match === angled ? ">" : "'") !== undefined;
      // Anything else is an escaped "<" or quote, as in `\<b\>`.
      if (name === undefined || !isComplete) return undefined;
      return { syntax: match, isComplete, createToken: createNamedBackreferenceToken };
    },
  };
}
