/*
 * Joins the stored codes of a workspace with those it carries itself, and renders again when the
 * stored ones change. The subscription refills the state, from which the memo picks and merges the
 * entry.
 */
import { useEffect, useMemo, useState } from "react";
import {
  type DeleteCodeEntry,
  mergeDeleteCodes,
  readDeleteCodes,
  subscribeDeleteCodes,
  toDeleteCodeEntry,
} from "./delete-codes.ts";

/** What deletes a workspace: the codes that are kept here and those that it holds itself. */
export function useDeleteCodeEntry({
  permalinkFragment,
  permalinkDeleteCode,
  permalinkVersionDeleteCode,
  version,
}: {
  permalinkFragment: string | null;
  permalinkDeleteCode: string | null;
  permalinkVersionDeleteCode: string | null;
  version: number | null;
}): DeleteCodeEntry | null {
  // Passed as a function, so the storage is read on the first render only.
  const [entries, setEntries] = useState(readDeleteCodes);
  useEffect(() => subscribeDeleteCodes(() => setEntries(readDeleteCodes())), []);
  return useMemo(() => {
    if (permalinkFragment === null) return null;
    const stored = entries.find((entry) => entry.permalinkFragment === permalinkFragment) ?? null;
    if (!permalinkDeleteCode && !permalinkVersionDeleteCode) return stored;
    const own = toDeleteCodeEntry({
      permalinkFragment,
      permalinkDeleteCode,
      permalinkVersionDeleteCode,
      version,
    });
    // The workspace's own codes count as the newer ones and win over stored codes for the same
    // version.
    return stored ? mergeDeleteCodes(stored, own) : own;
  }, [entries, permalinkFragment, permalinkDeleteCode, permalinkVersionDeleteCode, version]);
}
