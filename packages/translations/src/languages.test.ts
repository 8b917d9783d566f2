import { expect, test } from "vitest";
import { findLanguageByBrowserCode } from "./languages.ts";

test.each([
  ["pt-BR", "PORTUGUESE"],
  ["PT", "PORTUGUESE"],
  ["zh-TW", "CHINESE"],
  ["en-GB", "ENGLISH"],
  ["xx", null],
  ["", null],
])("the tag %j asks for %s", (tag, key) => {
  expect(findLanguageByBrowserCode(tag)).toBe(key);
});
