import {
  createNamedBackreferenceToken,
  createNumericBackreferenceToken,
} from "../../families/backreferences/index.ts";
import { createCharacterRangeToken } from "../../families/character-classes/index.ts";
import { checkAfterPass, withLookbehindCheck, withLookbehindError } from "../../families/checks.ts";
import {
  createErrorToken,
  createEscapedLiteralToken,
  createUnsupportedSyntaxToken,
} from "../../families/escapes/index.ts";
import { createLookaroundToken } from "../../families/groups/index.ts";
import { createShorthandToken } from "../../families/meta-tokens.ts";
import { pcreCaseEscapes } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { codeUnitsSplitCharacters } from "../../frame/flavors.ts";
import type { StateView } from "../../frame/state.ts";
import {
  insideCharClass,
  type TokenContext,
  type TokenizerDefinition,
} from "../../frame/templates.ts";
import {
  type BackreferenceToken,
  type CharacterRangeToken,
  type GroupToken,
  isLookahead,
  type LookaroundKind,
  type MetaToken,
  type QuantifierToken,
  type SubroutineToken,
  setTokenError,
  type TextToken,
  type Token,
  type TokenResult,
} from "../../frame/tokens.ts";
import { createPcreQuantifier, splitsCharacters } from "./lookbehinds.ts";
import {
  createRelativeBackreferenceToken,
  gReferenceSyntax,
  gReferenceTokenizer,
} from "./references.ts";
import { createSubroutineToken } from "./subroutines.ts";
import { isAsciiLetter } from "./text.ts";

const MAX_ESCAPED_NUMBER = 2_147_483_639;

/** Reports characters by name or code point, and "\N" inside a class. */
export function pcreNamedCharacterTokenizer(): TokenizerDefinition {
  const unsupported = {
    syntax: undefined,
    isComplete: true,
    createToken: createUnsupportedSyntaxToken,
  };
  return {
    syntax: [],
    firstCharacters: "\\",
    tokenizer(scanner, state) {
      if (!scanner.matchString("\\N")) return undefined;
      if (!insideCharClass(state) && scanner.match(/\{\d+(?:,\d*)?\}/y, false)) return undefined;
      if (!scanner.eatChar("{")) return insideCharClass(state) ? unsupported : undefined;
      if (scanner.matchString("U+")) scanner.eatHex();
      else scanner.eatAsciiWord();
      scanner.eatChar("}");
      return unsupported;
    },
  };
}

/** Reports a number behind a backslash that the engine cannot hold. */
export function pcreLargeReferenceTokenizer(): TokenizerDefinition {
  const match = {
    syntax: undefined,
    isComplete: true,
    createToken: (context: TokenContext) => createErrorToken("too-large-number", context),
  };
  return {
    syntax: [],
    firstCharacters: "\\",
    tokenizer(scanner) {
      const digits = scanner.eatChar("\\") && scanner.eatNumbers(1);
      return Number(digits) > MAX_ESCAPED_NUMBER ? match : undefined;
    },
  };
}

/** Reads "\g" with a number, or in braces with a number, a distance backwards or a name. */
export function pcreGBackreferenceTokenizer(): TokenizerDefinition {
  return gReferenceTokenizer(
    [
      gReferenceSyntax("numeric", [], "number"),
      gReferenceSyntax("numeric", ["{"], "number", "}"),
      gReferenceSyntax("named", ["{"], "name", "}"),
      gReferenceSyntax("relative", ["{", "-"], "offset", "}"),
    ],
    {
      numeric: createPcreNumericReferenceToken,
      relative: createPcreRelativeReferenceToken,
      named: createPcreNamedReferenceToken,
    },
  );
}

function refuseInLookbehind(
  result: TokenResult<BackreferenceToken>,
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  return withLookbehindError(
    result,
    context,
    ParserErrorCode.PCRE_REFERENCE_LOOKBEHIND_NOT_ALLOWED,
  );
}

export function createPcreNamedReferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  return refuseInLookbehind(createNamedBackreferenceToken(context), context);
}

export function createPcreNumericReferenceToken(
  context: TokenContext,
): TokenResult<BackreferenceToken> {
  return refuseInLookbehind(createNumericBackreferenceToken(context), context);
}

function createPcreRelativeReferenceToken(context: TokenContext): TokenResult<BackreferenceToken> {
  return refuseInLookbehind(createRelativeBackreferenceToken(context), context);
}

export function createPcreSubroutineToken(context: TokenContext): TokenResult<SubroutineToken> {
  return withLookbehindCheck(createSubroutineToken(context), context, checkPcreSubroutineCodeUnit);
}

/** After the pass, on a call in a lookbehind: the called group may not split characters. */
function checkPcreSubroutineCodeUnit(token: SubroutineToken): void {
  if (splitsCharacters(token)) {
    setTokenError(token, ParserErrorCode.PCRE_META_CODE_UNIT_LOOKBEHIND_NOT_ALLOWED);
  }
}

/** Builds a quantifier, which flag U turns lazy. */
export function createPcreQuantifierToken(context: TokenContext): TokenResult<QuantifierToken> {
  return withLookbehindCheck(
    createPcreQuantifier(context),
    context,
    checkPcreQuantifierInLookbehind,
  );
}

/** After the pass, on a quantifier in a lookbehind: it may not change the width of what it repeats. */
function checkPcreQuantifierInLookbehind(quantifier: QuantifierToken): void {
  const { quantifiedToken: target } = quantifier;
  if (target && target.type !== "backreference") {
    setTokenError(quantifier, findQuantifierError(quantifier, target));
  }
}

function findQuantifierError(
  { from, to }: QuantifierToken,
  target: Token,
): ParserErrorCode | undefined {
  if (to === 0 && (target.type === "group" || target.type === "subroutine")) {
    return target.isStructurallyLimited
      ? ParserErrorCode.PCRE_QUANTIFIER_LOOKBEHIND_ZERO_GROUP
      : undefined;
  }
  if (!Number.isFinite(to) && target.maxMatchLength === 0 && !isLookahead(target)) {
    return ParserErrorCode.PCRE_QUANTIFIER_LOOKBEHIND_UNBOUNDED_ZERO_WIDTH;
  }
  return from !== to && target.matchLength === undefined
    ? ParserErrorCode.QUANTIFIER_LOOKBEHIND_VARIABLE_WIDTH
    : undefined;
}

/** Opens a lookbehind whose alternatives must each have a fixed width. */
export function createPcreLookbehindToken(
  kind: LookaroundKind,
  context: TokenContext,
): TokenResult<GroupToken> {
  return checkAfterPass(createLookaroundToken(kind, context), checkPcreLookbehindWidth);
}

/** After the pass: every alternative must have a fixed width; they may differ. */
function checkPcreLookbehindWidth(lookbehind: GroupToken): void {
  if (lookbehind.children?.some(({ matchLength }) => matchLength === undefined)) {
    setTokenError(lookbehind, ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH);
  }
}

export function createPcreRangeToken(context: TokenContext): TokenResult<CharacterRangeToken> {
  return checkAfterPass(createCharacterRangeToken(context), checkPcreRangeEscapedLiteral);
}

/** After the pass: no range may end with a letter that a backslash only pretends to change. */
function checkPcreRangeEscapedLiteral(range: CharacterRangeToken): void {
  const { rightToken } = range;
  const isEscapedLetter =
    rightToken?.kind === "escaped-literal" && isAsciiLetter(rightToken.string.slice(1));
  if (isEscapedLetter) {
    setTokenError(range, ParserErrorCode.PCRE_CHAR_CLASS_RANGE_ESCAPED_LITERAL_UNSAFE);
  }
}

/** Whether a shorthand class may stand where the state is. */
export function pcreShorthandPreflight(letter: string, state: StateView): boolean {
  return letter !== "C" || !state.context.hasActiveLookbehind || !codeUnitsSplitCharacters(state);
}

export function createPcreShorthandToken(context: TokenContext): TokenResult<MetaToken> {
  return createShorthandToken(context, {
    error:
      context.syntaxResult === "error"
        ? ParserErrorCode.PCRE_META_CODE_UNIT_LOOKBEHIND_NOT_ALLOWED
        : undefined,
  });
}

/** Builds the token of a character behind a backslash; flag X allows no letter there that has no meaning. */
export function createPcreEscapedLiteralToken(context: TokenContext): TokenResult<TextToken> {
  const character = context.string.slice(1);
  let error: ParserErrorCode | undefined;
  if (context.state.flags.current.includes("X") && isAsciiLetter(character)) {
    error = ParserErrorCode.ESCAPE_UNRECOGNIZED;
  } else if (character === "\0") {
    error = ParserErrorCode.TOKEN_NULL_BYTE_NOT_ALLOWED;
  } else if (pcreCaseEscapes.has(character)) {
    error = ParserErrorCode.TOKEN_SYNTAX_UNSUPPORTED;
  }
  return createEscapedLiteralToken(context, { error });
}
