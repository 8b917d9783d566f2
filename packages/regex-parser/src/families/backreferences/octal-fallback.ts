/*
 * Replaces a numeric reference with an octal escape followed by one plain text token per remaining
 * digit. The new tokens take their state, parent and syntax from the reference, and their
 * positions together cover its text. A quantifier on the reference is moved to the last new token,
 * with the links in both directions rewritten.
 */
import { applyQuantifierToLength, setMatchLength } from "../../frame/match-length.ts";
import { ownTaint } from "../../frame/taints.ts";
import { noSlots } from "../../frame/templates.ts";
import { TokenRecord } from "../../frame/token-record.ts";
import type { BackreferenceToken, TextEscapeToken, TextToken, Token } from "../../frame/tokens.ts";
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
  const part = <Type extends "text" | "text-escape", Kind extends Token["kind"]>(
    type: Type,
    kind: Kind,
    offset: number,
    string: string,
  ) => {
    // For the reference in "a\1234", which starts at 1, the escape covers 1 to 5 and the digit "4"
    // covers 5 to 6.
    const position = { start: start + offset, end: start + offset + string.length };
    const { stateData, syntax, isComplete, parent, quantifiable, taint } = token;
    const context = { string, position, stateData, syntax, slots: noSlots, isComplete };
    return Object.assign(new TokenRecord(type, kind, context, parent), {
      matchLength: 1,
      quantifiable,
      partOfRange: false,
      rangeToken: undefined,
      [ownTaint]: taint,
    });
  };

  // A normalized code of 0 is kept, because ?? falls back only on null and undefined.
  const octal: TextEscapeToken = Object.assign(part("text-escape", "octal", 0, octalCode), {
    charCode:
      charCode === undefined ? undefined : (options.normalizeCharCode?.(charCode) ?? charCode),
  });
  const digits = Array.from(
    restString,
    (digit, index): TextToken =>
      Object.assign(part("text", "plain", octalCode.length + index, digit), {
        charCode: digit.charCodeAt(0),
        codePoint: digit.charCodeAt(0),
        isSplitSurrogate: false,
        isPoorlyPlaced: false,
      }),
  );
  // With no digits left over, the escape itself is the last token and takes the quantifier.
  moveQuantifier(token, digits.at(-1) ?? octal);
  return [octal, ...digits];
}

function moveQuantifier(from: BackreferenceToken, to: TextEscapeToken | TextToken): void {
  const { quantifier } = from;
  if (!quantifier) return;
  to.quantifier = quantifier;
  to.relatedTokens = from.relatedTokens;
  quantifier.quantifiedToken = to;
  // The quantifier's own list must drop the old token too, or it would still point to one that is
  // no longer in the result.
  quantifier.relatedTokens = quantifier.relatedTokens.map((token) => (token === from ? to : token));
  // Each new token starts with a length of exactly 1; only the one that is repeated needs its
  // range worked out again.
  setMatchLength(to, applyQuantifierToLength({ min: 1, max: 1, isStructurallyLimited: true }, to));
}
