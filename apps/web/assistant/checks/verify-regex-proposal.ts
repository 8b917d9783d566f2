/*
 * Tries a candidate regex in the local match and substitution engines against a snapshot of
 * examples. The parser goes first, so a candidate with a syntax error ends before an engine runner
 * exists; then the unit tests run one by one, and after them the test strings. The steps fill one
 * shared check record, which keeps what was counted up to the first run that did not succeed. An
 * abort by the caller rejects, while a deadline or an engine error ends up in the record's status.
 */
import { parseRegex, parseReplacement } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import {
  createMatchRunner,
  createSubstRunner,
  EngineErrorCode,
  type FailedRun,
  getEngineErrorMessage,
  getRegexParserOptions,
  getRunError,
  type MatchRunner,
  normalizeFlags,
  type SubstRunner,
} from "../../engines/index.ts";
import { runUnitTest } from "../../unit-tests/index.ts";
import type { RegexCandidate, RegexMode } from "../state/assistant-records.ts";
import type { RegexCheckSnapshot, RegexProposalCheck } from "./check-records.ts";

/** How long all runs together may take, in milliseconds, and how long a single one. */
const CHECK_LIMIT = 10_000;
const RUN_LIMIT = 2000;

type CountKind = RegexProposalCheck["testStrings"]["kind"];

/**
 * Unit tests share the kind of plain matching because neither has a template, so countResults
 * counts matches for both.
 */
const countKinds: Record<RegexMode, CountKind> = {
  match: "matches",
  "unit-tests": "matches",
  substitution: "replacements",
  extraction: "extractions",
};

interface ProposalToCheck {
  candidate: RegexCandidate;
  snapshot: RegexCheckSnapshot;
  signal: AbortSignal;
}

/**
 * Tries a proposed pattern on the user's own unit tests and test strings. What goes wrong stands in the
 * result; only a check that is given up rejects.
 */
export async function verifyRegexProposal(proposal: ProposalToCheck): Promise<RegexProposalCheck> {
  const { candidate, snapshot, signal } = proposal;
  const texts = getCheckableTexts(snapshot);
  const check: RegexProposalCheck = {
    status: "complete",
    tests: { passed: 0, failed: 0, total: snapshot.tests.length, failures: [] },
    testStrings: {
      kind: countKinds[candidate.operation],
      checked: 0,
      total: texts.length,
      results: [],
    },
    error: null,
  };
  // Stands before the runners are created, so this early return has nothing to dispose of.
  const error = findSyntaxError(candidate);
  if (error) return { ...check, status: "invalid", error };

  const deadline = AbortSignal.timeout(CHECK_LIMIT);
  const runners = { match: createMatchRunner(), subst: createSubstRunner() };
  // The snapshot can shorten a single run but not lengthen it: 500 ms stays 500, while 5000 ms
  // becomes 2000.
  const options = {
    signal: AbortSignal.any([signal, deadline]),
    timeoutMs: Math.min(snapshot.timeoutMs, RUN_LIMIT),
  };
  try {
    await runExamples({ candidate, snapshot, texts, check, runners, options });
  } catch {
    // Runs that fail in an orderly way are recorded by endCheck without throwing; only an
    // exception lands here, and the counts gathered so far stay.
    check.status = "error";
    check.error = t("The regex engine could not complete the local check.");
  } finally {
    runners.match.dispose();
    runners.subst.dispose();
  }
  // Comes after the disposal, so a caller's abort rejects without leaving the runners behind.
  signal.throwIfAborted();
  // The deadline reaches the runs through the same combined signal as the caller's abort, so
  // endCheck notes it as cancelled; here it becomes a timeout. A check that completed just before
  // the deadline passed stays complete.
  if (deadline.aborted && check.status !== "complete") {
    check.status = "timeout";
    check.error = t("The local regex check reached its time limit.");
  }
  return check;
}

/** The test strings that have something to look at. */
function getCheckableTexts({ testStrings }: RegexCheckSnapshot) {
  // The index counts skipped strings too: if the first is disabled, an unnamed second one is still
  // called Input 2.
  return testStrings.flatMap(({ key, name, value, disabled }, index) =>
    disabled || !value ? [] : [{ key, name: name || t("Input {1}", index + 1), value }],
  );
}

/**
 * Null means that there is no template and matches are counted. Callers compare with null, because
 * an empty string is still a template.
 */
const getTemplate = ({ operation, substitution, extraction }: RegexCandidate) =>
  ({ match: null, "unit-tests": null, substitution, extraction })[operation];

function findSyntaxError(candidate: RegexCandidate): string | null {
  const { regex, flags, flavor } = candidate;
  const pattern = parseRegex(regex, getRegexParserOptions(candidate));
  // Flags have to be in normalized form already; whatever normalizeFlags would change is refused
  // instead of being corrected silently.
  if (regex === "" || pattern.patternError || normalizeFlags(flavor, flags) !== flags) {
    return t("The proposed regex is empty or has invalid syntax or flags.");
  }
  const template = getTemplate(candidate);
  if (template === null) return null;
  return parseReplacement(template, pattern).patternError
    ? t("The proposed replacement template has invalid syntax.")
    : null;
}

interface ExampleRun {
  candidate: RegexCandidate;
  snapshot: RegexCheckSnapshot;
  texts: ReturnType<typeof getCheckableTexts>;
  /** Takes the results; the first run that fails ends it. */
  check: RegexProposalCheck;
  runners: { match: MatchRunner; subst: SubstRunner };
  options: { signal: AbortSignal; timeoutMs: number };
}

async function runExamples(run: ExampleRun): Promise<void> {
  const { candidate, snapshot, texts, check, runners, options } = run;
  // The subpattern table comes from the parser and is the same for all tests, so it is built once
  // before the loop.
  const { state } = parseRegex(candidate.regex, getRegexParserOptions(candidate));
  const regex = { ...candidate, subpatternByNumber: state.tables.subpatternByNumber };
  for (const [index, test] of snapshot.tests.entries()) {
    const outcome = await runUnitTest(test, regex, runners.match, options);
    if (outcome.status !== "success") {
      return endCheck(check, outcome, test.description || t("Unit test {1}", index + 1));
    }
    // A test that is not met is still a successful run, with the reason in its data. It is counted
    // and the loop goes on, whereas a run without success ends the whole check above.
    const { error } = outcome.data;
    if (error === null) check.tests.passed += 1;
    else {
      check.tests.failed += 1;
      check.tests.failures.push({ key: test.key, reason: error });
    }
  }
  for (const [index, { key, name, value }] of texts.entries()) {
    const outcome = await countResults(run, value);
    if (outcome.status !== "success") return endCheck(check, outcome, name);
    check.testStrings.checked += 1;
    // This index is the place among the strings that were run, so it can be lower than the number
    // in the name.
    check.testStrings.results.push({ index: index + 1, count: outcome.data, key, name });
  }
}

/** Counts the matches in a text, or what the template puts in their place. */
async function countResults({ candidate, runners, options }: ExampleRun, testString: string) {
  const { regex, flags, delimiter, flavor, operation } = candidate;
  const payload = { regex, flags, delimiter, testString };
  const template = getTemplate(candidate);
  if (template === null) {
    const workerOptions = { flavor, isDebugging: false, calculateSteps: false };
    const outcome = await runners.match.runMatch(payload, { ...options, workerOptions });
    if (outcome.status !== "success") return outcome;
    return { status: outcome.status, data: outcome.data.result.matchCount };
  }
  // Substitution and extraction share this runner and the same payload; extractionMode alone tells
  // them apart.
  const outcome = await runners.subst.runSubst(
    { ...payload, substString: template },
    { ...options, workerOptions: { flavor, extractionMode: operation === "extraction" } },
  );
  if (outcome.status !== "success") return outcome;
  return { status: outcome.status, data: outcome.data.replacements };
}

const statusByError = new Map<unknown, RegexProposalCheck["status"]>([
  [EngineErrorCode.TIMEOUT_ERROR, "timeout"],
  [EngineErrorCode.PATTERN_ERROR, "invalid"],
]);

function endCheck(
  check: RegexProposalCheck,
  outcome: FailedRun | { status: "aborted" },
  label: string,
): void {
  // An abort brings no engine error to describe, so error stays null; verifyRegexProposal then
  // rejects or turns the status into a timeout.
  if (outcome.status === "aborted") {
    check.status = "cancelled";
    return;
  }
  const error = getRunError(outcome);
  check.status = statusByError.get(error) ?? "error";
  check.error = `${label}: ${getEngineErrorMessage(error)}`;
}
