/*
 * Checks how findings are merged into highlights and into one summary. Each finding is built by a
 * helper from just the fields that matter here, and highlights are compared as short strings.
 */
import type { RedosFinding } from "@sievelab/schemas";
import { expect, test } from "vitest";
import { getRedosHighlights, summarizeRedosFindings } from "./redos-summary.ts";

/**
 * Kind and complexity are fixed because neither tested function reads them.
 */
const find = (
  severity: RedosFinding["severity"],
  [start, end]: [number, number],
  confidence: RedosFinding["confidence"] = "high",
): RedosFinding => ({
  kind: "repetition-ambiguity",
  complexity: "exponential",
  severity,
  confidence,
  highlights: [{ start, end }],
});

// The first two cases swap the order of the same findings, so input order must not decide. In the
// last, 2-5 stays although 0-10 covers it, since their severities differ.
test.each([
  ["the worst of equal stretches", [find("low", [0, 4]), find("high", [0, 4])], ["0-4 high"]],
  ["no milder one later", [find("high", [0, 4]), find("low", [0, 4])], ["0-4 high"]],
  ["the outer of equal severity", [find("high", [2, 5]), find("high", [0, 10])], ["0-10 high"]],
  ["the longer of equal starts", [find("low", [0, 4]), find("low", [0, 10])], ["0-10 low"]],
  [
    "those inside a worse one",
    [find("high", [0, 10]), find("medium", [2, 5])],
    ["0-10 high", "2-5 medium"],
  ],
])("the highlights keep %s", (_, findings, expected) => {
  const highlights = getRedosHighlights(findings);
  expect(
    highlights.map(({ position, severity }) => `${position.start}-${position.end} ${severity}`),
  ).toEqual(expected);
});

test("a summary is as sure as its worst findings", () => {
  // The medium finding is sure, but must not lend its confidence to the worse one.
  const findings = [find("medium", [0, 1]), find("high", [0, 1], "low")];
  expect(summarizeRedosFindings(findings)).toEqual({ severity: "high", confidence: "low" });
  expect(summarizeRedosFindings([])).toBeNull();
});
