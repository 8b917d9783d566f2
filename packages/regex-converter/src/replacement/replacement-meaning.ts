import {
  createSubstitutionParserOptions,
  type ParseResult,
  type ParserOptions,
  type Token,
} from "@sievelab/regex-parser";
import type { CaptureMapping } from "../records.ts";
import { getLiteralCodePoint } from "../sets/token-sets.ts";

/** What a part of a replacement inserts. */
export type ReplacementMeaning =
  | { type: "literal"; text: string }
  /** What a group has captured; by the group's number in its pattern. */
  | { type: "reference"; group: number }
  /** A text that the match provides, or a change of case. */
  | { type: "insertion"; kind: Token["kind"] };

/** The options that parse a replacement for a pattern. */
export function getReplacementOptions({ state }: ParseResult): ParserOptions {
  const { env, flags, status, tables } = state;
  return {
    ...createSubstitutionParserOptions({
      flavor: env.flavor,
      flags: flags.initial.join(""),
      featureFlags: { [env.flavor]: env.featureFlags },
      captureGroupCount: status.captureGroupCount,
      subpatternNames: tables.subpatternNames,
      subpatternByNumber: tables.subpatternByNumber,
    }),
    decomposeQuotedLiterals: true,
  };
}

/** None for what is faulty, and for what only one flavour has. */
export function getMeaning(token: Token, pattern: ParseResult): ReplacementMeaning | undefined {
  if (token.error) return undefined;
  switch (token.type) {
    case "text": {
      if (token.content !== undefined) return { type: "literal", text: token.content };
      const codePoint = token.codePoint ?? token.charCode;
      return codePoint === undefined
        ? undefined
        : { type: "literal", text: String.fromCodePoint(codePoint) };
    }
    case "text-escape": {
      const codePoint = getLiteralCodePoint(token);
      return codePoint === undefined
        ? undefined
        : { type: "literal", text: String.fromCodePoint(codePoint) };
    }
    case "backreference": {
      const group = findGroup(token.reference, pattern);
      return group === undefined ? undefined : { type: "reference", group };
    }
    case "text-insertion":
    case "case-modifier":
      return { type: "insertion", kind: token.kind };
    default:
      return undefined;
  }
}

function findGroup(
  reference: number | string | undefined,
  { state: { tables } }: ParseResult,
): number | undefined {
  if (reference === undefined) return undefined;
  return tables.firstTokenBySubpattern.get(reference)?.groupNumber;
}

/** The same meaning for the target's pattern, where a group may have another number; none where the group is gone. */
export function carryOver(
  meaning: ReplacementMeaning | undefined,
  pattern: ParseResult,
  captures: ReadonlyMap<Token, CaptureMapping>,
): ReplacementMeaning | undefined {
  if (meaning?.type !== "reference") return meaning;
  const opener = pattern.state.tables.firstTokenBySubpattern.get(meaning.group);
  const mapping = opener && captures.get(opener);
  return mapping && { type: "reference", group: mapping.number };
}
