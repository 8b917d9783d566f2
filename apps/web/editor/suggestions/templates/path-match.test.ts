/*
 * Lays marked texts over the paths of real PCRE2 forms and checks what is read back. The helper
 * picks a form by its opening literal, removes the cursor mark, keeps the first of the best
 * matches and writes that match out again, so a row can check slots, cursor location and rebuilt
 * text together. The last table checks on its own the search for what closes a slot.
 */
import { getLiteralPrefix, listGrammarDefinitions } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { buildInsertionPlan } from "./insertion-plan.ts";
import { findSlotSuffix, matchSyntax, pickBestMatches } from "./path-match.ts";

const syntaxes = listGrammarDefinitions("regex", "pcre2").flatMap(({ syntax }) => syntax);

/** Reads a text as the form that begins like this; "¦" is the cursor. */
function read(prefix: string, marked: string) {
  // The first form in listing order wins if several begin alike. Throwing keeps an absent form
  // from looking like a text that did not match.
  const syntax = syntaxes.find((each) => getLiteralPrefix(each) === prefix);
  if (!syntax) throw new Error(`No form begins with ${prefix}`);
  const source = marked.replace("¦", "");
  const range = { source, rangeStart: 0, rangeEnd: source.length, cursor: marked.indexOf("¦") };
  const [match] = pickBestMatches(matchSyntax(syntax, range));
  return (
    match && {
      slots: [...match.values.slots.values()],
      body: match.values.body,
      score: match.score,
      isComplete: match.isCompletePath,
      location: match.location,
      written: buildInsertionPlan(match.path, match.values).plan.text,
    }
  );
}

// The score of 5 in the first row counts fixed text only: "(?<" gives 3, ">" and ")" give 1 each.
test.each([
  {
    prefix: "(?<",
    text: "(?<a¦b>x)",
    slots: [["ab"]],
    body: "x",
    score: 5,
    isComplete: true,
    location: { type: "slot", hasExit: true },
    written: "(?<ab>x)",
  },
  {
    prefix: "(?<",
    text: "(?<ab¦",
    slots: [["ab"]],
    body: "",
    isComplete: false,
    location: { type: "slot", hasExit: false },
    written: "(?<ab>)",
  },
  {
    prefix: "(?<",
    text: "(?<ab>x¦)",
    body: "x",
    location: { type: "body", atStart: false, atEnd: true },
  },
  { prefix: "(?<", text: "(¦?<ab>x)", location: { type: "literal" } },
  { prefix: "(?<", text: "(?<ab>x)¦", location: { type: "boundary" } },
  { prefix: "(?<", text: "¦(?<ab>x)", location: { type: "start-boundary" } },
  { prefix: "{", text: "{2,5¦}", slots: [["2"], ["5"]], isComplete: true, written: "{2,5}" },
  { prefix: "{", text: "{2,¦", slots: [["2"], [""]], isComplete: false, written: "{2,}" },
  {
    prefix: "(?R(",
    text: "(?R(1,<a>¦,2))",
    slots: [["1", "<a>", "2"]],
    isComplete: true,
    written: "(?R(1,<a>,2))",
  },
])("reads $text", ({ prefix, text, ...expected }) => {
  // Fields that a row leaves out are not checked.
  expect(read(prefix, text)).toMatchObject(expected);
});

test("a text that begins in another way is no instance", () => {
  expect(read("(?<", "(?:¦a)")).toBeUndefined();
});

// With the end at 2, the whole ":]" found at 1 would reach offset 3, so the ":" just before the
// end is accepted as its beginning.
test.each([
  ["a)", 0, 2, ")", 1],
  ["a}", 0, 2, "}}", 1],
  ["a:]b", 0, 4, ":]", 1],
  ["a:]", 0, 2, ":]", 1],
  ["ab", 0, 2, ")", -1],
])("in %j from %i to %i, %j begins at %i", (source, from, end, suffix, expected) => {
  expect(findSlotSuffix(source, from, end, suffix)).toBe(expected);
});
