import { Database } from "@appthreat/sqlite3";
import { type Dialect, SqliteAdapter, SqliteIntrospector, SqliteQueryCompiler } from "kysely";
import { FileDriver } from "./file-driver.ts";

/** Keeps the database in one file, for one process. */
export async function useFile(path: string): Promise<Dialect> {
  const driver = new FileDriver(await openFile(path));
  try {
    // Another program, such as a backup, may hold the file for a moment.
    await driver.ask("pragma busy_timeout = 5000");
    await requireSound(driver);
    await driver.ask("pragma journal_mode = WAL");
    // A commit is on the disk before it is answered, also when the power fails.
    await driver.ask("pragma synchronous = FULL");
    await driver.ask("pragma foreign_keys = ON");
  } catch (error) {
    await driver.destroy();
    throw error;
  }
  return {
    createDriver: () => driver,
    createAdapter: () => new FileAdapter(),
    createIntrospector: (database) => new SqliteIntrospector(database),
    createQueryCompiler: () => new SqliteQueryCompiler(),
  };
}

/** The query builder holds that SQLite cannot take back changes of tables, and would leave half of them. */
class FileAdapter extends SqliteAdapter {
  override get supportsTransactionalDdl(): boolean {
    return true;
  }
}

function openFile(path: string): Promise<Database> {
  return new Promise((resolve, reject) => {
    const database = new Database(path, (error) => (error ? reject(error) : resolve(database)));
  });
}

/** Damage deep in the file would show only later, in the middle of somebody's work. */
async function requireSound(driver: FileDriver): Promise<void> {
  const [finding] = await driver.ask<{ quick_check: string }>("pragma quick_check(1)");
  if (finding?.quick_check !== "ok") {
    throw Object.assign(new Error(finding?.quick_check), { code: "SQLITE_CORRUPT" });
  }
}
