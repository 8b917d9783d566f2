/*
 * Runs matches with debugging on and checks what the recorder made of them: the order of events,
 * the tree of paths, the outcomes of attempts, captures, marks and limits. `trace` yields the
 * recorded arrays, which the small helpers turn into lists or readable lines for comparison. The
 * last test compares the match results of traced and plain runs.
 */
import { expect, test } from "vitest";
import { type DebugTrace, getTraceEvent, getTracePath } from "../debug-trace.ts";
import { match } from "../shared/test-runs.ts";
import { openEngine } from "./open-engine.ts";

const engine = await openEngine();

function trace(
  regex: string,
  testString: string,
  options: { flags?: string; debugEventLimit?: number; debugRecordCaptures?: boolean } = {},
): DebugTrace {
  const { flags = "", ...limits } = options;
  return match(engine, [regex, flags, testString], { isDebugging: true, ...limits }).debugTrace!;
}

const listEvents = (trace: DebugTrace) =>
  Array.from({ length: trace.events.length }, (_, index) => getTraceEvent(trace, index));

const listPaths = (trace: DebugTrace) =>
  Array.from({ length: trace.paths.length }, (_, id) => getTracePath(trace, id));

/** One line for each event: "path: what @position", with "<" for an item reached by going back. */
function describeEvents(recorded: DebugTrace, regex: string): string[] {
  return listEvents(recorded).map(
    ({ kind, pathId, source, inputPosition, result, backtracked }) => {
      // A source of length 0 gives an empty string, which `||` turns into "end"; a null source
      // passes through to `??`.
      const item = source && (regex.substr(source.offset, source.length) || "end");
      const what = item ?? (kind === "return" || kind === "resume" ? `${kind} ${result}` : kind);
      const place = inputPosition === null ? "" : ` @${inputPosition}`;
      return `${pathId}: ${what}${place}${backtracked ? " <" : ""}`;
    },
  );
}

test("the trace shows each item tried, each way given up, and where the matcher went on", () => {
  const regex = "(?=a)(ab|a)c";
  // In path 3 `b` fails on the "c", so it returns 0 and path 2 resumes. Path 4 then tries the
  // second alternative, whose first item is marked as reached by going back.
  expect(describeEvents(trace(regex, "ac"), regex)).toEqual([
    "0: attempt @0",
    "1: enter @0",
    "1: (?= @0",
    "2: enter @0",
    "2: a @0",
    "2: ) @1",
    "2: ( @0",
    "3: enter @0",
    "3: a @0",
    "3: b @1",
    "3: return 0 @2",
    "2: resume 0 @0",
    "4: enter @0",
    "4: a @0 <",
    "4: ) @1",
    "4: c @1",
    "4: end @2",
    "4: match @2",
  ]);
});

test("frames become a tree of paths, with the item at which each branched off", () => {
  const paths = listPaths(trace("a|(b)", "cb"));
  // Paths 1 and 2 have no origin because their root had met no item; path 3 branched off at the
  // `(` at offset 2. Ids run on through the second attempt, whose root is 4.
  expect(paths.map((path) => [path.parentId, path.attempt, path.origin])).toEqual([
    [null, 1, null],
    [0, 1, null],
    [0, 1, null],
    [2, 1, { offset: 2, length: 1 }],
    [null, 2, null],
    [4, 2, null],
    [4, 2, null],
    [6, 2, { offset: 2, length: 1 }],
  ]);
});

test.each([
  ["a(*SKIP)b|c", "ac", ["failed", "matched"]],
  ["a(*COMMIT)b|c", "ac", ["failed"]],
  ["(*LIMIT_MATCH=4)(a+)+b", "aaaa", ["halted"]],
])("the attempts of /%s/ over %s end as %j", (regex, testString, outcomes) => {
  // Only root paths stand for attempts. `(*SKIP)` lets a second one start at the "c", `(*COMMIT)`
  // forbids it, and the match limit is an error, hence "halted".
  const attempts = listPaths(trace(regex, testString)).filter(({ parentId }) => parentId === null);
  expect(attempts.map(({ outcome }) => outcome)).toEqual(outcomes);
});

test("events carry the groups and the mark of their moment", () => {
  const recorded = trace("(*MARK:m)(?<x>a)b", "ab");
  const last = listEvents(recorded).findLast(({ kind }) => kind === "item")!;
  // The list leaves out the whole match: [0, 1] is group 1, while index 0 of the names stays null.
  expect([last.captures, last.mark, recorded.groupNames]).toEqual([[0, 1], "m", [null, "x"]]);
});

test("at its limit of events the trace ends the match, and the run reports no error", () => {
  const { events, limitReached } = trace("(a+)+b", "a".repeat(30), { debugEventLimit: 50 });
  expect(events).toHaveLength(50);
  expect(limitReached).toBe("events");
});

test("captures have a limit of their own, unless they are not recorded", () => {
  // 2000 groups make 4000 words for each later event.
  const regex = `${"(a)".repeat(2000)}(b|c|d)*e`;
  // Each turn of the last group moves its captures, so the lists differ and must be stored anew.
  // At 4000 words, 500 of them fill the 2,000,000 allowed, long before 10,000 events.
  const testString = `${"a".repeat(2000)}${"bcd".repeat(200)}`;
  const limits = { debugEventLimit: 10_000 };
  expect(trace(regex, testString, limits).limitReached).toBe("captures");
  const recorded = trace(regex, testString, { ...limits, debugRecordCaptures: false });
  expect(recorded.limitReached).toBe("events");
  expect(listEvents(recorded).every(({ captures }) => captures === null)).toBe(true);
});

test("the traced matcher finds what the plain one finds", () => {
  const patterns = [
    "(a|ab)(c|bcd)(d*)",
    "(?(1)a|b)(a)?",
    "(?<!b|aa)a(?1)?(b)",
    "(?>a+)b|\\Ka",
    "(a+)+(*PRUNE)b|(*MARK:m)a",
    "(?=(a*))a{2}(*THEN)c|b",
    "((?:a(*ACCEPT)b)c)*|x*",
  ];
  for (const regex of patterns) {
    for (const testString of ["", "abcd", "aaabaac", "xabaab"]) {
      // With `g` the changed plain matcher can go on from match to match inside the library, which
      // the traced one cannot, so this compares both ways.
      const plain = match(engine, [regex, "g", testString]);
      const traced = match(engine, [regex, "g", testString], { isDebugging: true });
      expect(traced.packedMatchResult, regex).toEqual(plain.packedMatchResult);
    }
  }
});
