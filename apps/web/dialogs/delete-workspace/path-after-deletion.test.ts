/*
 * Runs a table of addresses and deletions through the search for the next path.
 */
import type { WorkspaceVersion } from "@sievelab/schemas";
import { expect, test } from "vitest";
import { findPathAfterDeletion } from "./path-after-deletion.ts";

/**
 * The newest stands last, and the function takes the last one: version 4 with its own mode.
 */
const left: WorkspaceVersion[] = [
  { version: 1, preferredEditorMode: "match" },
  { version: 4, preferredEditorMode: "extraction" },
];

// The columns are the address, the deleted version or null for all, what is left, the expected
// path, and whether there are unsaved changes.
test.each<[string, number | null, WorkspaceVersion[] | null, string | null, boolean?]>([
  ["/r/abc123/3/unit-tests", 3, left, "/r/abc123/4/extraction"],
  ["/r/abc123/3", 2, left, null],
  ["/r/abc123/3", null, [], "/"],
  ["/p/abc123/3", null, null, "/pipeline"],
  ["/r/other1/3", null, [], null],
  ["/account/mine", null, [], null],
  ["/r/abc123/3/unit-tests", 3, left, "/unit-tests", true],
  ["/p/abc123/3", null, [], "/pipeline", true],
  ["/r/abc123/3", 2, left, null, true],
])(
  "at %s, after version %s of abc123 is gone",
  (pathname, version, versions, next, isUnsaved = false) => {
    const deleted = { permalinkFragment: "abc123", version };
    expect(findPathAfterDeletion(pathname, deleted, versions, isUnsaved)).toBe(next);
  },
);
