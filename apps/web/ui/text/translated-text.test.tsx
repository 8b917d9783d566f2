/*
 * Compares the exact static markup of TranslatedText, so node order, wrapping tag and passed
 * attributes all count.
 */
import { updateTranslations } from "@sievelab/translations";
import { renderToStaticMarkup } from "react-dom/server";
import { afterEach, expect, test } from "vitest";
import { TranslatedText } from "./translated-text.tsx";

// A translation set by one test must not reach the next.
afterEach(() => updateTranslations({}));

test("nodes take the places that the translation gives them", () => {
  updateTranslations({ "Read {1} or {2}": "{2} oder {1} lesen, {1}" });
  const text = <TranslatedText text="Read {1} or {2}" ph1={<b>this</b>} ph2="that" title="x" />;
  expect(renderToStaticMarkup(text)).toBe(
    '<span title="x">that oder <b>this</b> lesen, <b>this</b></span>',
  );
});

test("a placeholder without a node shows nothing, and what is none stays", () => {
  // {0} and {01} fail the pattern, whose first digit is 1 to 9; {2} matches but has no ph2, hence
  // the two spaces.
  const text = <TranslatedText tag="p" text="{1} the word of {2} {0} {01}" ph1="Mark" />;
  expect(renderToStaticMarkup(text)).toBe("<p>Mark the word of  {0} {01}</p>");
});
