/*
 * Runs an answer through PCRE2 against the tests of one task and turns the outcome into a verdict:
 * passed, failed, invalid or limited. A restriction is checked first, then the tests in their
 * order, and the first failure ends the run. After a failure the whole run is tried again with one
 * more flag, to give a better hint. Errors of the engine and results that are too large leave the
 * loop as exceptions, and `explainError` makes verdicts of them.
 */
import { EngineErrorCode, MatchResult } from "@sievelab/engines";
import { getErrorText, type openEngine } from "@sievelab/engines/pcre2";
import { parseRegex } from "@sievelab/regex-parser";
import type { QuizFailure, QuizSolution, QuizVerdict } from "@sievelab/schemas";
import { EngineError } from "@sievelab/worker-client";
import type { QuizTaskDefinition, QuizTest } from "./quiz-task.ts";

/** What a failure shows of one text, and of how many, at the most. */
const LONGEST_VALUE = 500;
const MOST_VALUES = 50;

/** More than any sound answer makes of the texts of a task. */
const MOST_MATCHES = 10_000;
const LONGEST_RESULT = 100_000;

const flavor = "pcre2";

type Engine = Awaited<ReturnType<typeof openEngine>>;

/**
 * Thrown by `runTest` when a result is too large, and told as the limit `output`.
 */
class OutputLimitError extends Error {}

type JudgedTask = Omit<QuizTaskDefinition, "modelAnswer">;

/** What an answer lacks that would pass with one more flag. */
const missingFlags = {
  g: "All that is missing is the flag `g`: without it the search ends at the first match.",
  i: "All that is missing is the flag `i`: it ignores the case.",
  m: "All that is missing is the flag `m`: with it `^` and `$` stand at every line.",
  s: "All that is missing is the flag `s`: with it the dot also matches line breaks.",
};

/** Judges an answer by the tests of its task; the first one that it fails is told. */
export function judgeAnswer(engine: Engine, task: JudgedTask, answer: QuizSolution): QuizVerdict {
  const verdict = runTests(engine, task, answer);
  if (verdict.status !== "failed") return verdict;
  // Tries `g`, `i`, `m` and `s` in turn, each alone, and takes the first that makes everything
  // pass. An answer that lacks two flags therefore keeps its ordinary failure, and a failing
  // answer can cost up to five runs.
  const missing = Object.entries(missingFlags).find(
    ([flag]) =>
      !answer.flags.includes(flag) &&
      runTests(engine, task, { ...answer, flags: answer.flags + flag }).status === "passed",
  );
  return missing ? fail({ ...verdict.failure, message: missing[1] }) : verdict;
}

function runTests(
  engine: Engine,
  { restriction, tests, successMessage }: JudgedTask,
  answer: QuizSolution,
): QuizVerdict {
  if (restriction) {
    const { subject, forbidden, message } = restriction;
    const input = subject === "flags" ? answer.flags : answer.regex;
    // `forbidden` must not have the flag `g` or `y`: such a regex remembers where it stopped, and
    // the next call would start from there.
    if (forbidden.test(input)) {
      return fail({ kind: "restriction", subject, message, input, truncated: false });
    }
  }
  try {
    for (const test of tests) {
      const failure = runTest(engine, test, answer);
      if (failure) return fail(failure);
    }
  } catch (error) {
    return explainError(engine, error);
  }
  // The engine never sees the delimiters: a pattern that breaks out of them would seem shorter.
  if (parseRegex(answer.regex, { ...answer, flavor }).patternError) {
    // Comes after the tests, so a pattern that the engine refuses gets the engine's own message.
    // `/x` is fine for the engine, but not between slashes.
    return { status: "invalid", message: `The pattern cannot stand between ${answer.delimiter}` };
  }
  return { status: "passed", successMessage };
}

function fail(failure: QuizFailure): QuizVerdict {
  return { status: "failed", failure: shorten(failure) };
}

/**
 * Gives null if the answer passes the test, or else the failure with what the answer really made
 * of the text.
 */
function runTest(engine: Engine, test: QuizTest, answer: QuizSolution): QuizFailure | null {
  const { message, input } = test;
  const common = { message, input, truncated: false };
  if (test.kind === "replacement" || test.kind === "replacement-options") {
    const { result } = engine.substitute(
      { ...answer, testString: input, substString: answer.substitution },
      { flavor },
    );
    if (result.length > LONGEST_RESULT) throw new OutputLimitError();
    // A test may accept one result or any of several.
    const accepted = typeof test.expected === "string" ? [test.expected] : test.expected;
    return accepted.includes(result)
      ? null
      : ({ ...test, ...common, actual: result } as QuizFailure);
  }

  const { packedMatchResult } = engine.match(
    { ...answer, testString: input },
    { flavor, isDebugging: false, calculateSteps: false },
  );
  const result = new MatchResult(packedMatchResult, input);
  const { matchCount } = result;
  // Checked before the matches are listed. An empty pattern with `g` matches at each place of a
  // text, so 20,000 letters give 20,001 matches.
  if (matchCount > MOST_MATCHES) throw new OutputLimitError();
  const matches = result.getMatchResult();
  const texts = matches.map(([match]) => match?.content ?? "");
  switch (test.kind) {
    case "presence":
      // The comparison with 0 comes first, and its boolean is compared with `expected`.
      if (matchCount > 0 === test.expected) return null;
      return { ...test, ...common, actual: matchCount };
    case "count":
      return matchCount === test.expected ? null : { ...test, ...common, actual: matchCount };
    case "validation": {
      // A valid text must be matched from end to end: `\d{4}` finds `1234` in `12345`, which is
      // not the whole input. An invalid text must have no match at all, not even a partial one.
      const isWhole = matchCount === 1 && texts[0] === input;
      const isRight = test.expected ? isWhole : matchCount === 0;
      return isRight ? null : { ...test, ...common, actual: texts };
    }
    case "matches":
      return isSameList(texts, test.expected) ? null : { ...test, ...common, actual: texts };
    case "captures": {
      // Drops the whole match and puts the groups of all matches into one list. A group that took
      // no part counts as null, which differs from an empty text: `(a)|(b)` over `b` gives null,
      // then `b`.
      const captures = matches.flatMap(([, ...groups]) =>
        groups.map(({ isParticipating, content }) => (isParticipating ? content : null)),
      );
      return isSameList(captures, test.expected) ? null : { ...test, ...common, actual: captures };
    }
  }
}

function isSameList(a: readonly (string | null)[], b: readonly (string | null)[]): boolean {
  return a.length === b.length && a.every((value, index) => value === b[index]);
}

/** Cuts what would be too much to show. */
function shorten(failure: QuizFailure): QuizFailure {
  let truncated = false;
  const cut = (value: unknown): unknown => {
    if (Array.isArray(value)) {
      truncated ||= value.length > MOST_VALUES;
      // The entries are cut as well, so a list shows at most 50 texts of at most 500 characters.
      return value.slice(0, MOST_VALUES).map(cut);
    }
    if (typeof value !== "string" || value.length <= LONGEST_VALUE) return value;
    truncated = true;
    return value.slice(0, LONGEST_VALUE);
  };
  const shown = Object.fromEntries(
    Object.entries(failure).map(([name, value]) => [name, name === "message" ? value : cut(value)]),
  );
  return { ...shown, truncated } as QuizFailure;
}

/** What the engine's codes of a run that it gave up mean. */
const limits = new Map<string | number, "time" | "memory">([
  [EngineErrorCode.PCRE2_ERROR_MATCHLIMIT, "time"],
  [EngineErrorCode.PCRE2_ERROR_DEPTHLIMIT, "time"],
  [EngineErrorCode.PCRE2_ERROR_HEAPLIMIT, "memory"],
  [EngineErrorCode.PCRE2_ERROR_NOMEMORY, "memory"],
  [EngineErrorCode.MATCH_RESULT_MEMORY_ERROR, "memory"],
  [EngineErrorCode.ENGINE_MEMORY_ERROR, "memory"],
]);

function explainError({ module }: Engine, error: unknown): QuizVerdict {
  if (error instanceof OutputLimitError) return { status: "limited", limit: "output" };
  // Anything else is a fault of the program and not of the answer, so it goes on to the caller.
  if (!(error instanceof EngineError)) throw error;
  const { value } = error;
  const limit = limits.get(value);
  if (limit) return { status: "limited", limit };
  const text = typeof value === "number" ? getErrorText(module, value) : value;
  // Splits `missing closing parenthesis - offset: 2` into the message and 2. Without an offset the
  // whole text is the message. The offset is still a string when it is tested, so `0` is kept.
  const [, message = text, offset] = /^(.*?)(?: - offset: (\d+))?$/s.exec(text) ?? [];
  return { status: "invalid", message, ...(offset && { offset: Number(offset) }) };
}
