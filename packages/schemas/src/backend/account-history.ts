import type { EditorMode } from "@sievelab/shared";

/** A workspace in the lists of an account, with what its user notes about it. */
export interface AccountHistoryItem {
  permalinkFragment: string;
  version: number;
  preferredEditorMode: EditorMode;
  title: string | null;
  libraryTitle: string | null;
  /** Null for a text pipeline, like the pattern. */
  flavor: string | null;
  flags?: string;
  delimiter?: string;
  regex: string | null;
  isPrivate: boolean;
  isLocked: boolean;
  isLibraryEntry: boolean;
  isFavorite: boolean;
  isOwner: boolean;
  /** An ISO date and time. */
  dateAdded: string;
  tags: string[];
  permalinkDeleteCode: string | null;
  permalinkVersionDeleteCode: string | null;
}

export interface AccountHistoryPage {
  data: AccountHistoryItem[];
  /** The number of pages. */
  pages: number;
}
