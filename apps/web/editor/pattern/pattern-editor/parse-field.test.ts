/*
 * Checks when the parse field parses anew and when it keeps its record, on bare editor states
 * without a view. One helper builds a state from the shared binding, the other swaps that binding
 * through the compartment.
 */
import { EditorState } from "@codemirror/state";
import { type ParserOptions, parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import {
  getParseResult,
  getRegexParseState,
  getTreeviewMarker,
  regexParseField,
  setTreeviewMarker,
} from "./parse-field.ts";
import {
  type RegexParserBinding,
  regexParserCompartment,
  regexParserConfig,
  regexParserFacet,
} from "./parser-binding.ts";

const pcre2: ParserOptions = { flavor: "pcre2", flags: "" };
const binding: RegexParserBinding = { parser: parseRegex, options: pcre2, colorizeSyntax: true };

function createState(doc: string) {
  return EditorState.create({ doc, extensions: [regexParserConfig(binding), regexParseField] });
}

function rebind(state: EditorState, change: Partial<RegexParserBinding>) {
  // A change that leaves out options keeps the same options object. That matters because the field
  // compares options by identity, so an equal copy would set off a new parse.
  const next = regexParserFacet.of({ ...binding, ...change });
  return state.update({ effects: regexParserCompartment.reconfigure(next) }).state;
}

test("the pattern is parsed anew when the text or how to read it changes, and only then", () => {
  const state = createState("a++");
  const first = getRegexParseState(state);
  expect(first.parseResult).toMatchObject({ source: "a++", patternError: false });

  const moved = state.update({ selection: { anchor: 1 } }).state;
  // Identity is the proof here: a new parse would have made a new record, even with equal content.
  expect(getRegexParseState(moved)).toBe(first);
  expect(getRegexParseState(rebind(state, { colorizeSyntax: false }))).toBe(first);

  // "a++" has a possessive quantifier, valid in PCRE2 but an error in JavaScript, so the same text
  // must give another verdict.
  const asJavaScript = rebind(state, { options: { flavor: "javascript", flags: "" } });
  expect(getParseResult(asJavaScript).patternError).toBe(true);
  // Inserting at 3, the end of "a++", leaves a group that is never closed.
  const typed = state.update({ changes: { from: 3, insert: "(" } }).state;
  expect(getParseResult(typed)).toMatchObject({ source: "a++(", patternError: true });
});

test("an edit takes away the mark of what is hovered in the explanation", () => {
  const marker = { primary: { start: 0, end: 1 } };
  const marked = createState("ab").update({ effects: setTreeviewMarker.of(marker) }).state;
  expect(getTreeviewMarker(marked)).toBe(marker);
  // Deleting "b" does not touch the marked "a" at 0 to 1, yet the mark goes: a change of text
  // drops it wherever the change falls, unless the same transaction sets one.
  expect(getTreeviewMarker(marked.update({ changes: { from: 1, to: 2 } }).state)).toBeNull();
});
