/*
 * Pins down the plain text written for each kind of explanation content, first in a table of
 * single contents, then for verbose details, translation and a missing value.
 */
import { expect, test } from "vitest";
import { explanationContentToText } from "./content-to-text.ts";
import {
  detailContent,
  type ExplanationContent,
  emphasisContent,
  linesContent,
  literalContent,
  messageContent,
  numberContent,
  syntaxContent,
} from "./explanation-content.ts";

// A null item leaves no empty line behind, and "#" before a brace keeps "{1}" as text. In base 16,
// 255 is 15 × 16 + 15, hence FF; as a notation it also gets a leading space and parentheses.
test.each<[ExplanationContent, string]>([
  [["a", null, 1, undefined], "a1"],
  [messageContent("{2}, then {1}", "one", emphasisContent("two")), "two, then one"],
  [messageContent("before {1}after", null), "before after"],
  [messageContent("#{1} and {0}"), "{1} and {0}"],
  [syntaxContent("\n\u007f\u001b"), "\\n\\u007f\\u001b"],
  [literalContent('"\u007f'), '"\\"\\u007f"'],
  [numberContent(255, 16, true), " (FF₍16₎)"],
  [numberContent(8, 8), "10₍8₎"],
  [linesContent("a", null, "b"), "a\nb"],
  [{ type: "flag", prefix: "i", content: "x", disabled: true, value: "i" }, "-i x"],
  [detailContent("seen", "hovered"), "seen"],
])("%j", (content, text) => {
  expect(explanationContentToText(content)).toBe(text);
});

// Details wait in a queue: writing "first!" adds the inner detail, and writing its "second" adds
// "third".
test("a verbose text has the details at its end, those within details too", () => {
  const inner = detailContent("second", "third");
  const content = [detailContent("first", inner), "!"];
  expect(explanationContentToText(content, { verbose: true })).toBe("first!\nsecond\nthird");
});

// The translator sees the bare template, so it can swap the placeholders; for "one" it answers
// null, which falls back to English.
test("a sentence is translated before its values are put in", () => {
  const translate = (template: string) => (template === "{1} of {2}" ? "{2}: {1}" : null);
  const content = messageContent("{1} of {2}", messageContent("one"), 3);
  expect(explanationContentToText(content, { translate })).toBe("3: one");
});

test("a value that a sentence lacks is told by its placeholder", () => {
  expect(() => explanationContentToText(messageContent("{2}", "one"))).toThrow(
    'Missing placeholder {2} in "{2}"',
  );
});
