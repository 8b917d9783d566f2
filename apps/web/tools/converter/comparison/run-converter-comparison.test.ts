/*
 * Runs the real conversion against a fake engine, to check how the comparison gathers, skips and
 * reports runs. The compare helper fills in a source, waits for the comparison to end and reads
 * one flavour from the last reported rows. The fake engine ignores the pattern, so match outcomes
 * depend on the test string alone.
 */
import { expect, test, vi } from "vitest";
import { MatchResult, type MatchRunner, type SubstRunner } from "../../../engines/index.ts";
import type { ConverterSource } from "../converter-source.ts";
import {
  type ConverterRow,
  type RunOutcome,
  runConverterComparison,
} from "./run-converter-comparison.ts";

/** Finds one match in every text, unless the text says that something else happens. */
const engine: MatchRunner & SubstRunner = {
  // Two ways to fail: "slow" returns a timeout, which spoils only its own run, while "broken"
  // throws, which ends the whole flavour.
  async runMatch({ testString }) {
    if (testString === "slow") return { status: "timeout" };
    if (testString === "broken") throw new Error("No worker");
    const packedMatchResult = {
      offsets: new Int32Array(2),
      matchGroupOffsets: new Uint32Array([0, 1]),
      groupNums: new Uint32Array(1),
    };
    const result = new MatchResult(packedMatchResult, testString);
    return { status: "success", data: { result, time: 1, steps: null, debugTrace: null } };
  },
  async runSubst({ substString }) {
    return { status: "success", data: { result: substString, replacements: 1, time: 1 } };
  },
  dispose() {},
};

/**
 * Each text gets its index as key and is enabled, so the runs come back in the order of the texts.
 */
async function compare(
  { texts, ...pattern }: Partial<ConverterSource> & { texts: string[] },
  signal = new AbortController().signal,
  onRows = vi.fn<(rows: readonly ConverterRow[]) => void>(),
) {
  const source: ConverterSource = {
    regex: "a",
    flags: "g",
    sourceFlavor: "pcre2",
    extractionMode: false,
    testStrings: texts.map((value, key) => ({ key: `${key}`, name: null, value, disabled: false })),
    ...pattern,
  };
  const options = { mode: "loose", timeoutMs: 100, signal, getEngine: () => engine } as const;
  await runConverterComparison(source, { ...options, onRows });
  // Every report passes all rows, so the last call holds the final state of each flavour.
  const rows = onRows.mock.lastCall![0];
  return (flavor: string) => {
    const { runs, ...row } = rows.find((found) => found.flavor === flavor)!;
    // A null replacement, which means that the source has none, reads as undefined in the
    // expectations below.
    const read = (outcome: RunOutcome<unknown> | null) => outcome?.status;
    return {
      status: row.conversion?.status,
      error: row.error,
      runs: runs.map(({ match, replacement }) => [read(match), read(replacement)]),
    };
  };
}

test("each text runs on its own, and nothing is replaced where the search fails", async () => {
  // The search in "slow" fails, so its replacement is never run and is filled in as blocked once
  // the flavour is done. The text after it still runs.
  const getRow = await compare({ texts: ["a", "slow", "b"], replacement: "$0" });
  const runs = [
    ["success", "success"],
    ["error", "blocked"],
    ["success", "success"],
  ];
  expect(getRow("pcre2")).toEqual({ status: "compatible", error: null, runs });
  // The pattern stays as it is there, and its replacement does not.
  expect(getRow("python")).toEqual({ status: "converted", error: null, runs });
});

test("what has no conversion is not run", async () => {
  // Go has no lookahead, so the conversion is incompatible and the engine is not asked. Java takes
  // the pattern, and its success comes from the fake engine, though no text could match it.
  const getRow = await compare({ regex: "(?=b)a", texts: ["a"] });
  expect(getRow("golang").runs).toEqual([["blocked", undefined]]);
  expect(getRow("java").runs).toEqual([["success", undefined]]);
});

test("an engine that cannot run leaves the conversion in view", async () => {
  // The comparison logs the caught error for each flavour, which would fill the test output.
  vi.spyOn(console, "error").mockReturnValue();
  // The outcome for "a" was stored before the throw and is kept. "broken" and "b" have none, so
  // both take the error of the flavour.
  expect((await compare({ texts: ["a", "broken", "b"] }))("java")).toEqual({
    status: "compatible",
    error: expect.stringContaining("engine could not complete"),
    runs: [
      ["success", undefined],
      ["error", undefined],
      ["error", undefined],
    ],
  });
});

test("a comparison that was given up tells nothing more", async () => {
  // The first call, with all rows still queued, aborts. Each lane checks the signal before it
  // takes up a flavour, so no second call follows.
  const comparison = new AbortController();
  const onRows = vi.fn(() => comparison.abort());
  await compare({ texts: ["a"] }, comparison.signal, onRows);
  expect(onRows).toHaveBeenCalledOnce();
});

test("closer matching is offered only where it gives another pattern", async () => {
  const onRows = vi.fn<(rows: readonly ConverterRow[]) => void>();
  // Undefined lets the default signal apply, so that only onRows is replaced. A flavour keeps its
  // offer only if exact mode gives a regex that differs from the loose one.
  await compare({ texts: ["a"], regex: "^a$", flags: "gm" }, undefined, onRows);
  const offered = onRows.mock.lastCall![0].filter(({ conversion }) => conversion?.suggestExact);
  const flavors = offered.map(({ flavor }) => flavor);
  expect(flavors).toContain("python");
  expect(flavors).not.toContain("golang");
});
