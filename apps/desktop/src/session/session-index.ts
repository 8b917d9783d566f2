import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { check } from "@sievelab/schemas";
import {
  manifestSchema,
  type SessionState,
  type SessionTab,
  storedTabSchema,
} from "./session-records.ts";

/** The list of the tabs in a session folder. */
export function getIndexPath(folder: string): string {
  return join(folder, "index.json");
}

export function hasIndex(folder: string): boolean {
  return existsSync(getIndexPath(folder));
}

/** Throws when the index cannot be used. A damaged tab is left out, and `isWhole` is false then. */
export function readIndex(folder: string): { state: SessionState; isWhole: boolean } {
  const manifest: unknown = JSON.parse(readFileSync(getIndexPath(folder), "utf8"));
  if (!check(manifestSchema, manifest)) throw new Error("The index has an unknown form.");
  const { upstream, activeId } = manifest;
  const known = new Map<string, SessionTab>();
  for (const tab of manifest.tabs) {
    if (check(storedTabSchema, tab) && !known.has(tab.id)) known.set(tab.id, tab);
  }
  const tabs = [...known.values()];
  const isActiveKnown = activeId !== null && known.has(activeId);
  return {
    state: { upstream, activeId: isActiveKnown ? activeId : (tabs[0]?.id ?? null), tabs },
    isWhole: tabs.length === manifest.tabs.length,
  };
}
