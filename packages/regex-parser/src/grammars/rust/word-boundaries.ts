/*
 * Reads Rust's word boundaries outside character classes, both the plain two-character forms and
 * the braced one with a named kind. The tokenizer tries the braced form first, since `\b{` also
 * begins with the plain `\b`, and goes back to the start if the braces hold no known kind. It
 * records where the name stands as the `boundary` slot, from which the token builder takes the
 * side to match.
 */
import { createWordBoundaryToken } from "../../families/meta-tokens.ts";
import { rustBoundaryKinds } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  formFinder,
  getSlot,
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { MetaToken, TokenResult } from "../../frame/tokens.ts";

function isBoundaryKind(name: string): name is NonNullable<MetaToken["matches"]> {
  return rustBoundaryKinds.has(name);
}

/** Reads "\<", "\>", "\b" and `\b{start}` with its like. */
export function rustWordBoundaryTokenizer(): TokenizerDefinition {
  const plain = ["\\<", "\\>", "\\b"].map(
    (text): SyntaxTemplate => ({
      type: "meta",
      kind: "word-boundary",
      template: [templateLiteral(text)],
    }),
  );
  const open = "\\b{";
  const braced: SyntaxTemplate = {
    type: "meta",
    kind: "word-boundary",
    template: [
      templateLiteral(open),
      templateSlot("boundary", undefined, {
        source: { type: "table", values: rustBoundaryKinds },
      }),
      templateLiteral("}"),
    ],
  };
  // The closing brace belongs to the text to match, so "start" cannot match the front of
  // `{start-half}`.
  const closedKinds = Array.from(rustBoundaryKinds, (kind) => `${kind}}`);
  const createToken = createRustWordBoundaryToken;
  const findPlain = formFinder(plain);
  return {
    syntax: [...plain, braced],
    preflight: outsideCharClass,
    tokenizer(scanner) {
      const start = scanner.mark();
      if (scanner.matchString(open)) {
        const slotStart = scanner.mark();
        if (scanner.matchOneOf(closedKinds)) {
          // The mark stands behind the brace, so one is taken off: for `\b{start}` at offset 0 the
          // slot runs from 3 to 8 and covers just "start".
          const slot = { name: "boundary", start: slotStart, end: scanner.mark() - 1 };
          return { syntax: braced, slots: [slot], isComplete: true, createToken };
        }
        // With no "}" in the rest of the pattern, the token takes all of it and carries the
        // missing-brace error, as for `\b{start`. In `\b{foo}` a brace does follow, so only `\b`
        // is read here.
        if (!scanner.string.includes("}", scanner.position)) {
          scanner.reset(scanner.stringLength);
          const slot = { name: "boundary", start: slotStart, end: scanner.stringLength };
          return { syntax: braced, slots: [slot], isComplete: false, createToken };
        }
        // A plain boundary, and braces that are for others to judge.
        scanner.reset(start);
      }
      const syntax = findPlain(scanner);
      return syntax && { syntax, isComplete: true, createToken };
    },
  };
}

function createRustWordBoundaryToken(context: TokenContext): TokenResult<MetaToken> {
  const kind = getSlot(context, "boundary");
  return createWordBoundaryToken(context, {
    ...(kind !== undefined && isBoundaryKind(kind) && { matches: kind }),
    error: context.isComplete
      ? undefined
      : ParserErrorCode.RUST_WORD_BOUNDARY_CLOSING_BRACE_MISSING,
  });
}
