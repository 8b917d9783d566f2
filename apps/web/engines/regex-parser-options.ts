import type { ParserOptions } from "@sievelab/regex-parser";
import { PARSER_FEATURE_FLAGS } from "./flavor-registry.ts";

type RegexConfiguration = Required<Pick<ParserOptions, "flavor" | "flags" | "delimiter">>;

let last: ParserOptions | undefined;

/**
 * How the pages read a pattern. The same values give the same record, by which the parser knows a
 * pattern that it has just parsed: what tells of it need not parse it again.
 */
export function getRegexParserOptions({
  flavor,
  flags,
  delimiter,
}: RegexConfiguration): ParserOptions {
  if (last?.flavor !== flavor || last.flags !== flags || last.delimiter !== delimiter) {
    last = {
      flavor,
      flags,
      delimiter,
      featureFlags: PARSER_FEATURE_FLAGS,
      invalidFlagsBehavior: "sanitize",
    };
  }
  return last;
}
