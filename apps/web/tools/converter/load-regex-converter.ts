import type { ConversionSource } from "@sievelab/regex-converter";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { getFlavorInfo, PARSER_FEATURE_FLAGS } from "../../engines/index.ts";

export type RegexConverter = Awaited<ReturnType<typeof loadRegexConverter>>;

/** Fetches the converter, which then reads patterns as the pages do. */
export async function loadRegexConverter() {
  const { convertRegex, convertReplacement } = await import("@sievelab/regex-converter");
  return {
    convertRegex: (source: ConversionSource, targetFlavor: RegexFlavor) =>
      convertRegex(
        { ...source, featureFlags: PARSER_FEATURE_FLAGS },
        { targetFlavor, targetDelimiter: chooseDelimiter(source, targetFlavor) },
      ),
    convertReplacement,
  };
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
