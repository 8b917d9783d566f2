import type { CharacterTable } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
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
import {
  type ExtraFields,
  makeKindedTokenResult,
  type TextEscapeToken,
  type TokenResult,
} from "../../frame/tokens.ts";
import { type FixedForm, fixedFormsTokenizer } from "../fixed-texts.ts";

/** The kind of escape that each letter after a backslash stands for. */
const textEscapeKinds = {
  a: "bell",
  b: "backspace",
  t: "tab",
  r: "carriage-return",
  n: "line-feed",
  f: "form-feed",
  e: "escape",
  v: "vertical-tab",
} as const;

const charCodes: Partial<Record<TextEscapeToken["kind"], number>> = {
  bell: 7,
  backspace: 8,
  tab: 9,
  "line-feed": 10,
  "vertical-tab": 11,
  "form-feed": 12,
  "carriage-return": 13,
  escape: 27,
};

function isTextEscapeLetter(letter: string): letter is keyof typeof textEscapeKinds {
  return Object.hasOwn(textEscapeKinds, letter);
}

/** Builds the token of an escape that stands for one character. */
export function createTextEscapeToken(
  kind: TextEscapeToken["kind"],
  context: TokenContext,
  fields: ExtraFields<"text-escape"> = {},
): TokenResult<TextEscapeToken> {
  return makeKindedTokenResult("text-escape", kind, context, {
    charCode: undefined,
    matchLength: 1,
    partOfRange: false,
    rangeToken: undefined,
    ...fields,
  });
}

/** Reads the escapes of one letter, such as "\n", that the table lists. */
export function textEscapeTokenizer(letters: CharacterTable): TokenizerDefinition {
  return fixedFormsTokenizer([...letters].filter(isTextEscapeLetter).map(textEscapeForm));
}

function textEscapeForm(letter: keyof typeof textEscapeKinds): FixedForm {
  const kind = textEscapeKinds[letter];
  return {
    syntax: {
      type: "text-escape",
      kind,
      template: [templateLiteral(`\\${letter}`)],
      // Outside a class of a pattern "\b" is a word boundary.
      ...(letter === "b" && {
        preflight: (state) =>
          state.env.mode === "substitution" || state.context.charClassDepth > 0 ? "accept" : "skip",
      }),
    },
    createToken: (context) => createTextEscapeToken(kind, context, { charCode: charCodes[kind] }),
  };
}

/** How a control escape's character gives its value. */
const controlCalculations = {
  "ascii-xor"(character: string): number | undefined {
    const unit = character.toUpperCase().charCodeAt(0);
    return unit >= 32 && unit <= 126 ? unit ^ 64 : undefined;
  },
  "exact-xor"(character: string): number | undefined {
    const unit = character.charCodeAt(0);
    return unit >= 32 && unit <= 126 ? unit ^ 64 : undefined;
  },
  "code-point-modulo-32"(character: string): number | undefined {
    const codePoint = character.codePointAt(0);
    return codePoint === undefined ? undefined : codePoint % 32;
  },
};

/** Builds the token of "\c" and a character. */
export function createControlEscapeToken(
  context: TokenContext,
  fields: ExtraFields<"text-escape"> = {},
): TokenResult<TextEscapeToken> {
  const calculation = fields.calculation ?? "ascii-xor";
  const controlChar = getSlot(context, "character") ?? "";
  const charCode = controlCalculations[calculation](controlChar);
  const error =
    charCode === undefined ? ParserErrorCode.ESCAPE_CONTROL_CHARACTER_INVALID : undefined;
  return createTextEscapeToken("control-character", context, {
    charCode,
    controlChar,
    ...fields,
    calculation,
    error: fields.error ?? error,
  });
}

/** Builds the token of a control escape that takes nothing but an ASCII letter. */
export function createLetterControlEscapeToken(
  context: TokenContext,
): TokenResult<TextEscapeToken> {
  return createControlEscapeToken(context, {
    error: /^\\c[A-Za-z]$/.test(context.string)
      ? undefined
      : ParserErrorCode.ESCAPE_CONTROL_CHARACTER_INVALID,
  });
}

/** The form of "\c" and a character. */
export function controlEscapeSyntax(readCharacter: SlotReader): SyntaxTemplate {
  return {
    type: "text-escape",
    kind: "control-character",
    template: [templateLiteral("\\c"), templateSlot("character", readCharacter)],
  };
}

/** Reads "\c" and the character after it. */
export function controlEscapeTokenizer({
  incompleteBehavior,
  newlineBehavior,
  tokenFn = createControlEscapeToken,
}: {
  /** What happens to a "\c" that ends the text; it becomes an incomplete token when absent. */
  incompleteBehavior?: "ignore";
  /** Whether a line feed belongs to the escape; it is the next token when absent. */
  newlineBehavior?: "consume";
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  const syntax = [
    controlEscapeSyntax((scanner) => {
      if (newlineBehavior === "consume" || scanner.peek() !== "\n") scanner.next();
    }),
  ];
  const readForm = formReader(syntax, tokenFn);
  return {
    syntax,
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (!form) return undefined;
      const isComplete = !hasEmptySlot(form);
      if (!isComplete && scanner.eof() && incompleteBehavior === "ignore") return undefined;
      return { ...form, isComplete };
    },
  };
}
