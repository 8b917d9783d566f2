import type { EditorMode } from "@sievelab/shared";
import type { ColumnType, Insertable, Kysely, Selectable, Transaction } from "kysely";

/** A truth value as both engines keep it. */
export type Bit = 0 | 1;

/** Set by the database itself. */
type Derived<Value> = ColumnType<Value, never, never>;

/** What may be left out of an insert. */
type Optional<Value> = ColumnType<Value, Value | undefined, Value>;

/**
 * The tables as SQLite and PostgreSQL both hold them. Times are milliseconds since 1970. Records,
 * patterns and test strings are JSON text: it escapes NUL characters and lone surrogates, which a
 * text column loses or refuses.
 */
export interface Tables {
  users: {
    id: number;
    /** Who vouches for the person, and the lasting name that they have there. */
    provider: string;
    subject: string;
    name: string | null;
    email: string | null;
    /** May change every entry of the library. */
    isModerator: Optional<Bit>;
    settings: Optional<string | null>;
    settingsAt: Optional<number | null>;
  };
  sessions: { tokenHash: string; userId: number; expiresAt: number };
  /** What the desktop program trades for a session, once. */
  signInCodes: { codeHash: string; challenge: string; userId: number; expiresAt: number };

  workspaces: {
    fragment: string;
    ownerId: number | null;
    isPrivate: Bit;
    isLocked: Bit;
    deleteCode: string;
    /** Never goes back, so that no version number is used twice. */
    lastVersion: number;
  };
  versions: {
    fragment: string;
    version: number;
    editorMode: EditorMode;
    /** A pattern with its flags, delimiter and flavour; null for a text pipeline. */
    pattern: string | null;
    /** Everything else that was saved. */
    content: string;
    deleteCode: string;
    savedBy: number | null;
    savedAt: number;
  };
  /** What a person's own lists show of a workspace. */
  personalDetails: {
    userId: number;
    fragment: string;
    version: number;
    title: Optional<string | null>;
    /** A JSON list. */
    tags: Optional<string>;
    isFavorite: Optional<Bit>;
    addedAt: number;
  };

  libraryEntries: {
    fragment: string;
    /** The newest one; the entry shows its pattern. */
    version: number;
    editorMode: EditorMode;
    flavor: string | null;
    title: string;
    description: string;
    author: string | null;
    /** The title in its first line, then description and pattern, as `toSearchText` makes them. */
    searchText: string;
    upvotes: Optional<number>;
    downvotes: Optional<number>;
    /** The part of all votes that are upvotes, 0 without votes. */
    score: Derived<number>;
    isStarred: Optional<Bit>;
    publishedAt: number;
    changedAt: number;
  };
  votes: { fragment: string; userId: number; vote: 1 | -1 };

  quizAnswers: {
    userId: number;
    task: number;
    /** Answers are JSON text; `best` is the shortest one that passed. */
    latest: string;
    best: string | null;
    /** Null also when the task has come to refuse its best answer. */
    bestScore: number | null;
  };

  conversations: { id: string; userId: number | null; messages: string; expiresAt: number };
  /** A period is a day or a month, such as "2031-05-17" or "2031-05". */
  assistantUsage: { userId: number; period: string; used: number };
}

/** A person as somebody vouches for them. */
export type Identity = Omit<Insertable<Tables["users"]>, "id" | "settings" | "settingsAt">;

export type User = Selectable<Tables["users"]>;
export type Database = Kysely<Tables>;
/** What answers queries: the database itself, or a transaction in it. */
export type Queries = Database | Transaction<Tables>;
