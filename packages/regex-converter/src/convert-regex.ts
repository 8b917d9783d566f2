import {
  getDelimiters,
  type ParseResult,
  type ParserOptions,
  parseRegex,
  type RegexFlavor,
} from "@sievelab/regex-parser";
import { type ConvertedPattern, convertPattern } from "./convert-pattern.ts";
import { findUnsupportedFlag } from "./flags.ts";
import { code, createIssue, message, warning } from "./messages.ts";
import type {
  ConversionChange,
  ConversionIssue,
  ConversionResult,
  ConversionSource,
  ConversionStatus,
  ConversionTarget,
  PatternConversion,
} from "./records.ts";
import { convertReplacement } from "./replacement/convert-replacement.ts";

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
  const delimiter = chooseDelimiter(target.targetFlavor, target.targetDelimiter ?? sourceDelimiter);
  const options: ParserOptions = {
    flavor: target.targetFlavor,
    flags: "",
    delimiter,
    featureFlags,
  };
  const converted = convertPattern(sourceParse, options, source.mode ?? "loose");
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
    changes: [
      ...describeSettingChange("flags", flags, converted.flags),
      ...describeSettingChange("delimiter", sourceDelimiter, delimiter),
      ...converted.changes,
    ],
    ...judgePattern(sourceParse, converted),
    status: "compatible",
    sourceParse,
    targetParse: converted.parse,
    captures: converted.captures,
  };
  pattern.status = getPatternStatus(pattern, converted);
  return {
    pattern,
    ...(source.replacement !== undefined && {
      replacement: convertReplacement(source.replacement, pattern),
    }),
  };
}

/** The wanted delimiter, if the flavour has it, else the flavour's first one. */
function chooseDelimiter(flavor: RegexFlavor, wanted: string | undefined): string | undefined {
  const delimiters = getDelimiters(flavor);
  return wanted === undefined || delimiters.includes(wanted) ? wanted : delimiters[0];
}

function describeSettingChange(
  kind: "flags" | "delimiter",
  source: string | undefined,
  target: string | undefined,
): ConversionChange[] {
  if (source === undefined || target === undefined || source === target) return [];
  const reason =
    kind === "flags"
      ? message("The target flavor requires a different global flag configuration.")
      : message("The target pattern uses a different delimiter.");
  const nothing = { before: [], after: [] };
  return [{ kind, source, target, reason, tokens: nothing, owned: nothing }];
}

/** Adds what concerns the whole pattern to what the rules have found. */
function judgePattern(
  source: ParseResult,
  { parse, issues, warnings }: ConvertedPattern,
): { issues: ConversionIssue[]; warnings: ConversionIssue[] } {
  const [from, to] = [source.state.env.flavor, parse.state.env.flavor];
  const flag = from === to ? undefined : findUnsupportedFlag(source.state.flags.initial, from);
  const flagIssue =
    flag === undefined
      ? []
      : [
          createIssue(
            "unsupported-source-flag",
            message(
              "The converter cannot preserve the behavior of the source flag {1} in the target flavor.",
              code(flag),
            ),
          ),
        ];
  const all = [...flagIssue, ...issues];
  const isExplained = all.some((issue) => issue.code !== "conversion-cycle");
  return {
    issues: parse.patternError && !isExplained ? [...all, createInvalidIssue(parse)] : all,
    warnings: from === to ? warnings : [...listFlavorWarnings(source, to), ...warnings],
  };
}

function createInvalidIssue({ tokens }: ParseResult): ConversionIssue {
  const faulty = tokens.find(({ error }) => error !== undefined);
  if (!faulty) return createIssue("target-pattern-invalid", message("Target pattern is invalid."));
  return {
    ...createIssue(
      "target-pattern-invalid",
      message("Target pattern is invalid near {1}.", code(faulty.string, faulty)),
      faulty.position,
    ),
    parserError: faulty.error,
  };
}

function listFlavorWarnings({ tokens, state }: ParseResult, target: RegexFlavor) {
  const source = state.env.flavor;
  const hasFlag = (flag: string) =>
    tokens.some(({ stateData }) => stateData.flags.current.includes(flag));
  const isCaseless = hasFlag("i");
  const isRestricted =
    source === "pcre2" &&
    tokens.some(({ stateData: { flags } }) =>
      ["i", "r"].every((flag) => flags.current.includes(flag)),
    );
  const hasAlternatives = tokens.some(
    (token) => token.type === "alternator" && !token.invisible && token.kind !== "char-class-quote",
  );
  const isPosix = (flavor: RegexFlavor) => flavor === "posix_ere" || flavor === "posix_bre";
  return [
    ...(isRestricted ? [warning("restricted-caseless-semantics")] : []),
    ...(hasAlternatives && isPosix(source) !== isPosix(target)
      ? [warning("posix-disambiguation-semantics")]
      : []),
    ...(isCaseless && !isRestricted ? [warning("case-folding-semantics")] : []),
  ];
}

function getPatternStatus(
  { issues, changes, targetParse }: PatternConversion,
  { isApproximate }: ConvertedPattern,
): ConversionStatus {
  const isBroken = issues.some((issue) => issue.code !== "conversion-cycle");
  if (isBroken || targetParse.patternError) return "incompatible";
  if (isApproximate || issues.length > 0) return "best-effort";
  return changes.length > 0 ? "converted" : "compatible";
}
