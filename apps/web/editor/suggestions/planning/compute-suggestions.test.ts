/*
 * Checks which forms and slots are suggested at a cursor written as "¦" inside a pattern. Most
 * cases go through the fixture's helpers, which parse the marked text and ask either explicitly or
 * as if the last character had just been typed. The replacement case and the closing sweep build
 * their requests by hand, as the fixture parses regexes only. Labels show slots in square
 * brackets, so "{[minimum]}" is a brace form with one slot.
 */
import {
  listGrammarDefinitions,
  parseRegex,
  parseSubstitution,
  REGEX_FLAVORS,
} from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { buildInsertionPlan } from "../templates/insertion-plan.ts";
import { compileSyntaxTemplate } from "../templates/template-paths.ts";
import { computeSuggestions } from "./compute-suggestions.ts";
import { listLabels, listOptions, suggest } from "./marked-pattern.fixture.ts";

const quantifiers = ["*", "+", "?", "{[minimum]}", "{[minimum],[maximum]}"];

// Only the head of the list is compared, cut to the length of the expectation, so forms may be
// added further down without touching these cases.
test.each([
  ["nothing written", "¦", ["()", "(?:)", "(?>)"]],
  ["a character", "a¦", quantifiers],
  ["a group", "(a)¦", quantifiers],
  ["a quantifier", "a*¦", ["?", "+", "()"]],
  ["the body of an open group", "(?<n>¦", [")", "()", "(?:)"]],
  ["an open class", "[a¦", ["]", "\\d", "\\w"]],
])("after %s, an explicit request offers the most wanted forms first", (_, marked, first) => {
  expect(listLabels(suggest(marked)).slice(0, first.length)).toEqual(first);
});

// Here the whole list must match, in its order; an empty array means that typing this character
// opens nothing.
test.each([
  ["(?<¦", ["(?<[name]>)", "(?<=)", "(?<!)", "(?<*)"]],
  ["a{¦", ["{[minimum]}", "{[minimum],[maximum]}"]],
  ["a{2¦", ["{[minimum]}", "{[minimum],[maximum]}"]],
  ["a{2,¦", ["{[minimum],[maximum]}"]],
  ["[[:¦]", ["[:[class]:]", "[:^[class]:]", "[[:<:]]", "[[:>:]]"]],
  ["(a)\\k<¦", []],
  ["(?<x>a)\\k<¦", ["\\k<[reference]>"]],
  // What stands there is complete, or nothing follows from it.
  ["a¦", []],
  ["a*¦", []],
  ["\\d¦", []],
  ["{¦", []],
])("typing leads from %s to %j", (marked, labels) => {
  expect(listLabels(suggest(marked, "implicit"))).toEqual(labels);
});

// Each form fails for its neighbours: "a*" already has a quantifier, "^" would stand before a "*"
// that cannot repeat it, and the conditional group already has its two branches.
test.each([
  ["a*¦", "*"],
  ["a¦", "\\[reference]"],
  ["a¦*", "^"],
  ["a¦", "[:[class]:]"],
  ["(a)(?(1)b|c¦", "|"],
])("at %s, %s is not offered", (marked, label) => {
  // Guards the next check, which an empty list would pass as well.
  expect(listLabels(suggest(marked)).length).toBeGreaterThan(10);
  expect(listLabels(suggest(marked))).not.toContain(label);
});

test("references are offered once there is a group", () => {
  expect(listLabels(suggest("(a)¦"))).toContain("\\[reference]");
});

// A comment and a condition give nothing even on explicit request; quoted text is checked for
// typing.
test.each([
  ["(?#a¦)", "explicit"],
  ["\\Qa¦b\\E", "implicit"],
  ["(a)(?(1¦)b)", "explicit"],
] as const)("in %s, an %s request gives nothing", (marked, trigger) => {
  expect(suggest(marked, trigger)).toBeUndefined();
});

test("an unfinished form can be finished with what is written of it", () => {
  // The five characters "(?<na" are replaced as a whole, from 0 to 5, and the name already typed
  // is kept in the new text. Importance 5 is that of a restoration.
  const options = listOptions(suggest("(?<na¦"));
  expect(options).toMatchObject([
    { section: { name: "suggested" }, importance: 5, from: 0, to: 5, plan: { text: "(?<na>)" } },
  ]);
});

test.each([
  ["(?<n¦ame>x)", "name", "name"],
  ["a{2¦,5}", "minimum", "2"],
  ["a{2,¦5}", "maximum", "5"],
  ["(?i-¦m)", "disabled modifiers", "m"],
  ["\\p{sc=¦", "property", "sc="],
])("in %s, the slot is filled in on request", (marked, name, text) => {
  const result = suggest(marked);
  if (result?.type !== "slot") throw new Error("no slot");
  const { slots, activeIndex } = result.session;
  const active = slots[activeIndex];
  expect(active?.slot.name).toBe(name);
  // Slot offsets count in the source without the marker, so the marker is removed before slicing.
  // For "a{2¦,5}" the active slot covers just the "2".
  expect(marked.replace("¦", "").slice(active?.from, active?.to)).toBe(text);
});

test("in a replacement everything belongs to substitution", () => {
  const parseResult = parseSubstitution("$", { flavor: "pcre2", flags: "" });
  const options = listOptions(
    computeSuggestions({ position: 1, trigger: "explicit", parseResult, insertedRange: null }),
  );
  expect(options.length).toBeGreaterThan(3);
  // Comparing sets ignores how many options there are and fails as soon as one comes from another
  // category.
  expect(new Set(options.map(({ category }) => category))).toEqual(new Set(["substitution"]));
});

// Inserts the text of each template path and asks at each offset with both triggers. An exception
// anywhere fails the test; beyond that it only requires that every mode offers something.
test.each(REGEX_FLAVORS)("every form of %s can be gone through key by key", (flavor) => {
  for (const mode of ["regex", "substitution"] as const) {
    const parse = mode === "regex" ? parseRegex : parseSubstitution;
    const offered = new Set<string>();
    const forms = listGrammarDefinitions(mode, flavor).flatMap(({ syntax }) => syntax);
    for (const syntax of forms) {
      for (const path of compileSyntaxTemplate(syntax)) {
        const { text } = buildInsertionPlan(path).plan;
        // In a regex, the group in front gives references something to refer to, and the "b" puts
        // a character behind the form.
        const source = `(a)${text}b`;
        const parseResult = parse(source, { flavor, flags: "" });
        for (let position = 0; position <= source.length; position++) {
          for (const trigger of ["explicit", "implicit"] as const) {
            // Pretends that the character before the cursor was just typed; at position 0 the
            // range is empty instead of starting at -1.
            const insertedRange = { from: Math.max(0, position - 1), to: position };
            const result = computeSuggestions({ position, trigger, parseResult, insertedRange });
            for (const option of listOptions(result)) offered.add(option.syntax.type);
          }
        }
      }
    }
    expect(offered.size).toBeGreaterThan(0);
  }
});
