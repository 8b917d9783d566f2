/*
 * Checks the edits as strings in which angles enclose the new selection, so that one expected
 * value covers the text and both offsets.
 */
import { expect, test } from "vitest";
import { type EditMarkdown, makeLink, markCode, markLines, wrap } from "./markdown-edits.ts";

/** Writes the result with the new selection between angles. */
function edit(change: EditMarkdown, selected: string): string {
  const { text, start, end } = change(selected);
  // For "**abc**" with start 2 and end 5 this gives "**<abc>**"; equal offsets give "<>".
  return `${text.slice(0, start)}<${text.slice(start, end)}>${text.slice(end)}`;
}

test.each<[EditMarkdown, string, string]>([
  [wrap("**"), "abc", "**<abc>**"],
  [wrap("## ", ""), "", "## <>"],
  [markLines((index) => `${index + 1}. `), "a\nb", "<1. a\n2. b>"],
  [markCode, "a", "`<a>`"],
  [markCode, "a\nb", "<    a\n    b>"],
  [makeLink, "", "[](<url>)"],
  [makeLink, "here", "[here](<url>)"],
])("case %#", (change, selected, result) => {
  expect(edit(change, selected)).toBe(result);
});
