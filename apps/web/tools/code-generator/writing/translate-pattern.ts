import {
  type ConversionMode,
  convertRegex,
  type PatternConversion,
} from "@sievelab/regex-converter";
import { PARSER_FEATURE_FLAGS } from "../../../engines/index.ts";
import type { PatternReader, PatternSource } from "../code-language.ts";
import { leaveAscii } from "./flags.ts";
import { listClasses } from "./wide-classes.ts";

/** Writes the pattern for its reader, who may be the flavour's own engine and then gets it as it was typed. */
export function translatePattern(
  { regex, flags, delimiter, flavor }: PatternSource,
  { flavor: targetFlavor, featureFlags, asciiFlag, unicodeFlag, ownFlag, ...reader }: PatternReader,
  mode: ConversionMode,
  texts: readonly string[] = [],
): PatternConversion {
  const source = { regex, flags, sourceFlavor: flavor, sourceDelimiter: delimiter, mode };
  const features = featureFlags
    ? { ...PARSER_FEATURE_FLAGS, [targetFlavor]: featureFlags }
    : PARSER_FEATURE_FLAGS;
  const isOwn = flavor === targetFlavor && !reader.isRead;
  const reading = {
    ...reader,
    targetFlavor,
    targetDelimiter: isOwn ? delimiter : null,
    hasPlainEnds: !texts.some((text) => /[\n\r\x85\u2028\u2029]$/.test(text)),
  };
  const convert = (targetFlag?: string) =>
    convertRegex({ ...source, featureFlags: features }, { ...reading, targetFlag }).pattern;
  let conversion = convert(ownFlag);
  const isUnicode = conversion.target.flags.includes("u");
  const isWide = leaveAscii(texts);
  const hasWideClasses = listClasses(conversion.sourceParse).some((token) => token.matchesUnicode);
  // Most programs will meet letters beyond ASCII, but only a "u" is short enough to stand there before they come.
  const isWanted = hasWideClasses && (isWide || unicodeFlag === "u");
  const closerFlag = isWanted && unicodeFlag ? unicodeFlag : isWide && asciiFlag;
  if (!isOwn && closerFlag && !isUnicode && conversion.warnings.length > 0) {
    const closer = convert(closerFlag);
    const gain = conversion.warnings.length - closer.warnings.length;
    // Classes that both go beyond ASCII differ in less than their warnings tell.
    const isCloser = closerFlag === unicodeFlag ? gain >= 0 : gain > 0;
    if (isCloser && closer.issues.length <= conversion.issues.length) conversion = closer;
  }
  if (!ownFlag) return conversion;
  const { target } = conversion;
  return { ...conversion, target: { ...target, flags: target.flags.replace(ownFlag, "") } };
}
