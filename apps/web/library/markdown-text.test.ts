/*
 * Checks how markdown is reduced to pieces of text and code, and how these are joined into a
 * summary on one line.
 */
import { expect, test } from "vitest";
import { extractMarkdownText, summarizeMarkdown } from "./markdown-text.ts";

test.each([
  ["Use `\\d+` here", ["Use ", { code: "\\d+" }, " here", " "]],
  ["![](picture.png)\n\n---", []],
  ["<b>hidden</b>\n\n[a]: http://example.org", ["hidden", " ", " "]],
])("of %j one reads %j", (markdown, pieces) => {
  expect(extractMarkdownText(markdown)).toEqual(pieces);
});

test("a summary joins blocks by single blanks, and is cut", () => {
  const markdown = "# A *title*\n- one\n- two\n\n| a | b |\n|---|---|\n| c | d |\n\n    code\n";
  expect(summarizeMarkdown(markdown, 99)).toBe("A title one two a b c d code");
  // The cut counts blanks too: "A title o" is nine characters.
  expect(summarizeMarkdown(markdown, 9)).toBe("A title o");
});
