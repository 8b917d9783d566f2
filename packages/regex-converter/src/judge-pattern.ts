/*
 * Gives the final verdict on a converted pattern: merges what the rules reported with what shows
 * when source and target are seen as a whole, then derives the status from the result. Flag issues
 * come from the source's initial flags, the invalid-pattern issue from the target's parse, and
 * flavor warnings from the source's tokens. A conversion within one flavor returns early, without
 * the comparison of engines.
 */
import type { ParseResult, RegexFlavor } from "@sievelab/regex-parser";
import { listEngineDifferences } from "./analysis/engine-differences.ts";
import { differIn } from "./analysis/engine-habits.ts";
import type { ConvertedPattern } from "./convert-pattern.ts";
import { findUnsupportedFlag } from "./flags.ts";
import { code, createIssue, message, mismatchIssue, warning } from "./messages.ts";
import type { ConversionIssue, ConversionStatus, PatternConversion } from "./records.ts";

/** Adds what concerns the whole pattern to what the rules have found, and says how the conversion ended. */
export function judgePattern(
  source: ParseResult,
  converted: ConvertedPattern,
  hasChanges: boolean,
): Pick<PatternConversion, "issues" | "warnings" | "status"> {
  const { parse, choices } = converted;
  const [from, to] = [source.state.env.flavor, parse.state.env.flavor];
  const issues = [...listFlagIssues(source, to), ...converted.issues];
  // A cycle says that the repair stopped, not why the target is invalid, so a cycle alone does not
  // hold back the issue about an invalid target.
  const isExplained = issues.some((issue) => issue.code !== "conversion-cycle");
  // Boost refuses a basic pattern of which nothing is left.
  const isEmpty = to === "posix_bre" && parse.source === "" && source.source !== "";
  if ((parse.patternError || isEmpty) && !isExplained) issues.push(createInvalidIssue(parse));
  if (from === to) {
    const status = getStatus(issues, converted.isApproximate, hasChanges);
    return { issues, warnings: converted.warnings, status };
  }
  const differences = listEngineDifferences(source, parse.state, choices).map(mismatchIssue);
  // A different preference is not enough for an approximate status: it also takes an entry in
  // choices.matters. Without one, listFlavorWarnings can still warn because the source has
  // alternatives.
  const takesOtherWay = differIn("takesLongest", from, to) && choices.matters.length > 0;
  const isApproximate = converted.isApproximate || differences.length > 0 || takesOtherWay;
  return {
    issues,
    warnings: [
      ...listFlavorWarnings(source, to, takesOtherWay),
      ...converted.warnings,
      ...differences,
    ],
    status: getStatus(issues, isApproximate, hasChanges),
  };
}

function getStatus(
  issues: readonly ConversionIssue[],
  isApproximate: boolean,
  hasChanges: boolean,
): ConversionStatus {
  // The order of the checks decides. Any issue but a cycle outweighs the rest. A lone cycle falls
  // through to the next line, where issues.length is 1, and gives "best-effort" even if nothing
  // was changed.
  if (issues.some((issue) => issue.code !== "conversion-cycle")) return "incompatible";
  if (isApproximate || issues.length > 0) return "best-effort";
  return hasChanges ? "converted" : "compatible";
}

function listFlagIssues({ state }: ParseResult, target: RegexFlavor): ConversionIssue[] {
  const { flavor } = state.env;
  // The lookup gets the source's flavor and yields at most one flag, so at most one issue comes
  // out.
  const flag = flavor === target ? undefined : findUnsupportedFlag(state.flags.initial, flavor);
  if (flag === undefined) return [];
  const text = message(
    "The converter cannot preserve the behavior of the source flag {1} in the target flavor.",
    code(flag),
  );
  return [createIssue("unsupported-source-flag", text)];
}

function createInvalidIssue({ tokens }: ParseResult): ConversionIssue {
  // The first token with an error speaks for the others. There may be none, for instance when an
  // emptied basic pattern is refused, and then the message names no place.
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

function listFlavorWarnings(
  { tokens, state }: ParseResult,
  target: RegexFlavor,
  takesOtherWay: boolean,
): ConversionIssue[] {
  const source = state.env.flavor;
  // Asks for the flags in force at each token, not the initial ones, so a flag that holds for a
  // part of the pattern is enough.
  const hasFlag = (flag: string) =>
    tokens.some(({ stateData }) => stateData.flags.current.includes(flag));
  const isCaseless = hasFlag("i");
  // Both flags must be in force at the same token: "i" at one and "r" at another do not count.
  const isRestricted =
    source === "pcre2" &&
    tokens.some(({ stateData: { flags } }) =>
      ["i", "r"].every((flag) => flags.current.includes(flag)),
    );
  const hasAlternatives = tokens.some(
    (token) => token.type === "alternator" && !token.invisible && token.kind !== "char-class-quote",
  );
  // The restricted warning takes the place of the general one on case folding, so a pattern never
  // gets both.
  return [
    ...(isRestricted ? [warning("restricted-caseless-semantics")] : []),
    ...(takesOtherWay || (hasAlternatives && differIn("takesLongest", source, target))
      ? [warning("posix-disambiguation-semantics")]
      : []),
    ...(isCaseless && !isRestricted ? [warning("case-folding-semantics")] : []),
  ];
}
