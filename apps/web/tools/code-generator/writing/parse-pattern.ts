import { type ParseResult, parseRegex } from "@sievelab/regex-parser";
import { PARSER_FEATURE_FLAGS } from "../../../engines/index.ts";
import type { PatternSource } from "../code-language.ts";

/** Reads the pattern as its own flavour does, or as another one would. */
export function parsePattern(
  { regex, flags, delimiter, ...source }: PatternSource,
  flavor = source.flavor,
): ParseResult {
  return parseRegex(regex, {
    ...{ flavor, flags, delimiter, featureFlags: PARSER_FEATURE_FLAGS },
    invalidFlagsBehavior: "sanitize",
  });
}
