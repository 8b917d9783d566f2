import { expect, test } from "vitest";
import { normalizeReturnPath } from "./return-path.ts";
import { resolveEditorLocation } from "./workspace-identity.ts";

test.each([
  ["/substitution?regex=a&flags=g&dialog=sign-in", "unsaved:regex:flags=g&regex=a"],
  ["/?flags=g&regex=a", "unsaved:regex:flags=g&regex=a"],
  ["/?b=2&a=x+y&b=1&returnTo=%2F", "unsaved:regex:a=x+y&b=2&b=1"],
  ["/pipeline", "unsaved:pipeline:"],
  ["/r/aB3dE9/2/unit-tests?x=1", "saved:aB3dE9:2"],
  ["/r/aB3dE9", "saved:aB3dE9:latest"],
  ["/library", undefined],
])("%s has the identity %s", (path, identity) => {
  expect(resolveEditorLocation(new URL(path, "svlb://editor/"))?.identity).toBe(identity);
});

test.each([
  ["/account/mine?page=2&dialog=sign-in&returnTo=%2Fx#top", "/account/mine?page=2#top"],
  ["/a/../b", "/b"],
  [`/${"a".repeat(4095)}`, `/${"a".repeat(4095)}`],
  [`/${"a".repeat(4096)}`, null],
  ["https://host.example/x", null],
  ["//host.example/x", null],
  ["/\\host.example/x", null],
  ["/a/..//host.example", null],
  [undefined, null],
])("a return path is followed only inside the application: %#", (value, path) => {
  expect(normalizeReturnPath(value)).toBe(path);
});
