/*
 * Parses the source pattern, has convertPattern rewrite that parse for the target, and joins the
 * changes with the verdict of judgePattern. The data fixes the order: the verdict needs to know
 * whether anything changed, and the replacement comes last because convertReplacement takes the
 * finished pattern conversion.
 */
import {
  getDelimiters,
  type ParserOptions,
  parseRegex,
  type RegexFlavor,
} from "@sievelab/regex-parser";
import { convertPattern } from "./convert-pattern.ts";
import { judgePattern } from "./judge-pattern.ts";
import { message } from "./messages.ts";
import type {
  ConversionChange,
  ConversionResult,
  ConversionSource,
  ConversionTarget,
  PatternConversion,
} from "./records.ts";
import { convertReplacement } from "./replacement/convert-replacement.ts";

/** What no pattern holds, so that nothing ends it. */
const NO_DELIMITER = "\0";

/**
 * Translates a pattern, and its replacement, from one flavour into another one.
 *
 * It runs to its end at once, and reports what is wrong with the pattern instead of throwing.
 */
export function convertRegex(source: ConversionSource, target: ConversionTarget): ConversionResult {
  const { regex, flags, sourceFlavor, sourceDelimiter, featureFlags } = source;
  const sourceParse = parseRegex(regex, {
    flavor: sourceFlavor,
    flags,
    delimiter: sourceDelimiter,
    featureFlags,
    decomposeQuotedLiterals: true,
    invalidFlagsBehavior: "sanitize",
  });
  // Only undefined falls back to the delimiter of the source; null gets past this default and asks
  // for a target without one.
  const { targetDelimiter = sourceDelimiter } = target;
  const delimiter =
    targetDelimiter === null ? NO_DELIMITER : chooseDelimiter(target.targetFlavor, targetDelimiter);
  // The flags are empty here; those of the result come from what convertPattern returns.
  const options: ParserOptions = {
    flavor: target.targetFlavor,
    flags: "",
    delimiter,
    featureFlags,
  };
  const converted = convertPattern(sourceParse, options, source.mode ?? "loose", target);
  // Settings count as changes too, so a pattern whose text stays the same still reaches
  // judgePattern as changed when its flags go from "i" to "iu".
  const changes = [
    ...describeSettingChange("flags", flags, converted.flags),
    ...describeSettingChange("delimiter", sourceDelimiter, delimiter),
    ...converted.changes,
  ];
  const pattern: PatternConversion = {
    source: {
      flavor: sourceFlavor,
      regex,
      flags,
      ...(sourceDelimiter !== undefined && { delimiter: sourceDelimiter }),
    },
    target: {
      flavor: target.targetFlavor,
      regex: converted.parse.source,
      flags: converted.flags,
      ...(delimiter !== undefined && { delimiter }),
    },
    changes,
    ...judgePattern(sourceParse, converted, changes.length > 0),
    sourceParse,
    targetParse: converted.parse,
    captures: converted.captures,
  };
  return {
    pattern,
    ...(source.replacement !== undefined && {
      replacement: convertReplacement(source.replacement, pattern),
    }),
  };
}

/** The wanted delimiter, if the flavour has it, else the flavour's first one. */
function chooseDelimiter(flavor: RegexFlavor, wanted: string | undefined): string | undefined {
  // An undefined wish stays undefined instead of becoming the flavour's first delimiter.
  const delimiters = getDelimiters(flavor);
  return wanted === undefined || delimiters.includes(wanted) ? wanted : delimiters[0];
}

function describeSettingChange(
  kind: "flags" | "delimiter",
  source: string | undefined,
  target: string | undefined,
): ConversionChange[] {
  // Empty flags are a value like any other, so "" to "u" is reported; an undefined side leaves
  // nothing to compare.
  if (source === undefined || target === undefined || source === target) return [];
  const reason =
    kind === "flags"
      ? message("The target flavor requires a different global flag configuration.")
      : message("The target pattern uses a different delimiter.");
  // One object serves as both tokens and owned, so neither may be modified in place.
  const nothing = { before: [], after: [] };
  return [{ kind, source, target, reason, tokens: nothing, owned: nothing }];
}
