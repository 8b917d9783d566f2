/*
 * Runs real patterns through the PCRE2 engine and checks the views built from their traces. The
 * first tests look at the blocks: a table of patterns is checked against separate runs of each
 * piece, then single cases against rows written out by hand. The later ones cover heat, traces
 * that were cut off, and navigation. They share one engine, and `view` takes a pattern and a text
 * through matching to the finished view.
 */
import { openEngine } from "@sievelab/engines/open-engine";
import { match } from "@sievelab/engines/test-runs";
import { expect, test } from "vitest";
import { getTraceBlock } from "./trace-block.ts";
import {
  findDeepestBlockAt,
  getFirstLeaf,
  getNextBlockInTrace,
  getPreviousBlockInTrace,
  getTraceNavigationTargets,
} from "./trace-navigation.ts";
import { buildTraceView } from "./trace-view.ts";

/**
 * Loaded once, before the tests are registered, and shared by them.
 */
const engine = await openEngine("pcre2");

/**
 * The limit is a parameter because one test needs a trace that is cut short and others need room
 * for longer ones.
 */
function view(regex: string, testString: string, debugEventLimit = 1000) {
  const options = { isDebugging: true, debugEventLimit };
  const trace = match(engine, [regex, "", testString], options).debugTrace!;
  return buildTraceView(trace, regex, "", "/");
}

/** One line for each block, indented by its depth. */
function describeBlocks(regex: string, testString: string): string[] {
  const traceView = view(regex, testString);
  return Array.from({ length: traceView.blocks.length }, (_, index) => {
    // A block with a source is named by its piece of the pattern, one without by its kind, such as
    // `attempt`.
    const { depth, kind, source, inputStart, inputEnd, outcome } = getTraceBlock(traceView, index);
    const text = source ? regex.substr(source.offset, source.length) : kind;
    return `${"  ".repeat(depth)}${text} ${inputStart}→${inputEnd} ${outcome}`;
  });
}

/** Whether the engine finds a piece of a pattern in a text. */
const fits = (piece: string, text: string) =>
  match(engine, [piece, "", text]).packedMatchResult.offsets.length > 0;

// Each operation starts where the one before has left the engine. It read what its piece of the pattern
// fits, or found nothing there that does. What is possessive gives nothing back.
test.each([
  ["a.*?c", "abbc"],
  ["(?:a[^x]{1,2}?c|a\\w+?x)", "abbbx"],
  ["(?:ab|a)+?c", "aabac"],
  ["^(?:a++|b)*c", "aabx"],
  ["(?:a*+b|(?>a+)c)", "aac"],
  ["(\\w+)-(?:\\d{2,}|x)y", "gull-12 x-xy"],
  ["x(?=ab|ac)ac", "xabxac"],
  ["x(?!ab|ac)a", "xabxacxad"],
  ["\\d+(?= EUR)", "10 USD"],
  ["\\w+(?!ab)c", "xxabab"],
  ["\\w+(?<=xa)b", "xaaa"],
  ["(?<=a|bc)d", "adbcd"],
  ["(?<!ab|c)d", "abdcdd"],
  ["(?<=a{1,3}|b\\d)c", "aaacb1c"],
  ["(?<=(?=a(b)|a)a)b?c", "abcac"],
  ["(a|b(?1)c)d", "bbaccd"],
])("the blocks of /%s/ over %s tell what the engine did", (regex, testString) => {
  const traceView = view(regex, testString, 10_000);
  /** Where the engine stands outside of all lookarounds. */
  let position = 0;
  for (let index = 0; index < traceView.blocks.length; index++) {
    const block = getTraceBlock(traceView, index);
    const { kind, outcome, source, inputStart, inputEnd, assertionStart } = block;
    // A new attempt starts at a place of its own, so what the last one left behind no longer
    // counts.
    if (kind === "attempt") position = inputStart;
    // Containers are passed over: the items within them account for the movement, and counting
    // both would move the position twice.
    if (kind !== "item" && kind !== "backtrack") continue;
    const piece = regex.substr(source!.offset, source!.length);
    const where = `${piece} at ${inputStart}`;
    // Within a lookaround the input start wanders, so the place where the text goes on is compared
    // instead.
    expect(assertionStart ?? inputStart, where).toBe(position);
    // A lookaround reads nothing for good, so its items leave the outer position alone.
    if (assertionStart === null) position = outcome === "failed" ? inputStart : inputEnd;

    // Pieces such as `a++`, `a*+` and `(?>a+)` must not appear as a way back.
    if (outcome === "backtrack") expect(piece).not.toMatch(/[*+?}]\+$|^\(\?>/);
    else if (outcome === "failed") {
      // A failed piece must fit nowhere at its start, however much of the rest it may read. Any
      // other outcome must fit exactly the text between its two ends.
      expect(fits(`^(?:${piece})`, testString.slice(inputStart)), where).toBe(false);
    } else expect(fits(`^(?:${piece})$`, testString.slice(inputStart, inputEnd)), where).toBe(true);
  }
});

test("a lookaround or group is one block until its last alternative has failed", () => {
  // Both constructs try the same alternatives, so the rows are written once, and replacing `(?=`
  // turns them into those of the group. On `ac`, `b` fails at 1 and the way back leads to 0, where
  // `ac` is tried.
  const alternatives = [
    "    ab 0→1 failed",
    "      a 0→1 accepted",
    "      b 1→2 failed",
    "    (?=ab|ac) 1→0 backtrack",
    "    ac 0→2 accepted",
    "      a 0→1 accepted",
    "      c 1→2 accepted",
  ];
  expect(describeBlocks("(?=ab|ac)(ab|ac)", "ac")).toEqual([
    "attempt 0→2 matched",
    "  (?=ab|ac) 0→0 continued",
    ...alternatives,
    "  (ab|ac) 0→2 accepted",
    ...alternatives.map((line) => line.replace("(?=", "(")),
  ]);
});

test("a loop keeps its container, and each way back is a block of its own", () => {
  // The first `a+` reads both letters and `b` finds none. One letter is given back, 2→1, and a
  // further turn of the outer loop reads it again before `b` fails once more. Later rows are left
  // out.
  expect(describeBlocks("(a+)+b", "aa").slice(0, 10)).toEqual([
    "attempt 0→0 failed",
    "  (a+)+ 0→2 accepted",
    "    a+ 0→2 accepted",
    "    a+ 2→2 failed",
    "  b 2→2 failed",
    "  (a+)+ 2→2 continued",
    "    a+ 2→1 backtrack",
    "    a+ 1→2 accepted",
    "    a+ 2→2 failed",
    "  b 2→2 failed",
  ]);
});

test("a loop over alternatives ends well when only its next turn fails", () => {
  // The second turn starts at 2, where neither `a` nor `c` fits the `e`. The loop still counts as
  // accepted over 0→2, and `e` goes on from there.
  expect(describeBlocks("(?:ab|cd)*e", "abe")).toEqual([
    "attempt 0→3 matched",
    "  (?:ab|cd)* 0→2 accepted",
    "    ab 0→2 accepted",
    "      a 0→1 accepted",
    "      b 1→2 accepted",
    "      a 2→3 failed",
    "    cd 2→2 failed",
    "      c 2→3 failed",
    "  e 2→3 accepted",
  ]);
});

test("what follows a recursion stands beside it, not within", () => {
  // The inner recursion finds no `a` at 2, but it is optional and so continues without reading.
  // The last `b` belongs to the outer pattern and has the depth of the first `a`.
  expect(describeBlocks("a(?R)?b", "aabb")).toEqual([
    "attempt 0→4 matched",
    "  a 0→1 accepted",
    "  (?R)? 1→3 accepted",
    "    a 1→2 accepted",
    "    (?R)? 2→2 continued",
    "      a 2→3 failed",
    "    b 2→3 accepted",
    "  b 3→4 accepted",
  ]);
});

test("an assertion remembers where the text goes on", () => {
  const traceView = view("a(?=bc)", "abc");
  const blocks = Array.from({ length: traceView.blocks.length }, (_, index) =>
    getTraceBlock(traceView, index),
  );
  expect(blocks.filter(({ inAssertion }) => inAssertion).map((block) => block.kind)).toEqual([
    "assertion",
    "sequence",
    "item",
    "item",
  ]);
  // The lookahead began at 1, after the `a`. Its last item reads the `c` at 2→3, while the
  // assertion start still says 1.
  expect(blocks.at(-1)).toMatchObject({ assertionStart: 1, inputStart: 2, inputEnd: 3 });
});

test("the pattern is hottest where the engine was most", () => {
  const { activity } = view("x?(a+)+b", "a".repeat(12));
  // Takes the first range that ends beyond the given place in the pattern, which needs the ranges
  // in ascending order.
  const getHeat = (at: number) => activity.find(({ end }) => end > at)!.heat!;
  // Place 3 is the `a` within the nested loops, place 0 the `x`.
  expect(getHeat(3)).toBeGreaterThan(getHeat(0));
  // On an empty text the engine gets no further than `a`. The two letters after it share one
  // range, and its heat is null because they were never tried.
  expect(view("abc", "").activity.map(({ end, heat }) => [end, heat])).toEqual([
    [1, 1],
    [3, null],
  ]);
});

test("a trace that was cut off says so", () => {
  expect(view("(a+)+b", "aaa")).toMatchObject({ isComplete: true });
  const cut = view("(a+)+b", "aaaaaaaa", 50);
  expect(cut).toMatchObject({ isComplete: false, eventCount: 50 });
  // Block 0 is the attempt. Its path never ended, so it reaches to the last recorded event, and 50
  // is its exclusive end.
  expect(getTraceBlock(cut, 0)).toMatchObject({ outcome: "stopped", end: 50 });
});

test("steps lead through a deep trace and back the same way", () => {
  const traceView = view("a(?R)?b", "a".repeat(300), 100_000);
  const forward: number[] = [];
  // The walk starts at a leaf, not at block 0, because a container comes after what it holds.
  for (let at: number | null = getFirstLeaf(traceView, 0); at !== null; ) {
    forward.push(at);
    at = getNextBlockInTrace(traceView, at);
  }
  const back: number[] = [];
  for (let at: number | null = forward.at(-1)!; at !== null; ) {
    back.push(at);
    at = getPreviousBlockInTrace(traceView, at);
  }
  // With as many steps as blocks, and the same ones in reverse on the way back, no block is left
  // out, containers included.
  expect(forward).toHaveLength(traceView.blocks.length);
  expect(back.reverse()).toEqual(forward);
});

test("the controls lead to events, operations and attempts", () => {
  // The attempt at 1 reads `ab` and fails at `c`, those at 0 and 2 fail at once, and the one at 3
  // matches. So there is a failure both with a group and without.
  const traceView = view("(ab)c", "xababc");
  const names = Array.from({ length: traceView.blocks.length }, (_, index) => {
    const { kind, outcome } = getTraceBlock(traceView, index);
    return `${kind} ${outcome}`;
  });
  const attempts = names.flatMap((name, index) => (name.startsWith("attempt") ? [index] : []));
  expect(attempts.map((index) => names[index])).toEqual([
    "attempt failed",
    "attempt failed",
    "attempt failed",
    "attempt matched",
  ]);
  const [first, second, , last] = attempts as [number, number, number, number];
  const start = getTraceNavigationTargets(traceView, null, findDeepestBlockAt(traceView, 0)!);
  // Nothing is selected yet, so the targets are counted from the block at event 0, in the first
  // attempt.
  expect(start).toMatchObject({ parent: null, match: { next: last }, failure: { next: first } });
  expect(start.sameDepth.next).toBe(start.event.next);

  // The first child of a block comes right after it, so this is the group in the second attempt.
  const group = second + 1;
  expect(names[group]).toBe("group accepted");
  const inspected = getTraceNavigationTargets(traceView, { index: group, kind: "inspect" }, 0);
  expect(inspected).toMatchObject({
    parent: second,
    child: group + 1,
    event: { next: getFirstLeaf(traceView, group) },
    failure: { previous: first },
  });
  // Stepping on from there leads out of the group, whose result is an event but no operation.
  const stepped = getTraceNavigationTargets(traceView, { index: group, kind: "event" }, 0);
  expect(names[stepped.event.next!]).toBe("item failed");
  const { event, operation } = getTraceNavigationTargets(
    traceView,
    { index: stepped.event.next!, kind: "event" },
    0,
  );
  // Back from the failed `c`, the previous event is the result of the group, but the previous
  // operation is the `b` within it.
  expect(names[event.previous!]).toBe("group accepted");
  expect(names[operation.previous!]).toBe("item accepted");
});
