import { isRecord } from "@sievelab/shared";
import { localStore } from "../local-store.ts";
import { DELETE_CODES_STORAGE_KEY } from "../page-constants.ts";

/** A saved workspace, or one version of it; without a version every version is meant. */
export interface WorkspaceAddress {
  permalinkFragment: string;
  version?: number | null;
}

/**
 * What deletes a workspace that was saved without an account. Whoever holds a code can use it: it
 * must not get into a log, a report, an export or a link.
 */
export interface DeleteCodeEntry {
  permalinkFragment: string;
  /** Deletes every version; null when only codes of single versions are known. */
  deleteCode: string | null;
  versions: { version: number; deleteCode: string }[];
}

/** The codes as a save hands them out. */
interface GivenCodes {
  permalinkDeleteCode: string | null;
  permalinkVersionDeleteCode: string | null;
}

/** The window hears of it when this page has changed the codes. */
const CHANGE_EVENT = "delete-codes-changed";

type VersionCode = DeleteCodeEntry["versions"][number];

/** Of several codes for one version the last is the valid one. */
function keepLastOfEach(versions: readonly VersionCode[]): VersionCode[] {
  return [...new Map(versions.map((item) => [item.version, item])).values()];
}

function isUseful({ deleteCode, versions }: DeleteCodeEntry): boolean {
  return Boolean(deleteCode) || versions.length > 0;
}

/** The entries of all workspaces whose codes are known here. */
export function readDeleteCodes(): DeleteCodeEntry[] {
  const stored = localStore.get(DELETE_CODES_STORAGE_KEY);
  if (!Array.isArray(stored)) return [];
  return stored
    .filter((entry): entry is DeleteCodeEntry => isRecord(entry) && Array.isArray(entry.versions))
    .filter(isUseful)
    .map((entry) => ({ ...entry, versions: keepLastOfEach(entry.versions) }));
}

function writeDeleteCodes(entries: readonly DeleteCodeEntry[]): void {
  localStore.save(DELETE_CODES_STORAGE_KEY, entries);
  window.dispatchEvent(new Event(CHANGE_EVENT));
}

/** The codes that are kept here for one workspace. */
export function getDeleteCodeEntry(permalinkFragment: string): DeleteCodeEntry | null {
  return readDeleteCodes().find((entry) => entry.permalinkFragment === permalinkFragment) ?? null;
}

/** Makes an entry of the codes that an open workspace holds itself; stores nothing. */
export function toDeleteCodeEntry({
  permalinkFragment,
  permalinkDeleteCode,
  version,
  permalinkVersionDeleteCode: versionCode,
}: GivenCodes & { permalinkFragment: string; version: number | null }): DeleteCodeEntry {
  return {
    permalinkFragment,
    deleteCode: permalinkDeleteCode,
    versions: version !== null && versionCode ? [{ version, deleteCode: versionCode }] : [],
  };
}

/** Adds what one entry knows to another of the same workspace; `newer` wins. */
export function mergeDeleteCodes(older: DeleteCodeEntry, newer: DeleteCodeEntry): DeleteCodeEntry {
  return {
    ...older,
    deleteCode: newer.deleteCode || older.deleteCode,
    versions: keepLastOfEach([...older.versions, ...newer.versions]).sort(
      (a, b) => a.version - b.version,
    ),
  };
}

/** Keeps the codes that a save has handed out. */
export function rememberDeleteCodes(
  permalinkFragment: string,
  version: number | null,
  codes: GivenCodes,
): void {
  const given = toDeleteCodeEntry({ permalinkFragment, version, ...codes });
  const entries = readDeleteCodes();
  const index = entries.findIndex((entry) => entry.permalinkFragment === permalinkFragment);
  writeDeleteCodes(
    index === -1
      ? [...entries, given]
      : entries.with(index, mergeDeleteCodes(entries[index]!, given)),
  );
}

/** Drops the codes of workspaces or versions that are gone or belong to an account now. */
export function forgetDeleteCodes(addresses: readonly WorkspaceAddress[]): void {
  const entries = readDeleteCodes();
  if (entries.length === 0) return;
  const isNamed = (fragment: string, version: number | null) =>
    addresses.some(
      (address) => address.permalinkFragment === fragment && (address.version ?? null) === version,
    );
  writeDeleteCodes(
    entries
      .filter(({ permalinkFragment }) => !isNamed(permalinkFragment, null))
      .map((entry) => ({
        ...entry,
        versions: entry.versions.filter(
          ({ version }) => !isNamed(entry.permalinkFragment, version),
        ),
      }))
      .filter(isUseful),
  );
}

/** Calls the listener when the codes may have changed, here or in another page. */
export function subscribeDeleteCodes(listener: () => void): () => void {
  const handleStorage = ({ key }: StorageEvent) => {
    // Without a key the whole storage was cleared.
    if (key === null || key === DELETE_CODES_STORAGE_KEY) listener();
  };
  window.addEventListener(CHANGE_EVENT, listener);
  window.addEventListener("storage", handleStorage);
  return () => {
    window.removeEventListener(CHANGE_EVENT, listener);
    window.removeEventListener("storage", handleStorage);
  };
}
