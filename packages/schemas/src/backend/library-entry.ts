import type { EditorMode } from "@sievelab/shared";

/** The orders of the library, as its page lists them. */
export const LIBRARY_ORDERS = [
  "MOST_RECENT",
  "MOST_UPVOTES",
  "MOST_DOWNVOTES",
  "HIGHEST_SCORE",
  "LOWEST_SCORE",
  "RELEVANCE",
] as const;

export type LibraryOrder = (typeof LIBRARY_ORDERS)[number];

/** A published workspace, as the asking user sees it. */
export interface LibraryEntry {
  permalinkFragment: string;
  version: number;
  title: string;
  /** Markdown. */
  description: string;
  author: string | null;
  /** Null for a text pipeline, like the rest of the pattern. */
  flavor: string | null;
  regex: string | null;
  flags: string | null;
  delimiter: string | null;
  preferredEditorMode: EditorMode;
  /** ISO dates and times; equal ones mean that the entry was never changed. */
  dateCreated: string;
  dateModified: string;
  upvotes: number;
  downvotes: number;
  /** The part of all votes that are upvotes, 0 without votes. */
  score: number;
  userVote: Vote;
  /** Recommended by a moderator. */
  isStarred: boolean;
  isFavorite: boolean;
}

/** 0 stands for none. */
export type Vote = 1 | -1 | 0;

export interface LibraryPage {
  data: LibraryEntry[];
  hasMore: boolean;
  nextCursor: string | null;
}

/** What a person writes to an entry. */
export interface LibraryTexts {
  title: string;
  description: string;
  author: string | null;
}
