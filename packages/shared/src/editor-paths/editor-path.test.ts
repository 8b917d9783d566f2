/*
 * Checks the reading and building of editor paths against tables of examples, then against each
 * other for each mode. Outside the fragment, reading forgives letter case, and it forgives closing
 * slashes and an unknown segment after the version, but it is strict about the fragment and the
 * version themselves.
 */
import { expect, test } from "vitest";
import { EDITOR_MODES } from "./editor-mode.ts";
import { createEditorPath, parseEditorPath, stripEmbedPrefix } from "./editor-path.ts";

const saved = (editorMode: string, version: number | "latest") => ({
  editorMode,
  permalink: { permalinkFragment: "aB3dE9", version },
});
const unsaved = (editorMode: string) => ({ editorMode, permalink: null });

// A mode at the end is taken off before the version is read, so "/r/aB3dE9/substitution" has no
// version left and means the latest. In "/r/aB3dE9/2/unknown" the last segment stays, but only the
// 2 before it is read.
test.each([
  ["/", unsaved("match")],
  ["/unit-tests", unsaved("unit-tests")],
  ["/Extraction/", unsaved("extraction")],
  ["/p", unsaved("text-pipeline")],
  ["/pipeline", unsaved("text-pipeline")],
  ["/r/aB3dE9", saved("match", "latest")],
  ["/r/aB3dE9/1", saved("match", 1)],
  ["/r/aB3dE9/1//", saved("match", 1)],
  ["/r/aB3dE9/9007199254740991", saved("match", 9007199254740991)],
  ["/r/aB3dE9/LATEST/Substitution", saved("substitution", "latest")],
  ["/R/aB3dE9/1/UNIT-TESTS", saved("unit-tests", 1)],
  ["/r/aB3dE9/substitution", saved("substitution", "latest")],
  ["/r/aB3dE9/7/list-substitution", saved("match", 7)],
  ["/r/aB3dE9/2/text-pipeline", saved("match", 2)],
  ["/r/aB3dE9/2/unknown", saved("match", 2)],
  ["/p/aB3dE9/2", saved("text-pipeline", 2)],
])("%s is an editor path", (path, location) => {
  expect(parseEditorPath(path)).toEqual(location);
});

// A version must be spelled as its number prints: "07" reads as 7 and "1e3" as 1000, which no
// longer match the text. 9007199254740992 is one past the largest safe integer. The last path
// fails because its escapes cannot be decoded.
test.each([
  "",
  "r/aB3dE9",
  "/match",
  "/text-pipeline",
  "/library",
  "/r//1",
  "/r/aB3dE9//1",
  "/r/aB3dE",
  "/r/aB3d%2F",
  "/r/aB3dE9/x",
  "/r/aB3dE9/0",
  "/r/aB3dE9/07",
  "/r/aB3dE9/+1",
  "/r/aB3dE9/1e3",
  "/r/aB3dE9/9007199254740992",
  "/p/aB3dE9/2/x",
  "/q/aB3dE9",
  "/%E0%A4%A",
])("%j is no editor path", (path) => {
  expect(parseEditorPath(path)).toBeNull();
});

test.each([
  [{}, "/"],
  [{ editorMode: "extraction" }, "/extraction"],
  [{ editorMode: "text-pipeline" }, "/pipeline"],
  [{ permalinkFragment: "aB3dE9" }, "/r/aB3dE9/1"],
  [
    { permalinkFragment: "aB3dE9", version: 2, editorMode: "substitution" },
    "/r/aB3dE9/2/substitution",
  ],
  [
    { permalinkFragment: "aB3dE9", version: "latest", editorMode: "text-pipeline" },
    "/p/aB3dE9/latest",
  ],
  [{ search: "regex=a" }, "/?regex=a"],
  [{ search: "?regex=a" }, "/?regex=a"],
] as const)("%j gives %s", (parts, path) => {
  expect(createEditorPath(parts)).toBe(path);
});

test("a built path parses back to what it was built from", () => {
  for (const editorMode of EDITOR_MODES) {
    expect(parseEditorPath(createEditorPath({ editorMode }))).toEqual(unsaved(editorMode));
    const path = createEditorPath({ permalinkFragment: "aB3dE9", version: 3, editorMode });
    expect(parseEditorPath(path)).toEqual(saved(editorMode, 3));
  }
});

test("only a whole embed segment is removed", () => {
  expect(["/embed", "/embed/r/aB3dE9/1", "/embedded"].map(stripEmbedPrefix)).toEqual([
    "/",
    "/r/aB3dE9/1",
    "/embedded",
  ]);
});
