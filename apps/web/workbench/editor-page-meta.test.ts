/*
 * Checks describeEditorPage, which names an unsaved workspace after the mode of the route and a
 * saved one after the mode it was saved in.
 */
import { expect, test } from "vitest";
import { createWorkspaceState } from "../store/index.ts";
import { describeEditorPage } from "./editor-page-meta.ts";

test("a page is named after its workspace, else after what it shows", () => {
  const unsaved = createWorkspaceState("extraction");
  expect(describeEditorPage(unsaved, "substitution", "rust")?.title).toBe("Regex Substitution");

  // A workspace counts as saved only when both the fragment and the version are set.
  const permalink = { ...unsaved.permalinkDetails, fragment: "abc123", version: 3 };
  const saved = { ...unsaved, permalinkDetails: permalink };
  expect(describeEditorPage(saved, "match", "rust")).toEqual({
    title: "Rust Extraction Workspace",
    description: "A saved Rust extraction.",
  });
  // Of the 200 characters, 120 remain; the limit applies to saved workspaces.
  const titled = { ...saved, permalinkDetails: { ...permalink, title: "a".repeat(200) } };
  expect(describeEditorPage(titled, "match", "rust")?.title).toHaveLength(120);
  // For a moment, on the way from one page to the other.
  expect(describeEditorPage(titled, "text-pipeline", "rust")).toBeNull();
});
