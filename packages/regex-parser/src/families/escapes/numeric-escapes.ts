/*
 * Reads and checks escapes that give a character by number: hexadecimal, octal and Unicode ones.
 * Each tokenizer factory builds syntax templates from its options, lets a form reader match them,
 * and then decides whether a form without digits is dropped or kept. A kept form goes to a token
 * function, which parses the digits and picks at most one error. Errors travel as a field of the
 * token, and one passed in by a caller takes precedence over the computed one.
 */
import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { RegexFlavor } from "../../frame/flavors.ts";
import { isOctalDigit, isSurrogate } from "../../frame/scanner.ts";
import {
  formReader,
  getSlot,
  hasEmptySlot,
  type SlotReader,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { ExtraFields, TextEscapeToken, TokenResult } from "../../frame/tokens.ts";
import { createUnsupportedSyntaxToken } from "./error-tokens.ts";
import { createTextEscapeToken } from "./text-escapes.ts";

const LAST_CODE_POINT = 0x10ffff;

const eatHex: SlotReader = (scanner) => scanner.eatHex();

/** The greatest value of a hex escape where it is not the last code point. */
const hexMaxima: Partial<Record<RegexFlavor, number>> = {
  posix_ere: 0x7fffffff,
};

/**
 * parseInt stops at the first character that is no hex digit, so "4G" gives 4, while "G" and an
 * empty text give undefined.
 */
function parseHexValue(digits: string): number | undefined {
  const value = Number.parseInt(digits, 16);
  return Number.isNaN(value) ? undefined : value;
}

function isBraced(syntax: SyntaxTemplate | undefined): boolean {
  const closing = syntax?.template.at(-1);
  return closing?.type === "literal" && closing.value === "}";
}

/** Builds the token of "\x" and hexadecimal digits. */
export function createHexEscapeToken(
  context: TokenContext,
  fields: ExtraFields<"text-escape"> = {},
): TokenResult<TextEscapeToken> {
  const hex = fields.hex ?? getSlot(context, "hex") ?? "";
  const value = parseHexValue(hex);
  let error: ParserErrorCode | undefined;
  // Stays undefined on every error. For posix_ere "\x{110000}" is 1114112, above the last code
  // point yet below that flavour's maximum, so it gets neither an error nor a charCode; elsewhere
  // it is too large.
  let charCode: number | undefined;
  if (isBraced(context.syntax) && !context.isComplete) {
    error = ParserErrorCode.ESCAPE_CLOSING_BRACE_MISSING;
  } else if (value === undefined) {
    error = ParserErrorCode.ESCAPE_HEX_VALUE_MISSING;
  } else if (value > (hexMaxima[context.state.env.flavor] ?? LAST_CODE_POINT)) {
    error = ParserErrorCode.ESCAPE_HEX_VALUE_TOO_LARGE;
  } else if (value <= LAST_CODE_POINT) {
    charCode = value;
  }
  return createTextEscapeToken("hex", context, {
    hex,
    charCode,
    ...fields,
    error: fields.error ?? error,
  });
}

/** Reads "\x" with its digits, in braces too where the flavour has them. */
export function hexEscapeTokenizer({
  supportsBraceSyntax = false,
  incompleteBehavior,
  minLength = 2,
  maxLength = 2,
  tokenFn = createHexEscapeToken,
}: {
  supportsBraceSyntax?: boolean;
  /** What happens to a braced form without digits or "}"; it becomes a token with an error when absent. */
  incompleteBehavior?: "ignore";
  minLength?: number;
  maxLength?: number;
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  const short: SyntaxTemplate = {
    type: "text-escape",
    kind: "hex",
    template: [
      templateLiteral("\\x"),
      templateSlot("hex", (scanner) => scanner.eatHex(minLength, maxLength)),
    ],
  };
  const braced: SyntaxTemplate = {
    type: "text-escape",
    kind: "hex",
    template: [templateLiteral("\\x{"), templateSlot("hex", eatHex), templateLiteral("}")],
  };
  const syntax = supportsBraceSyntax ? [short, braced] : [short];
  const readForm = formReader(syntax, tokenFn);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form) return undefined;
      // A short form without digits survives only when minLength is 0, and the default builder
      // then reports the missing value. A braced form survives in any state unless
      // incompleteBehavior is "ignore", which demands both digits and "}".
      const isFilled = !hasEmptySlot(form);
      const isValid =
        form.syntax === short
          ? isFilled || minLength === 0
          : incompleteBehavior !== "ignore" || (isFilled && form.isComplete);
      return isValid ? form : undefined;
    },
  };
}

/** The octal value of the digits in a text, whatever stands between them; none without an octal digit in front. */
export function parseOctalValue(text: string): number | undefined {
  // Dropping everything but digits lets one parser serve plain and braced forms: "\o{101}" becomes
  // "101" and gives 65. An 8 or 9 ends the number, so "18" gives 1.
  const value = Number.parseInt(text.replace(/[^0-9]/g, ""), 8);
  return Number.isNaN(value) ? undefined : value;
}

/** How many digits an octal escape may have: a value of three digits stays below 256. */
export function octalMaxLength(firstDigit: string, maxLength?: number): number {
  // With no explicit limit "377" may use three digits and gives 255, while "400" stops at "40",
  // which is 32, and leaves the last 0 unread.
  return maxLength ?? (firstDigit <= "3" ? 3 : 2);
}

/** Cuts a text that begins with a backslash behind the octal escape at its start. */
export function splitOctalEscape(
  text: string,
  maxDigits: number,
): { octalCode: string; restString: string; charCode: number | undefined } {
  // Starts at 1 to step over the backslash. With maxDigits 3, "\1234" splits into "\123", value
  // 83, and "4"; "\9" splits into a lone backslash without a value, and "9".
  let end = 1;
  while (end <= maxDigits && isOctalDigit(text.charAt(end))) end++;
  const octalCode = text.slice(0, end);
  return { octalCode, restString: text.slice(end), charCode: parseOctalValue(octalCode) };
}

/**
 * Keeps the lowest eight bits, so values wrap at 256: octal 777 is 511 and gives 255.
 */
export function lowByte(value: number): number {
  return value & 0xff;
}

/** Builds the token of an octal escape, braced ones included. */
export function createOctalEscapeToken(
  context: TokenContext,
  fields: ExtraFields<"text-escape"> = {},
): TokenResult<TextEscapeToken> {
  const { parsingEnabled } = context.state.unicode;
  const charCode = parseOctalValue(context.string);
  // Surrogates are refused only with Unicode parsing on, where the limit is also higher:
  // "\o{200000}" is 65536, too large without it and accepted with it. The charCode stays on the
  // token even when an error is set.
  let error: ParserErrorCode | undefined;
  if (parsingEnabled && isSurrogate(charCode)) {
    error = ParserErrorCode.ESCAPE_HEX_SURROGATE_NOT_ALLOWED;
  } else if ((charCode ?? 0) > (parsingEnabled ? LAST_CODE_POINT : 0xffff)) {
    error = ParserErrorCode.ESCAPE_OCTAL_VALUE_TOO_LARGE;
  }
  return createTextEscapeToken("octal", context, {
    charCode,
    ...fields,
    error: fields.error ?? error,
  });
}

/** Reads a backslash, or "\0" where the flavour wants it, and octal digits. */
export function octalEscapeTokenizer({
  requireLeadingZero = false,
  supportsBinaryZero = false,
  minLength = 0,
  maxLength,
  tokenFn = createOctalEscapeToken,
}: {
  requireLeadingZero?: boolean;
  /** "\0" alone stands for the character zero. */
  supportsBinaryZero?: boolean;
  minLength?: number;
  maxLength?: number;
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  // The upper limit depends on the next character unless maxLength is given. When eatOctal yields
  // null or undefined, a single "0" may still fill the slot if binary zero is supported.
  const readDigits: SlotReader = (scanner) =>
    scanner.eatOctal(minLength, octalMaxLength(scanner.peek(), maxLength)) ??
    (supportsBinaryZero && scanner.eatChar("0"));
  const syntax: SyntaxTemplate[] = [
    {
      type: "text-escape",
      kind: "octal",
      template: [
        templateLiteral(requireLeadingZero ? "\\0" : "\\"),
        templateSlot("octal", readDigits),
      ],
    },
  ];
  const readForm = formReader(syntax, tokenFn);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form) return undefined;
      if (!hasEmptySlot(form)) return form;
      // A backslash without octal digits is no octal escape. With a required zero, "\0" has
      // already matched, so it is kept: as the character zero where supported, else as an
      // unsupported-syntax token.
      if (!requireLeadingZero) return undefined;
      return supportsBinaryZero ? form : { ...form, createToken: createUnsupportedSyntaxToken };
    },
  };
}

function findUnicodeEscapeError(
  { state, string, syntax, isComplete }: TokenContext,
  hex: string,
  allowSurrogateValues: boolean,
): ParserErrorCode | undefined {
  const value = parseHexValue(hex) ?? 0;
  const braced = isBraced(syntax);
  if (braced && !isComplete) return ParserErrorCode.ESCAPE_CLOSING_BRACE_MISSING;
  if (hex === "") return ParserErrorCode.ESCAPE_CODE_POINT_MISSING;
  if (/[^0-9a-f]/i.test(hex)) return ParserErrorCode.ESCAPE_UNICODE_INVALID;
  if (value > LAST_CODE_POINT) return ParserErrorCode.ESCAPE_HEX_VALUE_TOO_LARGE;
  if (state.env.mode === "substitution") {
    const { flavor } = state.env;
    const isInvalid =
      (!braced && !/^\\u.{4}$/s.test(string)) ||
      // Java reads an escaped "$" as the start of a reference.
      (flavor === "java" && string === "\\u0024") ||
      (flavor === "rust" && hex.length > 6);
    return isInvalid ? ParserErrorCode.ESCAPE_UNICODE_INVALID : undefined;
  }
  return !allowSurrogateValues && isSurrogate(value)
    ? ParserErrorCode.ESCAPE_HEX_SURROGATE_NOT_ALLOWED
    : undefined;
}

/** Builds the token of a "\u" or "\U" escape. */
export function createUnicodeEscapeToken(
  context: TokenContext,
  fields: ExtraFields<"text-escape"> = {},
): TokenResult<TextEscapeToken> {
  const hex = getSlot(context, "hex") ?? "";
  const allowSurrogateValues = fields.allowSurrogateValues ?? true;
  return createTextEscapeToken("unicode", context, {
    hex,
    charCode: parseHexValue(hex),
    ...fields,
    allowSurrogateValues,
    error: fields.error ?? findUnicodeEscapeError(context, hex, allowSurrogateValues),
  });
}

/** Reads "\u" with four digits, "\U" with eight, and either with any number in braces. */
export function unicodeEscapeTokenizer({
  supportsShortSyntax = true,
  supportsExtendedSyntax = false,
  supportsBraceSyntax = false,
  tokenFn = createUnicodeEscapeToken,
}: {
  supportsShortSyntax?: boolean;
  /** "\U" beside "\u". */
  supportsExtendedSyntax?: boolean;
  supportsBraceSyntax?: boolean;
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  const letters = supportsExtendedSyntax ? ["\\u", "\\U"] : ["\\u"];
  const short = (prefix: string): SyntaxTemplate => {
    const length = prefix === "\\u" ? 4 : 8;
    const readDigits: SlotReader = (scanner) => scanner.eatHex(length, length);
    return {
      type: "text-escape",
      kind: "unicode",
      template: [templateLiteral(prefix), templateSlot("hex", readDigits)],
    };
  };
  const braced = (prefix: string): SyntaxTemplate => ({
    type: "text-escape",
    kind: "unicode",
    template: [templateLiteral(`${prefix}{`), templateSlot("hex", eatHex), templateLiteral("}")],
  });
  const syntax = [
    ...(supportsShortSyntax ? letters.map(short) : []),
    ...(supportsBraceSyntax ? letters.map(braced) : []),
  ];
  const readForm = formReader(syntax, tokenFn);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form || (hasEmptySlot(form) && !isBraced(form.syntax))) return undefined;
      return form;
    },
  };
}
