import { applyQuantifierToLength, setMatchLength } from "../../frame/match-length.ts";
import type {
  BackreferenceToken,
  TextEscapeToken,
  TextToken,
  TokenBase,
} from "../../frame/tokens.ts";
import { splitOctalEscape } from "../escapes/index.ts";

/**
 * Reads a numeric backreference as what else it can be: an octal escape, and digits as plain text after it.
 *
 * What is returned takes the token's place. A quantifier then repeats only the last of it.
 */
export function convertBackreferenceToOctal(
  token: BackreferenceToken,
  options: { maxLength: number; normalizeCharCode?: (value: number) => number },
): (TextEscapeToken | TextToken)[] {
  const { octalCode, restString, charCode } = splitOctalEscape(token.string, options.maxLength);
  const { start } = token.position;
  const shared = (offset: number, string: string): TokenBase => ({
    string,
    position: { start: start + offset, end: start + offset + string.length },
    stateData: token.stateData,
    syntax: token.syntax,
    isComplete: token.isComplete,
    parent: token.parent,
    ignoreToken: false,
    previousToken: token.previousToken,
    quantifiable: token.quantifiable,
    quantifier: undefined,
    relatedTokens: [],
    taint: token.taint,
    matchLength: 1,
    minMatchLength: 1,
    maxMatchLength: 1,
    isStructurallyLimited: true,
    error: undefined,
  });

  const octal: TextEscapeToken = {
    ...shared(0, octalCode),
    type: "text-escape",
    kind: "octal",
    charCode:
      charCode === undefined ? undefined : (options.normalizeCharCode?.(charCode) ?? charCode),
    partOfRange: false,
    rangeToken: undefined,
  };
  const digits = Array.from(
    restString,
    (digit, index): TextToken => ({
      ...shared(octalCode.length + index, digit),
      type: "text",
      kind: "plain",
      charCode: digit.charCodeAt(0),
      codePoint: digit.charCodeAt(0),
      isSplitSurrogate: false,
      partOfRange: false,
      rangeToken: undefined,
      isPoorlyPlaced: false,
    }),
  );
  moveQuantifier(token, digits.at(-1) ?? octal);
  return [octal, ...digits];
}

function moveQuantifier(from: BackreferenceToken, to: TextEscapeToken | TextToken): void {
  const { quantifier } = from;
  if (!quantifier) return;
  to.quantifier = quantifier;
  to.relatedTokens = from.relatedTokens;
  quantifier.quantifiedToken = to;
  quantifier.relatedTokens = quantifier.relatedTokens.map((token) => (token === from ? to : token));
  setMatchLength(to, applyQuantifierToLength({ min: 1, max: 1, isStructurallyLimited: true }, to));
}
