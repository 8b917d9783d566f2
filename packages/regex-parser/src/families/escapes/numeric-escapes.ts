import { ParserErrorCode } from "../../frame/error-codes.ts";
import type { RegexFlavor } from "../../frame/flavors.ts";
import { isOctalDigit, isSurrogate } from "../../frame/scanner.ts";
import {
  getSlotText,
  matchLongestTemplate,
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

/** The greatest value of a hex escape where it is not the last code point. */
const hexMaxima: Partial<Record<RegexFlavor, number>> = {
  posix_ere: 0x7fffffff,
};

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
  const hex = getSlotText(context) ?? "";
  const value = parseHexValue(hex);
  let error: ParserErrorCode | undefined;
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
  const prefix = templateLiteral("\\x");
  const short: SyntaxTemplate = {
    type: "text-escape",
    kind: "hex",
    template: [prefix, templateSlot("hex")],
  };
  const braced: SyntaxTemplate = {
    type: "text-escape",
    kind: "hex",
    template: [prefix, templateLiteral("{"), templateSlot("hex"), templateLiteral("}")],
  };
  return {
    syntax: supportsBraceSyntax ? [short, braced] : [short],
    tokenizer(scanner) {
      if (!scanner.matchString(prefix.value)) return undefined;
      if (supportsBraceSyntax && scanner.eatChar("{")) {
        const hasDigits = scanner.eatHex(1) !== undefined;
        const isComplete = scanner.eatChar("}") !== undefined;
        if (incompleteBehavior === "ignore" && !(hasDigits && isComplete)) return undefined;
        return { syntax: braced, isComplete, createToken: tokenFn };
      }
      if (scanner.eatHex(minLength, maxLength) === undefined) return undefined;
      return { syntax: short, isComplete: true, createToken: tokenFn };
    },
  };
}

/** The octal value of the digits in a text, whatever stands between them; none without an octal digit in front. */
export function parseOctalValue(text: string): number | undefined {
  const value = Number.parseInt(text.replace(/[^0-9]/g, ""), 8);
  return Number.isNaN(value) ? undefined : value;
}

/** How many digits an octal escape may have: a value of three digits stays below 256. */
export function octalMaxLength(firstDigit: string, maxLength?: number): number {
  return maxLength ?? (firstDigit <= "3" ? 3 : 2);
}

/** Cuts a text that begins with a backslash behind the octal escape at its start. */
export function splitOctalEscape(
  text: string,
  maxDigits: number,
): { octalCode: string; restString: string; charCode: number | undefined } {
  let end = 1;
  while (end <= maxDigits && isOctalDigit(text.charAt(end))) end++;
  const octalCode = text.slice(0, end);
  return { octalCode, restString: text.slice(end), charCode: parseOctalValue(octalCode) };
}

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
  const prefix = templateLiteral(requireLeadingZero ? "\\0" : "\\");
  const syntax: SyntaxTemplate = {
    type: "text-escape",
    kind: "octal",
    template: [prefix, templateSlot("octal")],
  };
  const match = { syntax, isComplete: true, createToken: tokenFn };
  return {
    syntax: [syntax],
    tokenizer(scanner) {
      if (!scanner.matchString(prefix.value)) return undefined;
      const firstDigit = scanner.peek();
      if (!isOctalDigit(firstDigit)) {
        if (!requireLeadingZero) return undefined;
        return supportsBinaryZero ? match : { ...match, createToken: createUnsupportedSyntaxToken };
      }
      const hasDigits =
        scanner.eatOctal(minLength, octalMaxLength(firstDigit, maxLength)) !== undefined ||
        (supportsBinaryZero && scanner.eatChar("0") !== undefined);
      return hasDigits || requireLeadingZero ? match : undefined;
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
  const hex = getSlotText(context) ?? "";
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
  const short = (prefix: string): SyntaxTemplate => ({
    type: "text-escape",
    kind: "unicode",
    template: [templateLiteral(prefix), templateSlot("hex")],
  });
  const braced = (prefix: string): SyntaxTemplate => ({
    type: "text-escape",
    kind: "unicode",
    template: [templateLiteral(`${prefix}{`), templateSlot("hex"), templateLiteral("}")],
  });
  const syntax = [
    ...(supportsShortSyntax ? letters.map(short) : []),
    ...(supportsBraceSyntax ? letters.map(braced) : []),
  ];
  return {
    syntax,
    tokenizer(scanner) {
      const match = matchLongestTemplate(scanner, syntax);
      if (!match) return undefined;
      if (isBraced(match)) {
        scanner.eatHex();
        const isComplete = scanner.eatChar("}") !== undefined;
        return { syntax: match, isComplete, createToken: tokenFn };
      }
      const length = scanner.string.charAt(scanner.position - 1) === "u" ? 4 : 8;
      if (scanner.eatHex(length, length) === undefined) return undefined;
      return { syntax: match, isComplete: true, createToken: tokenFn };
    },
  };
}
