import {
  createCharacterRangeToken,
  createPosixClassToken,
  getRangeEndpointCodePoint,
  isTextLike,
} from "../../families/character-classes/index.ts";
import { checkAfterPass } from "../../families/checks.ts";
import {
  createErrorToken,
  createPatternTextToken,
  createTextEscapeToken,
} from "../../families/escapes/index.ts";
import { createShorthandToken } from "../../families/meta-tokens.ts";
import {
  isKnownPosixPropertyName,
  normalizePosixPropertyName,
} from "../../families/unicode-properties/index.ts";
import { shorthands } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  formFinder,
  getSlot,
  insideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
} from "../../frame/templates.ts";
import {
  type CharacterRangeToken,
  type PosixClassToken,
  setTokenError,
  type TextEscapeToken,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";

/** Reads every backslash inside brackets: with a letter of the table a shorthand, else a character of its own. */
export function posixShorthandTokenizer(): TokenizerDefinition {
  const syntax = Array.from(
    shorthands.posixBrackets,
    (letter): SyntaxTemplate => ({
      type: "meta",
      kind: "short-hand",
      template: [templateLiteral(`\\${letter}`)],
    }),
  );
  const findForm = formFinder(syntax);
  return {
    syntax,
    preflight: insideCharClass,
    tokenizer(scanner) {
      const match = findForm(scanner);
      if (match) return { syntax: match, isComplete: true, createToken: createShorthandToken };
      scanner.next();
      return { syntax: undefined, isComplete: true, createToken: createPatternTextToken };
    },
  };
}

/** Builds the token of a named class such as "[:alpha:]". */
export function createPosixNamedClassToken(context: TokenContext): TokenResult<PosixClassToken> {
  return createPosixClassToken(context, {
    normalizeName: normalizePosixPropertyName,
    isKnownName: isKnownPosixPropertyName,
  });
}

/** Builds the token of `[.name.]` or `[=name=]`; only a name of one character gives a value. */
export function createPosixCollatingToken(context: TokenContext): TokenResult<TextEscapeToken> {
  const name = getSlot(context, "name") ?? "";
  const [character, ...others] = name;
  let error: ParserErrorCode | undefined;
  if (!context.isComplete) {
    error = ParserErrorCode.POSIX_CHAR_CLASS_ELEMENT_CLOSING_DELIMITER_MISSING;
  } else if (name === "") {
    error = ParserErrorCode.POSIX_CHAR_CLASS_ELEMENT_NAME_MISSING;
  }
  const kind = context.string.startsWith("[=") ? "equivalence-class" : "collating-element";
  return createTextEscapeToken(kind, context, {
    name,
    charCode: others.length === 0 ? character?.codePointAt(0) : undefined,
    error,
  });
}

function isCollatingElementToken(token: Token | undefined): boolean {
  return token?.type === "text-escape" && token.kind === "collating-element";
}

function isEquivalenceClassToken(token: Token | undefined): boolean {
  return token?.type === "text-escape" && token.kind === "equivalence-class";
}

/** Reports "[:", "[." or "[=" without its closing text; comes after the entries that read the whole forms. */
export function posixBracketElementTokenizer(): TokenizerDefinition {
  return {
    syntax: [],
    firstCharacters: "[",
    preflight: insideCharClass,
    tokenizer(scanner) {
      if (!scanner.matchOneOf(["[:", "[.", "[="])) return undefined;
      scanner.eatUntil("]", { escape: null, includeTerminator: false });
      return {
        syntax: undefined,
        isComplete: true,
        createToken: (context) =>
          createErrorToken("invalid-in-char-class", context, {
            error: ParserErrorCode.POSIX_CHAR_CLASS_ELEMENT_CLOSING_DELIMITER_MISSING,
          }),
      };
    },
  };
}

/** Builds the "-" of a range, whose ends may be collating elements with a name of several characters. */
export function createPosixRangeToken(context: TokenContext): TokenResult<CharacterRangeToken> {
  const result = createCharacterRangeToken(context, {
    allowsMissingCharCode: isCollatingElementToken,
    isValidEndpoint: (token) =>
      isTextLike(token) &&
      !isEquivalenceClassToken(token) &&
      (isCollatingElementToken(token) || getRangeEndpointCodePoint(token, "end") !== undefined),
    impossibleRangeBehavior: "error",
  });
  return checkAfterPass(result, checkPosixRangeHyphen);
}

/** A range up to a plain hyphen must begin or end its class. */
function checkPosixRangeHyphen(range: Token): void {
  if (range.type !== "character-range") return;
  const { leftToken, rightToken, parent } = range;
  if (rightToken?.kind !== "plain" || rightToken.string !== "-") return;
  const members = parent?.children ?? [];
  if (members[0] !== leftToken && members.at(-1) !== rightToken) {
    setTokenError(range, ParserErrorCode.POSIX_CHAR_CLASS_RANGE_HYPHEN_MISPLACED);
  }
}
