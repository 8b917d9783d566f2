import { createWordBoundaryToken } from "../../families/meta-tokens.ts";
import { characterTableRegistry } from "../../frame/character-tables.ts";
import { ParserErrorCode } from "../../frame/error-codes.ts";
import {
  getSlotText,
  matchLongestTemplate,
  outsideCharClass,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import type { MetaToken, TokenResult } from "../../frame/tokens.ts";

const kindTable = "rust-word-boundary-kinds";

function isBoundaryKind(name: string): name is NonNullable<MetaToken["matches"]> {
  return characterTableRegistry.has(kindTable, name);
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
      templateSlot("boundary", { source: { type: "registry", key: kindTable } }),
      templateLiteral("}"),
    ],
  };
  const closedKinds = (characterTableRegistry.values(kindTable) ?? []).map((kind) => `${kind}}`);
  const createToken = createRustWordBoundaryToken;
  return {
    syntax: [...plain, braced],
    preflight: outsideCharClass,
    tokenizer(scanner) {
      const start = scanner.mark();
      if (scanner.matchString(open)) {
        if (scanner.matchOneOf(closedKinds))
          return { syntax: braced, isComplete: true, createToken };
        if (!scanner.string.includes("}", scanner.position)) {
          scanner.reset(scanner.stringLength);
          return { syntax: braced, isComplete: false, createToken };
        }
        // A plain boundary, and braces that are for others to judge.
        scanner.reset(start);
      }
      const syntax = matchLongestTemplate(scanner, plain);
      return syntax && { syntax, isComplete: true, createToken };
    },
  };
}

function createRustWordBoundaryToken(context: TokenContext): TokenResult<MetaToken> {
  const kind = getSlotText(context);
  return createWordBoundaryToken(context, {
    ...(kind !== undefined && isBoundaryKind(kind) && { matches: kind }),
    error: context.isComplete
      ? undefined
      : ParserErrorCode.RUST_WORD_BOUNDARY_CLOSING_BRACE_MISSING,
  });
}
