import type { CharacterTable } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  insideCharClass,
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenFunction,
  type TokenizerDefinition,
  templateCursor,
  templateLiteral,
  templateOptional,
} from "../../frame/templates.ts";
import {
  type CharClassToken,
  type ErrorToken,
  type ExtraFields,
  makeKindedTokenResult,
  relateTokens,
  setTokenError,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";
import { checkAfterPass } from "../checks.ts";
import { createErrorToken, createPatternTextToken } from "../escapes/index.ts";

const MAX_OPEN_CLASSES = 250;

const classSyntax: SyntaxTemplate = {
  type: "char-class",
  kind: "left-bracket",
  template: [
    templateLiteral("["),
    templateOptional(templateLiteral("^")),
    templateCursor(),
    templateLiteral("]", { consume: false }),
  ],
};

export function isClassOpener(token: Token | undefined): token is CharClassToken {
  return token?.type === "char-class" && token.kind === "left-bracket";
}

/** Builds a class token of any kind; one that opens yet another class may report that there are too many. */
export function createCharClassToken(
  kind: CharClassToken["kind"],
  context: TokenContext,
  fields: ExtraFields<"char-class"> = {},
): TokenResult<CharClassToken> {
  const isTooDeep =
    kind !== "right-bracket" && context.state.context.charClassDepth >= MAX_OPEN_CLASSES;
  return makeKindedTokenResult("char-class", kind, context, {
    matchLength: 1,
    error: isTooDeep ? ParserErrorCode.CHAR_CLASS_NESTING_TOO_DEEP : undefined,
    ...fields,
  });
}

/** Builds "[" or "[^"; the tokens up to its "]" become its children. */
export function createCharClassOpenToken(context: TokenContext): TokenResult<CharClassToken> {
  const { state } = context;
  const result = createCharClassToken("left-bracket", context, {
    closeClass: undefined,
    children: [],
    classModifiers: new Set(),
    negated: context.string.endsWith("^"),
  });
  state.context.charClassDepth++;
  state.tables.parentStack.push(result.token);
  return checkAfterPass(result, checkClassIsClosed);
}

function checkClassIsClosed(token: CharClassToken): void {
  if (isClassOpener(token) && !token.closeClass) {
    setTokenError(token, ParserErrorCode.CHAR_CLASS_CLOSING_BRACKET_MISSING);
  }
}

/** Builds the "]" that closes the innermost class. */
export function createCharClassCloseToken(context: TokenContext): TokenResult<CharClassToken> {
  const { state } = context;
  // Off the stack first: the "]" is no child of its own class.
  const opener = state.tables.parentStack.pop();
  state.context.charClassDepth--;
  const result = createCharClassToken("right-bracket", context, {
    openClass: undefined,
    matchLength: 0,
  });
  if (isClassOpener(opener)) {
    opener.closeClass = result.token;
    result.token.openClass = opener;
  }
  if (opener) relateTokens(opener, result.token);
  return result;
}

function classOpenDefinition(
  preflight: TokenizerDefinition["preflight"],
  createToken: TokenFunction,
): TokenizerDefinition {
  return {
    syntax: [classSyntax],
    preflight,
    tokenizer(scanner) {
      if (scanner.eatChar("[") === undefined) return undefined;
      scanner.eatChar("^");
      return { syntax: classSyntax, isComplete: true, createToken };
    },
  };
}

/** Reads "[" and "[^", inside another class only where the flavour nests them. */
export function charClassOpenTokenizer({
  supportsNestedClasses = false,
  tokenFn = createCharClassOpenToken,
}: {
  supportsNestedClasses?: boolean;
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  return classOpenDefinition(supportsNestedClasses ? undefined : outsideCharClass, tokenFn);
}

/** Reads "[" outside a class and, for .NET, the class that a subtraction takes away. */
export function dotnetCharClassOpenTokenizer(): TokenizerDefinition {
  return classOpenDefinition((state) => {
    const { prevLogical } = state.context;
    const followsSubtraction =
      prevLogical?.type === "char-class-modifier" && prevLogical.kind === "subtraction";
    return outsideCharClass(state) || followsSubtraction;
  }, createCharClassOpenToken);
}

/** Reads the "]" of a class; as the first item it stands for itself. */
export function charClassCloseTokenizer({
  tokenFn = createCharClassCloseToken,
}: {
  tokenFn?: TokenFunction;
} = {}): TokenizerDefinition {
  return {
    syntax: [],
    firstCharacters: "]",
    preflight: insideCharClass,
    tokenizer(scanner, state) {
      if (scanner.eatChar("]") === undefined) return undefined;
      const { prevLogical } = state.context;
      const isFirst = !prevLogical || isClassOpener(prevLogical);
      return {
        syntax: undefined,
        isComplete: true,
        createToken: isFirst ? createPatternTextToken : tokenFn,
      };
    },
  };
}

/** Builds the error token of an escape that the flavour refuses inside a class. */
function createInvalidInClassToken(context: TokenContext): TokenResult<ErrorToken> {
  return createErrorToken("invalid-in-char-class", context);
}

/** Reports the escapes of a table inside a class; comes before the entries that read them elsewhere. */
export function charClassDisallowedEscapeTokenizer(letters: CharacterTable): TokenizerDefinition {
  return {
    syntax: [],
    firstCharacters: "\\",
    preflight: insideCharClass,
    tokenizer(scanner) {
      if (scanner.eatChar("\\") === undefined) return undefined;
      if (!scanner.eatOneOf(letters)) return undefined;
      return { syntax: undefined, isComplete: true, createToken: createInvalidInClassToken };
    },
  };
}
