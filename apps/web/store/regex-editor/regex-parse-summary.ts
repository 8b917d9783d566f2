import type { GroupTable, ParseResult, ParserOptions } from "@sievelab/regex-parser";
import type { RegexData } from "@sievelab/schemas";

/** What the store keeps of a parse: plain copies, no tokens. */
export interface RegexParseSummary extends RegexData {
  captureGroupCount: number;
  /** The pattern has at least one error. */
  patternError: boolean;
  /** Numbers of the groups that stand inside a DEFINE group. */
  definedSubpatterns: number[];
  /** In order of appearance. */
  subpatternNames: string[];
  subpatternByName: Record<string, number>;
  subpatternByNumber: GroupTable;
}

/** Copies what the store keeps out of a parse that ran with these options. */
export function toRegexParseSummary(
  { source, state }: ParseResult,
  { flags, flavor }: Pick<ParserOptions, "flags" | "flavor">,
): RegexParseSummary {
  const { env, status, tables } = state;
  return {
    regex: source,
    delimiter: env.delimiter,
    flags,
    flavor,
    captureGroupCount: status.captureGroupCount,
    patternError: status.patternError,
    definedSubpatterns: [...tables.definedSubpatterns],
    subpatternNames: [...tables.subpatternNames],
    // Not by assignment: that would lose a group named "__proto__".
    subpatternByName: Object.fromEntries(tables.subpatternByName),
    // By its own keys: they may be as far apart as 1 and 2147483647.
    subpatternByNumber: { ...tables.subpatternByNumber },
  };
}
