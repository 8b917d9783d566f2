/*
 * Renders the label to static markup, strips the tags and compares the text left, at 40 characters
 * and just above, where an emoji counts as one.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import { TestValueLabel } from "./unit-test-title.tsx";

test.each([
  ["", "empty string"],
  ["a".repeat(40), "a".repeat(40)],
  ["a".repeat(41), `${"a".repeat(40)}…`],
  ["😀".repeat(40), "😀".repeat(40)],
  [`${"a".repeat(39)}😀b`, `${"a".repeat(39)}😀…`],
])("%j is shown as %j", (text, shown) => {
  const markup = renderToStaticMarkup(<TestValueLabel text={text} />);
  expect(markup.replace(/<[^>]+>/g, "")).toBe(shown);
});
