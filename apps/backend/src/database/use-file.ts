import { type Dialect, SqliteAdapter, SqliteIntrospector, SqliteQueryCompiler } from "kysely";
import { FileDriver } from "./file-driver.ts";

/** Keeps the database in one file, which other programs may use at the same time. */
export async function useFile(path: string): Promise<Dialect> {
  const driver = new FileDriver(path);
  try {
    await driver.open();
    await requireSound(driver);
  } catch (error) {
    await driver.close();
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

/** Damage deep in the file would show only later, in the middle of somebody's work. */
async function requireSound(driver: FileDriver): Promise<void> {
  const [finding] = await driver.ask<{ integrity_check: string }>("pragma integrity_check(1)");
  if (finding?.integrity_check !== "ok") {
    throw Object.assign(new Error(finding?.integrity_check), { code: "SQLITE_CORRUPT" });
  }
}
