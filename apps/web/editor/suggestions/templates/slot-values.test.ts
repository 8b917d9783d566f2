/*
 * Checks which values a slot offers for references, flags and Unicode properties, and how a slot's
 * text is split into a form and a value. The offer helper parses a marked pattern and asks for
 * values at the mark, while the slot's current text is passed separately. The show helper then
 * shortens each value to one string for comparison.
 */
import { parseSubstitution, type SlotSource } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { parseMarked } from "../planning/marked-pattern.fixture.ts";
import { getSlotForms, getSlotValues } from "./slot-values.ts";

function offer(marked: string, source: SlotSource, value = "", isFlags = false) {
  const { parseResult, position } = parseMarked(marked);
  return getSlotValues(source, parseResult, position, isFlags, value);
}

/**
 * Prints "label: value" only where the two differ, so "2 (x): 2" means that choosing "2 (x)"
 * writes "2".
 */
const show = (values: ReturnType<typeof offer>) =>
  values.map(({ label, slotValue }) => (label === slotValue ? label : `${label}: ${slotValue}`));

// Relative rows count from the mark: with two groups before it, group 2 is distance 1 and group 1
// is distance 2 backwards, while group 3 is distance 1 forwards.
test.each<[string, SlotSource, string[]]>([
  ["(a)(?<x>b)¦", { type: "reference", kind: "numeric" }, ["1", "2 (x): 2"]],
  ["(a)(?<x>b)¦", { type: "reference", kind: "named" }, ["x (2): x"]],
  ["(?<x>a)¦", { type: "reference", kind: "all" }, ["1 (x): 1", "x (1): x"]],
  ["(a)(b)¦(c)", { type: "reference", kind: "relative", direction: "backwards" }, ["2: 1", "1: 2"]],
  ["(a)(b)¦(c)", { type: "reference", kind: "relative", direction: "forwards" }, ["3: 1"]],
  ["a¦", { type: "reference", kind: "all" }, []],
])("in %s, %j offers %j", (marked, source, expected) => {
  expect(show(offer(marked, source))).toEqual(expected);
});

// The replacement itself has no groups, so the count of 2 is handed in through the state, and
// without names the labels are bare numbers.
test("a replacement refers to the groups of its pattern", () => {
  const parseResult = parseSubstitution("", {
    flavor: "javascript",
    flags: "",
    overrideState: { status: { captureGroupCount: 2 } },
  });
  const source: SlotSource = { type: "reference", kind: "numeric" };
  expect(show(getSlotValues(source, parseResult, 0, false, ""))).toEqual(["1", "2"]);
});

test("flags that are set are not offered again, and choosing one keeps the others", () => {
  const flags = new Set(["xx", "i", "m", "s", "x"]);
  // "mi" already holds two of the five flags, which leaves s, x and xx in order of preference. The
  // value "mis" is the whole new text, not just the added flag.
  const values = offer("¦", { type: "table", values: flags }, "mi", true);
  const [first, ...rest] = values;
  expect(first).toMatchObject({ label: "s", slotValue: "mis", keepOpen: true });
  expect(rest.map(({ label }) => label)).not.toContain("i");
  expect(rest.at(-1)?.label).toBe("xx");
});

test("property names follow what is written in the braces", () => {
  const source: SlotSource = { type: "unicode-property", bodyNegation: "^" };
  const labels = (value: string) => show(offer("¦", source, value));
  expect(labels("")).toEqual(expect.arrayContaining(["^", "Script=", "lu", "greek"]));
  expect(labels("").indexOf("^")).toBe(0);
  // A written key stays in front of each label and narrows the names to its own kind, so the
  // category "lu" drops out.
  expect(labels("^sc=")).toContain("^sc=greek");
  expect(labels("^sc=")).not.toContain("^sc=lu");
  const short = offer("¦", { type: "unicode-property", short: true });
  expect(short.every(({ label }) => label.length === 1)).toBe(true);
});

test("a slot's text is read in the form whose sign it begins with", () => {
  const slot = {
    index: 0,
    name: "group",
    canBeEmpty: false,
    forms: [
      { prefix: "", suffix: "", source: undefined },
      { prefix: "<", suffix: ">", source: undefined },
      { prefix: "'", suffix: "'", source: undefined },
    ],
    exit: ")",
    continuations: [],
    repeat: undefined,
  };
  const forms = (text: string) =>
    getSlotForms(slot, text).map(({ prefix, value }) => [prefix, value]);
  // "<na" also fits the bare form, whose prefix is empty, but the longer prefix wins.
  expect(forms("<na")).toEqual([["<", "na"]]);
  expect(forms("<na>")).toEqual([["<", "na"]]);
  expect(forms("2")).toEqual([["", "2"]]);
  expect(forms("")).toHaveLength(3);
});
