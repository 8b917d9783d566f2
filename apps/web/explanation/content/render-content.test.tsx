/*
 * Renders contents to static markup inside a real store and compares the markup or its bare text.
 * The store is needed because the notes with number bases read a setting from it, while
 * translations are set outside the store and have to be reset separately.
 */
import { configureStore } from "@reduxjs/toolkit";
import { parseRegex } from "@sievelab/regex-parser";
import { updateTranslations } from "@sievelab/translations";
import { renderToStaticMarkup } from "react-dom/server";
import { Provider } from "react-redux";
import { afterEach, expect, test } from "vitest";
import { appReducer, settingsUpdated, type TextExplanationMode } from "../../store/index.ts";
import {
  type ExplanationContent,
  linesContent,
  messageContent,
  numberContent,
  syntaxContent,
} from "./explanation-content.ts";
import { renderExplanationContent } from "./render-content.tsx";

// Without this, the reordered template of one test would still be in force in the tests after it.
afterEach(() => updateTranslations({}));

function render(content: ExplanationContent, mode: TextExplanationMode = "PLAIN_TEXT_BOTH") {
  const store = configureStore({ reducer: appReducer });
  store.dispatch(settingsUpdated({ textExplanationMode: mode }));
  return renderToStaticMarkup(
    <Provider store={store}>{renderExplanationContent(content)}</Provider>,
  );
}

/**
 * The base in its `sub` element then runs on from the digits: 41 in base 16 reads "4116".
 */
const getText = (markup: string) => markup.replace(/<[^>]*>/g, "");

// 65 is 41 in base 16, 101 in base 8 and 65 in base 10. The number's own base comes first and is
// not repeated among the extra ones.
test.each([
  ["PLAIN_TEXT_BOTH", " (4116 / 1018 / 6510)"],
  ["PLAIN_TEXT_HEX", " (4116)"],
  ["PLAIN_TEXT_OCTAL", " (4116 / 1018)"],
  ["PLAIN_TEXT_NONE", " (4116)"],
] as const)("a character's number in the bases of %s", (mode, text) => {
  expect(getText(render(numberContent(65, 16, true), mode))).toBe(text);
});

test("a translation may put the values in another order", () => {
  updateTranslations({ "{1} before {2}": "{2} nach {1}" });
  expect(getText(render(messageContent("{1} before {2}", "a", "b")))).toBe("b nach a");
});

test("lines leave out what is missing", () => {
  // The two spans have to touch, so an empty span for the null would fail here.
  expect(render(linesContent("a", null, "b"))).toMatch(/<span>a<\/span><span>b<\/span>/);
});

test("a flag that is off says so to those who cannot see the line through it", () => {
  const flag = { type: "flag", prefix: "i", content: "x", value: "i" } as const;
  expect(render({ ...flag, disabled: true })).toContain('aria-label="Disabled flag i"');
  expect(render({ ...flag, disabled: false })).not.toContain("aria-label");
});

test("code has the look of its token in a pattern", () => {
  const { tokens } = parseRegex("(a)", { flavor: "pcre2", flags: "" });
  const token = tokens.find(({ string }) => string === "(");
  expect(render({ ...syntaxContent("(", "code"), token })).toBe(
    '<code class="token group-0">(</code>',
  );
});
