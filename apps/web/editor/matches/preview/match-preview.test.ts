/*
 * Holds previewed matches against a full search by a real PCRE2 engine, on random texts with
 * random changes. A pattern first yields its line reach; the preview then searches around the
 * change and joins what it finds with the index of the text before. Both answers are flattened to
 * lists that must be equal. Patterns without a limit are checked apart, as they must give no
 * reach.
 */
import { ChangeSet, Text } from "@codemirror/state";
import { openEngine } from "@sievelab/engines/open-engine";
import { match } from "@sievelab/engines/test-runs";
import { describe, expect, test } from "vitest";
import { MatchResult } from "../../../engines/index.ts";
import { MatchGroupIndex } from "../results/match-group-index.ts";
import type { MatchSpans } from "../results/match-spans.ts";
import { getLineReach } from "./line-reach.ts";
import { previewMatches } from "./match-preview.ts";
import { getViewAsChange } from "./show-preview.ts";

const engine = await openEngine("pcre2");

function search(regex: string, flags: string, text: string): MatchGroupIndex {
  const { packedMatchResult } = match(engine, [regex, flags, text]);
  return new MatchGroupIndex(new MatchResult(packedMatchResult, text));
}

function listSpans(spans: MatchSpans, to: number): number[][] {
  const found: number[][] = [];
  spans.forEachResolvedGroupSpan(0, to, ({ groupNum, match }, start, end) =>
    found.push([groupNum, match, start, end]),
  );
  return found;
}

/** Without the numbers of the matches. */
function listPlaces(spans: MatchSpans, { from, to }: { from: number; to: number }): number[][] {
  const found: number[][] = [];
  spans.forEachResolvedGroupSpan(from, to, ({ groupNum }, start, end) =>
    found.push([groupNum, start, end]),
  );
  return found;
}

/** Patterns with how many lines they reach beyond their own. */
const patterns: [regex: string, flags: string, reach: number][] = [
  ["([a-z]*)\\d+", "gm", 0],
  ["^.*?(b)?$", "gm", 0],
  ["a*", "gm", 0],
  ["^|$", "gm", 0],
  ["\\b", "gm", 0],
  ["(?<![a-z]).(?=b)", "gm", 0],
  ["[^b\\n]+(?!c)", "gm", 0],
  ["([ab])\\1", "gm", 0],
  ["a\\s+(b)", "gm", 1],
  ["(a)\\nb?", "gm", 1],
  ["(?:a|b)[\\r\\n]*", "gm", 1],
  ["b(?=\\s*c)", "gm", 1],
  ["a[^c]b", "gm", 1],
  ["a\\W{0,3}b", "gm", 1],
  ["a[^b]*b", "gm", 1],
  ["(?:a[^1b]*){2}\\D+", "gm", 3],
  ["(?:\\s(b)){1,2}", "gm", 2],
  ["\\s", "gm", 1],
  ["\\n^", "gm", 1],
];

/**
 * The reasons differ: in the first two patterns the repeated classes together leave no character
 * as a stop, `(?:a\s+)+` makes the count of lines infinite, `(a\s)\1` joins a backreference to a
 * line break, and the last two fail on their flags before anything is parsed.
 */
const unlimited: [regex: string, flags: string][] = [
  ["a[\\s\\S]*b", "gm"],
  ["\\W*\\w\\D*[^\\W\\D]\\D*\\w*[^a]*[^\\d]*[\\s\\d]+", "gm"],
  ["(?:a\\s+)+", "gm"],
  ["a.*b", "gs"],
  ["^a", "g"],
  ["a$", "g"],
  ["a\\z", "gm"],
  ["\\Ga", "gm"],
  ["a\\Kb", "gm"],
  ["(?<=\\s)a", "gm"],
  ["(a\\s)\\1", "gm"],
  ["b(?=\\s*(c))", "gm"],
  ["(a)(?1)", "gm"],
  ["a(*SKIP)b", "gm"],
  ["(*CR)a.b", "gm"],
  ["a", "m"],
  ["a", "gA"],
];

test.each(unlimited)("nothing limits how far %s looks with the flags %s", (regex, flags) => {
  const configuration = { regex, flags, flavor: "pcre2", delimiter: "/" } as const;
  expect(getLineReach(configuration)).toBeNull();
});

/** Always the same numbers, so that a failure can be looked into. */
function createRandom(seed: number): (limit: number) => number {
  let last = seed;
  return (limit) => {
    // The product stays below 2^53 and so is exact. From seed 1 the first draw is 48271, which
    // `random(150)` turns into 121.
    last = (last * 48271) % 2147483647;
    return last % limit;
  };
}

describe("searching around a change finds what a search of the whole text finds", () => {
  test.each(patterns)("%s", async (regex, flags, expectedReach) => {
    const reach = getLineReach({ regex, flags, flavor: "pcre2", delimiter: "/" });
    // `(?:a[^1b]*){2}\D+` comes to 3: its class counts twice through the repeated group, and `\D+`
    // adds one.
    expect(reach?.lines).toBe(expectedReach);
    const random = createRandom(1);
    // A carriage return must stay an ordinary character within its line, which is why both the
    // texts and the insertions are split at line feeds alone.
    const createText = (length: number) =>
      Array.from({ length }, () => "aabbc1 \n\n\r"[random(10)]).join("");
    const createChange = (length: number) => {
      const from = random(length + 1);
      const to = Math.min(from + random(4), length);
      return ChangeSet.of({ from, to, insert: createText(random(4)) }, length, "\n");
    };
    let partCount = 0;
    for (let round = 0; round < 200; round++) {
      const text = createText(random(150));
      const first = createChange(text.length);
      const changes = first.compose(createChange(first.newLength));
      const doc = changes.apply(Text.of(text.split("\n")));
      const known = {
        index: search(regex, flags, text),
        reach,
        async findMatches(part: string) {
          if (part.length < doc.length) partCount++;
          return search(regex, flags, part);
        },
      };
      const found = search(regex, flags, doc.toString());
      const preview = await previewMatches(known, changes, doc);
      // An empty match at the very end stands at `doc.length`, which a range ending there would
      // leave out.
      const end = doc.length + 1;
      if (preview) expect(listSpans(preview, end)).toEqual(listSpans(found, end));

      // With another pattern nothing is known, and what is in view counts as changed.
      const to = random(doc.length + 1);
      const view = { from: random(to + 1), to };
      const seen = await previewMatches(...getViewAsChange(known, view, doc));
      // Match numbers cannot be compared here: with an empty index they count from where the
      // searched part begins.
      if (seen) expect(listPlaces(seen, view)).toEqual(listPlaces(found, view));
    }
    // A null preview skips its comparison, so without this the test could pass with hardly any
    // part searched.
    expect(partCount).toBeGreaterThan(20);
  });
});
