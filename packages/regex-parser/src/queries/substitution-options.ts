import type { FeatureFlagsByFlavor, RegexFlavor } from "../frame/flavors.ts";
import type { ParserOptions, ParserTables } from "../frame/state.ts";

/** What a replacement text is parsed against: the groups of the pattern that it belongs to. */
export interface SubstitutionContext {
  flavor: RegexFlavor;
  flags: string;
  featureFlags?: FeatureFlagsByFlavor;
  captureGroupCount: number;
  subpatternNames: ParserTables["subpatternNames"];
  subpatternByNumber: ParserTables["subpatternByNumber"];
}

/** Options that parse a replacement text against the groups of its pattern. */
export function createSubstitutionParserOptions(context: SubstitutionContext): ParserOptions {
  const { flavor, flags, featureFlags } = context;
  const { captureGroupCount, subpatternNames, subpatternByNumber } = context;
  return {
    flavor,
    // Free spacing is for patterns: no engine leaves out the spaces of a replacement.
    flags: flags.replaceAll("x", ""),
    featureFlags,
    // Only Rust's replacements are read as what stands between quotes.
    delimiter: flavor === "rust" ? '"' : "",
    invalidFlagsBehavior: "sanitize",
    overrideState: {
      tables: { subpatternNames, subpatternByNumber },
      status: { captureGroupCount },
    },
  };
}
