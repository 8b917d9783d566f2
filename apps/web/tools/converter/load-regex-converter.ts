import type { ConversionResult, ConversionSource } from "@sievelab/regex-converter";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { getFlavorInfo, PARSER_FEATURE_FLAGS } from "../../engines/index.ts";

export type ConvertRegex = (source: ConversionSource, target: RegexFlavor) => ConversionResult;

/** Fetches the converter, which then reads patterns as the pages do. */
export async function loadRegexConverter(): Promise<ConvertRegex> {
  const { convertRegex } = await import("@sievelab/regex-converter");
  return (source, targetFlavor) =>
    convertRegex(
      { ...source, featureFlags: PARSER_FEATURE_FLAGS },
      { targetFlavor, targetDelimiter: chooseDelimiter(source, targetFlavor) },
    );
}

/** The usual delimiter of one flavour becomes that of the other, though both may know the first one. */
function chooseDelimiter(
  { sourceFlavor, sourceDelimiter }: ConversionSource,
  targetFlavor: RegexFlavor,
): string | undefined {
  const [usual] = getFlavorInfo(sourceFlavor).delimiters;
  // JavaScript's quotes make strings, which lose the backslashes that the quotes of others keep.
  const becomesString = targetFlavor === "javascript" && sourceFlavor !== "javascript";
  return sourceDelimiter === usual || becomesString
    ? getFlavorInfo(targetFlavor).delimiters[0]
    : sourceDelimiter;
}
