import { expect, test } from "vitest";
import { getEditorUrl } from "./editor-url.ts";

const upstream = "https://sieve.example";

test.each([
  ["/r/abc123", "svlb://editor/r/abc123"],
  ["svlb://editor/a/../b?x#y", "svlb://editor/b?x#y"],
  ["https://sieve.example/r/abc123/2?x=1#top", "svlb://editor/r/abc123/2?x=1#top"],
  ["https://SIEVE.example:443/", "svlb://editor/"],
  ["https://user@sieve.example/", null],
  ["svlb://user:secret@editor/", null],
  ["svlb://Editor/", null],
  ["svlb://other/", null],
  ["svlb://editor:80/", null],
  ["//other/x", null],
  ["https://elsewhere.example/", null],
  ["blob:https://sieve.example/0b1c", null],
  ["javascript:alert(1)", null],
  ["http://[", null],
])("%s means %s", (link, url) => {
  expect(getEditorUrl(link, upstream)).toBe(url);
});

test("without a backend only the editor's own addresses count", () => {
  expect(getEditorUrl("https://sieve.example/r/abc123", null)).toBeNull();
  expect(getEditorUrl("data:text/html,x", null)).toBeNull();
});
