import SqliteDatabase from "better-sqlite3";
import { type Dialect, SqliteDialect } from "kysely";

/** Keeps the database in one file, for one process. */
export function useFile(path: string): Dialect {
  const database = new SqliteDatabase(path);
  try {
    requireSound(database);
  } catch (error) {
    database.close();
    throw error;
  }
  database.pragma("journal_mode = WAL");
  // A commit is on the disk before it is answered, also when the power fails.
  database.pragma("synchronous = FULL");
  database.pragma("foreign_keys = ON");
  return new SqliteDialect({ database });
}

/** Damage deep in the file would show only later, in the middle of somebody's work. */
function requireSound(database: SqliteDatabase.Database): void {
  const finding = database.pragma("quick_check(1)", { simple: true });
  if (finding !== "ok") throw new SqliteDatabase.SqliteError(String(finding), "SQLITE_CORRUPT");
}
