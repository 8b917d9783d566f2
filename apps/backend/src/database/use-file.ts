import SqliteDatabase from "better-sqlite3";
import { type Dialect, SqliteDialect } from "kysely";

/** Keeps the database in one file, for one process. */
export function useFile(path: string): Dialect {
  const database = new SqliteDatabase(path);
  database.pragma("journal_mode = WAL");
  // A commit is on the disk before it is answered, also when the power fails.
  database.pragma("synchronous = FULL");
  database.pragma("foreign_keys = ON");
  return new SqliteDialect({ database });
}
