import type { PermalinkDetails } from "@sievelab/schemas";

/** Who can read what is saved; "editors" have the link too, and may also save new versions. */
export type Readers = "computer" | "account" | "link" | "editors" | "everybody";

/** How open a saved workspace is. */
export type Access = Pick<PermalinkDetails, "isPrivate" | "isLocked" | "isLibraryEntry">;

/** Says who will read a save before it happens. A server inside this program answers nobody else. */
export function findReaders(
  { isPrivate, isLocked, isLibraryEntry }: Access,
  isServerLocal: boolean,
): Readers {
  if (isServerLocal) return "computer";
  if (isLibraryEntry) return "everybody";
  if (isPrivate) return "account";
  return isLocked ? "link" : "editors";
}

export const isReadByOthers = (readers: Readers) => readers !== "computer" && readers !== "account";
