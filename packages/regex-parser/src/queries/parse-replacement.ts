import { type ParseResult, parseSubstitution } from "../parse.ts";
import { createSubstitutionParserOptions } from "./substitution-options.ts";

/** Parses a replacement text against the groups of its pattern, and under the pattern's settings. */
export function parseReplacement(text: string, { state }: ParseResult): ParseResult {
  const { env, flags, status, tables } = state;
  const options = createSubstitutionParserOptions({
    flavor: env.flavor,
    flags: flags.initial.join(""),
    featureFlags: { [env.flavor]: env.featureFlags },
    captureGroupCount: status.captureGroupCount,
    subpatternNames: tables.subpatternNames,
    subpatternByNumber: tables.subpatternByNumber,
  });
  const { decomposeQuotedLiterals } = env;
  return parseSubstitution(text, { ...options, decomposeQuotedLiterals });
}
