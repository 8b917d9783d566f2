/*
 * Checks when a tool is hidden, disabled with a reason, or available. Each case starts from a
 * context in which nothing is missing and changes only what it is about, so the outcome follows
 * from that change. Where several things are missing at once, the expected text also fixes which
 * of them is reported.
 */
import { expect, test } from "vitest";
import { EngineErrorCode } from "../../engines/index.ts";
import {
  type CapabilityContext,
  type EditorCapability,
  getCapabilityState,
} from "./editor-capabilities.ts";

const details = {
  regex: "a",
  flags: "g",
  delimiter: "/",
  flavor: "pcre2",
  input: "a",
  regexError: null,
  hasParsed: true,
  layerKey: null,
  isMatching: false,
  matchCount: 1,
} as const;

/** An editor in match mode in which every tool is ready. */
const ready: CapabilityContext = {
  entryPoint: "sidebar",
  editorMode: "match",
  details,
  hasReplacement: false,
  hasUnitTests: true,
  unitTestsFinished: true,
};
/**
 * Still counts as parsed, so the converter with a replacement text is available instead of waiting
 * for the parse.
 */
const empty = { ...details, regex: "" };
/**
 * Together with null details this hides a tool before its requirements are looked at; with
 * details, the requirements decide.
 */
const pipeline = { editorMode: "text-pipeline" } as const;
/**
 * Only this pairing of entry point and mode lets the debugger do without an input of its own. The
 * pipeline case with the same null input is refused.
 */
const unitTestsPanel = { entryPoint: "contextual", editorMode: "unit-tests" } as const;

// Some cases guard the order of the checks: running matches with a count of 0 are reported as
// still being processed, not as no data, and a missing unit test is named before an empty pattern.
// Others guard what counts as an obstacle: a timeout does not block formatting, and a pattern
// error does not block the converter.
test.each<[EditorCapability, Partial<CapabilityContext>, string]>([
  ["regex-debugger", {}, "available"],
  ["regex-debugger", { details: { ...details, flavor: "python" } }, "hidden"],
  [
    "regex-debugger",
    { details: empty },
    "Please insert a regular expression in order to use this feature",
  ],
  [
    "regex-debugger",
    { ...pipeline, details: { ...details, input: null } },
    "There is no test input available for this regular expression",
  ],
  ["regex-debugger", { ...unitTestsPanel, details: { ...details, input: null } }, "available"],
  ["regex-diagram", { ...pipeline, details: null }, "hidden"],
  ["copy-shareable-link", { details: empty }, "available"],
  [
    "format-regex",
    { details: null },
    "Select an editable regular expression before using this tool",
  ],
  [
    "format-regex",
    { details: { ...details, hasParsed: false } },
    "Wait for the regular expression to finish parsing",
  ],
  [
    "format-regex",
    { details: { ...details, regexError: EngineErrorCode.PATTERN_ERROR } },
    "Please fix the errors in your pattern before using this feature",
  ],
  [
    "format-regex",
    { details: { ...details, regexError: EngineErrorCode.TIMEOUT_ERROR } },
    "available",
  ],
  [
    "regex-converter",
    { details: { ...details, regexError: EngineErrorCode.PATTERN_ERROR } },
    "available",
  ],
  [
    "regex-converter",
    { details: empty },
    "Enter a regular expression or replacement text to use this feature",
  ],
  ["regex-converter", { details: empty, hasReplacement: true }, "available"],
  [
    "export-matches",
    { details: { ...details, isMatching: true, matchCount: 0 } },
    "Matches are still being processed",
  ],
  [
    "export-matches",
    { details: { ...details, matchCount: 0 } },
    "There is currently no data to export",
  ],
  [
    "unit-test-result-export",
    { hasUnitTests: false, unitTestsFinished: false },
    "Add a unit test to use this feature.",
  ],
  [
    "unit-test-result-export",
    { unitTestsFinished: false },
    "Run all tests and wait for them to finish before exporting results.",
  ],
  [
    "unit-test-code-generator",
    { hasUnitTests: false, details: empty },
    "Add a unit test to use this feature.",
  ],
])("%s with %j", (capability, change, expected) => {
  // The spread is shallow, so a changed `details` replaces the whole object; that is why the cases
  // spread the full details themselves.
  const { status, message } = getCapabilityState(capability, [], { ...ready, ...change });
  // The message is empty unless the tool is disabled, so one column can hold either a reason or a
  // status.
  expect(message || status).toBe(expected);
});

test("a route hides tools from the menu, not from the panels", () => {
  // Both calls get the same list of hidden tools and differ only in the entry point. The
  // contextual one skips that list and goes on to the requirements, which `ready` meets.
  const decide = (entryPoint: CapabilityContext["entryPoint"]) =>
    getCapabilityState("code-generator", ["code-generator"], { ...ready, entryPoint }).status;
  expect(decide("sidebar")).toBe("hidden");
  expect(decide("contextual")).toBe("available");
});
