/*
 * Drives the queue through edits with an engine that answers by hand, and checks what is run, in
 * which order, with what patience, and when results are told. A test calls `update`, which starts
 * the first run before it returns if the queue is at rest. `finish` then settles the latest run
 * and gives the queue time to ask for the next one. An overtaken run holds up the queue until it
 * is answered too, so answers have to be listed in the order of the runs, not of the results that
 * survive.
 */
import type { TestString } from "@sievelab/schemas";
import type { WorkerRunOutcome } from "@sievelab/worker-client";
import { expect, test } from "vitest";
import {
  EngineErrorCode,
  MatchResult,
  type MatchRunData,
  type MatchRunner,
} from "../../../engines/index.ts";
import type { MatchRunConfiguration } from "./test-string-match.ts";
import { TestStringMatchQueue } from "./test-string-match-queue.ts";

const configuration: MatchRunConfiguration = {
  regex: "x",
  flavor: "pcre2",
  flags: "g",
  delimiter: "/",
  error: null,
  maxExecutionTime: 2000,
  calculateRegexSteps: true,
};

function createTestStrings(texts: Record<string, string>): TestString[] {
  // The order of the keys is the order in which the queue takes the test strings that are not
  // selected.
  return Object.entries(texts).map(([key, value]) => ({ key, value, name: null, disabled: false }));
}

/**
 * One group for each match: `found(2)` has the group offsets 0, 1, 2. The default time of 1 is
 * below the queue's limit of 3 milliseconds and counts as quick.
 */
function found(matchCount: number, time = 1): WorkerRunOutcome<MatchRunData> {
  const packedMatchResult = {
    offsets: new Int32Array(2 * matchCount),
    matchGroupOffsets: Uint32Array.from({ length: matchCount + 1 }, (_, match) => match),
    groupNums: new Uint32Array(matchCount),
  };
  const result = new MatchResult(packedMatchResult, "");
  const data = { result, time, steps: 1, debugTrace: null };
  return { status: "success", data };
}

const timeout: WorkerRunOutcome<never> = { status: "timeout" };
const fatal: WorkerRunOutcome<never> = { status: "fatal-error", phase: "init", error: "" };

/** A queue over an engine that answers when it is told to. */
function startQueue() {
  const runs: string[] = [];
  const patience: (number | undefined)[] = [];
  const signals: AbortSignal[] = [];
  const keys = ["a", "b", "c"];
  /** What the last report left without a result. */
  let awaited = keys;
  const reports: string[][] = [];
  let answer: (result: WorkerRunOutcome<MatchRunData>) => void = () => {};
  const runner: MatchRunner = {
    // Logs before it answers, so a run shows up in the lists even if it is never settled. An
    // aborted signal does not settle it here.
    runMatch({ testString }, { patienceMs, signal }) {
      runs.push(testString);
      signals.push(signal);
      patience.push(patienceMs);
      return new Promise((resolve) => {
        answer = resolve;
      });
    },
    dispose: () => answer({ status: "aborted" }),
  };
  const queue = new TestStringMatchQueue(() => {
    // The filter has to come before `awaited` is renewed, or a report would never name a key.
    reports.push(awaited.filter((key) => queue.get(key)?.lookup));
    awaited = keys.filter((key) => !queue.get(key)?.lookup);
  }, runner);
  return {
    queue,
    runs,
    patience,
    signals,
    reports,
    // A key that is gone reads as undefined, which `toEqual` treats like a missing one.
    readStatuses: () => Object.fromEntries(keys.map((key) => [key, queue.get(key)?.status])),
    async finish(...results: WorkerRunOutcome<MatchRunData>[]) {
      for (const result of results) {
        answer(result);
        // A whole task has to pass, as the queue goes through several promises before its next
        // call replaces `answer`.
        await new Promise((resolve) => setTimeout(resolve));
      }
    },
  };
}

test("the selected test string runs first, then the others in their order", async () => {
  const { queue, runs, reports, readStatuses, finish } = startQueue();
  queue.update(createTestStrings({ a: "1", b: "2", c: "3" }), configuration, "b");
  await finish(found(1), timeout, found(0));
  expect(runs).toEqual(["2", "1", "3"]);
  // The selected "b" is told of alone at once; "a" and "c" share the report at the end of the
  // queue.
  expect(reports).toEqual([["b"], ["a", "c"]]);
  expect(readStatuses()).toEqual({ a: "error", b: "success", c: "success" });
});

test("typing while a run lasts costs one further run, of the last text", async () => {
  const { queue, runs, reports, finish } = startQueue();
  for (const text of ["t", "te", "tex", "text"]) {
    queue.update(createTestStrings({ a: text, b: "other" }), configuration, "a");
  }
  // The first answer belongs to "t", whose entry was replaced, so it is dropped without a report.
  await finish(found(1), found(2), found(3));
  expect(runs).toEqual(["t", "text", "other"]);
  expect(reports).toEqual([["a"], ["b"]]);
});

test("a run is given up once an edit has overtaken it, but not for another test string", () => {
  const { queue, signals } = startQueue();
  const isGivenUp = (texts: Record<string, string>) => {
    queue.update(createTestStrings(texts), configuration, "a");
    return signals[0]?.aborted;
  };
  expect(isGivenUp({ a: "1", b: "2" })).toBe(false);
  expect(isGivenUp({ a: "1", b: "other" })).toBe(false);
  expect(isGivenUp({ a: "text", b: "other" })).toBe(true);
});

test("what is unchanged is not run again, and what is gone is not reported", async () => {
  const { queue, runs, readStatuses, finish } = startQueue();
  queue.update(createTestStrings({ a: "1", b: "2" }), configuration, "a");
  await finish(found(1));
  // The copy has another identity but the same content: the entries are compared anew, and "a"
  // keeps its result.
  queue.update(createTestStrings({ a: "1" }), { ...configuration }, "a");
  await finish(found(1));
  expect(runs).toEqual(["1", "2"]);
  expect(readStatuses()).toEqual({ a: "success", b: undefined });
});

test("a pattern with errors is not run, and an empty one leaves nothing to tell", async () => {
  const { queue, runs, readStatuses } = startQueue();
  const testStrings = createTestStrings({ a: "1", b: "2" });
  queue.update(testStrings, { ...configuration, error: EngineErrorCode.PATTERN_ERROR }, "a");
  expect(readStatuses()).toEqual({ a: "error", b: "error" });
  queue.update(testStrings, { ...configuration, regex: "" }, "a");
  expect(readStatuses()).toEqual({ a: "idle", b: "idle" });
  expect(runs).toEqual([]);
});

test("an engine that does not start fails every test string, until something changes", async () => {
  const { queue, runs, readStatuses, finish } = startQueue();
  queue.update(createTestStrings({ a: "1", b: "2" }), configuration, "a");
  await finish(fatal);
  expect(runs).toEqual(["1"]);
  expect(readStatuses()).toEqual({ a: "error", b: "error" });
  queue.update(createTestStrings({ a: "1", b: "3" }), configuration, "a");
  await finish(found(1));
  // Only "b" has a new text; "a" keeps the error it was given.
  expect([runs, readStatuses()]).toEqual([["1", "3"], { a: "error", b: "success" }]);
});

test("nothing is reported after the end", async () => {
  const { queue, reports, finish } = startQueue();
  queue.update(createTestStrings({ a: "1", b: "2" }), configuration, "a");
  queue.dispose();
  await finish(found(1));
  expect(reports).toEqual([]);
});

test("the page stands still only for the selected test string, and only after quick runs", async () => {
  const { queue, patience, finish } = startQueue();
  for (const [text, result] of Object.entries({ t: found(1), te: found(1, 50), tex: timeout })) {
    queue.update(createTestStrings({ a: text }), configuration, "a");
    await finish(result);
  }
  queue.update(createTestStrings({ a: "text", b: "other" }), configuration, "a");
  await finish(found(1));
  queue.update(createTestStrings({ a: "texts", b: "others" }), configuration, "a");
  // The first answer goes to "other", which was overtaken while it ran. "texts" may then be waited
  // for again, since "text" took 1 millisecond.
  await finish(found(1), found(1), found(1));
  expect(patience.map(Boolean)).toEqual([true, true, false, false, false, true, false]);
});
