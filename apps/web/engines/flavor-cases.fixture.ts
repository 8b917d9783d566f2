/*
 * Runs inside the browser page and executes the cases with the same runners, parser switches and
 * flag rules that the engines' index exports. Each case becomes a payload, goes through a worker
 * run, and comes back as a short string in the notation of the case table. One runner serves all
 * cases of a call, one after the other, and is disposed of at the end.
 */
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import type { WorkerRunOutcome } from "@sievelab/worker-client";
import { type FlavorCase, REFUSED, type ReplacementCase, WARNED } from "./flavor-cases.ts";
import {
  createMatchRunner,
  createSubstRunner,
  getDefaultRegexConfig,
  getRunError,
  type MatchRunData,
  normalizeFlags,
  PARSER_FEATURE_FLAGS,
} from "./index.ts";
import { probeJavaScriptEngine } from "./probe-javascript-engine.ts";

/**
 * The runners ask for a signal; this one is never aborted, as its controller is not kept.
 */
const { signal } = new AbortController();

/** What a flavour finds in each case, on the way that the patterns of the editor take. */
export async function findMatches(
  flavor: RegexFlavor,
  cases: readonly (FlavorCase & { timeoutMs: number })[],
): Promise<string[]> {
  // Has to precede the first parseRegex below, because the parser's JavaScript switches depend on
  // what the host supports.
  probeJavaScriptEngine();
  const runner = createMatchRunner();
  const outcomes: string[] = [];
  for (const { timeoutMs, ...it } of cases) {
    const payload = createPayload(flavor, it);
    const { patternError } = parseRegex(payload.regex, {
      flavor,
      flags: payload.flags,
      delimiter: payload.delimiter,
      featureFlags: PARSER_FEATURE_FLAGS,
      invalidFlagsBehavior: "sanitize",
    });
    const workerOptions = { flavor, isDebugging: false, calculateSteps: true };
    const run = await runner.runMatch(payload, { signal, timeoutMs, workerOptions });
    const isRefused = run.status === "engine-error";
    // With a parser error, an engine error gives REFUSED and any other outcome gives WARNED, even
    // a timeout. Without one, the run speaks for itself, so a pattern that the engine alone
    // rejects shows the engine's own error.
    outcomes.push(patternError ? (isRefused ? REFUSED : WARNED) : describeRun(run));
  }
  runner.dispose();
  return outcomes;
}

/** What comes out of each replacement: the whole text and, when extracting, the replacements alone. */
export async function replaceMatches(
  flavor: RegexFlavor,
  cases: readonly ReplacementCase[],
): Promise<Pick<ReplacementCase, "gives" | "extracts">[]> {
  const runner = createSubstRunner();
  const run = async (it: ReplacementCase, extractionMode: boolean) => {
    const payload = { ...createPayload(flavor, it), substString: it.by };
    const workerOptions = { flavor, extractionMode };
    const result = await runner.runSubst(payload, { signal, workerOptions });
    // A failed run becomes JSON in place of the text, so the comparison shows what went wrong.
    return result.status === "success" ? result.data.result : JSON.stringify(result);
  };
  const outcomes = [];
  for (const it of cases) {
    outcomes.push({ gives: await run(it, false), extracts: await run(it, true) });
  }
  runner.dispose();
  return outcomes;
}

function createPayload(
  flavor: RegexFlavor,
  { regex, basic, flags, text }: Pick<FlavorCase, "regex" | "basic" | "flags" | "text">,
) {
  // Absent flags mean the flavour's defaults, whereas "" is kept as no flags at all. Given flags
  // are normalized first, which drops those that the flavour lacks.
  const defaults = getDefaultRegexConfig(flavor);
  return {
    regex: flavor === "posix_bre" ? basic! : regex,
    flags: flags === undefined ? defaults.flags : normalizeFlags(flavor, flags),
    delimiter: defaults.delimiter,
    testString: text,
  };
}

/** As the cases write it. */
function describeRun(run: WorkerRunOutcome<MatchRunData>): string {
  if (run.status === "aborted") return run.status;
  // Errors are compared as text too, so a numeric code appears as "-47" and a named one as
  // "TIMEOUT_ERROR".
  if (run.status !== "success") return String(getRunError(run));
  // The UTF-16 positions fall back to the plain ones only when undefined; null marks a group that
  // took no part and gives "-". A group from 0 to 1 named n gives "0-1:n", and capture number 0 is
  // still written, as "#0". Commas join groups and blanks join matches, so no match gives "".
  return run.data.result
    .getMatchResult()
    .map((groups) =>
      groups
        .map(({ start, end, startUtf16 = start, endUtf16 = end, groupName, captureNum, mark }) =>
          [
            startUtf16 === null ? "-" : `${startUtf16}-${endUtf16}`,
            groupName && `:${groupName}`,
            captureNum !== undefined && `#${captureNum}`,
            mark && `*${mark}`,
          ]
            .filter(Boolean)
            .join(""),
        )
        .join(),
    )
    .join(" ");
}
