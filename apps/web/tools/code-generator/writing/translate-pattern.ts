import {
  type ConversionMode,
  convertRegex,
  type PatternConversion,
} from "@sievelab/regex-converter";
import { PARSER_FEATURE_FLAGS } from "../../../engines/index.ts";
import type { PatternReader, PatternSource } from "../code-language.ts";

/** Writes the pattern for its reader, who may be the flavour's own engine and then gets it as it was typed. */
export function translatePattern(
  { regex, flags, delimiter, flavor }: PatternSource,
  { flavor: targetFlavor, isRead, asciiFlag }: PatternReader,
  mode: ConversionMode,
): PatternConversion {
  const source = { regex, flags, sourceFlavor: flavor, sourceDelimiter: delimiter, mode };
  const isOwn = flavor === targetFlavor && !isRead;
  const convert = (targetFlags?: string) =>
    convertRegex(
      { ...source, featureFlags: PARSER_FEATURE_FLAGS },
      { targetFlavor, targetDelimiter: isOwn ? delimiter : null, targetFlags, isRead },
    ).pattern;
  const conversion = convert();
  if (isOwn || !asciiFlag || conversion.warnings.length === 0) return conversion;
  const closer = convert(asciiFlag);
  return closer.warnings.length < conversion.warnings.length ? closer : conversion;
}
