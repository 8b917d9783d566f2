import { FileDriver } from "./file-driver.ts";

type Row = Record<string, string | number | null>;

/** How many rows are read at once. */
const BATCH = 50;

/** Texts that hold records: half of one is of no use. */
const RECORDS = ["content", "pattern", "tags", "settings", "messages", "latest", "best"];

/**
 * Copies into a person's database what can still be read of another one, which may be damaged. What is
 * there already stays as it is.
 */
export async function rescueRows(path: string, source: string): Promise<void> {
  const reader = new FileDriver(":memory:");
  const writer = new FileDriver(path);
  try {
    await reader.open();
    // Else nothing could be read of a file that was cut off.
    await reader.ask("pragma writable_schema = on");
    await reader.ask("attach database ? as source", [source]);
    await writer.open();
    await writer.beginTransaction();
    await writer.ask("pragma defer_foreign_keys = on");
    const tables = await writer.ask<{ name: string }>(
      `select name from sqlite_schema
        where type = 'table' and name not like 'kysely_%' and name not like 'sqlite_%'`,
    );
    for (const { name } of tables) await copyTable(reader, writer, name);
    await joinRows(writer);
    await writer.commitTransaction();
  } finally {
    await reader.close();
    await writer.close();
  }
}

async function copyTable(reader: FileDriver, writer: FileDriver, table: string): Promise<void> {
  const known = await reader.ask<{ name: string }>(
    "select name from pragma_table_info(?, 'source')",
    [table],
  );
  const columns = await writer.ask<{ name: string; type: string; isUser: number }>(
    `select name, type, name in (select "from" from pragma_foreign_key_list(?1)
      where "table" = 'users') as isUser from pragma_table_info(?1)
      where name in (select value from json_each(?2))`,
    [table, JSON.stringify(known.map(({ name }) => name))],
  );
  if (columns.length === 0) return;
  const names = columns.map(({ name }) => name).join(", ");
  // A damaged tree can lead to rows of another table.
  const isWhole = columns.map(({ name, type }) => {
    if (RECORDS.includes(name)) return `coalesce(json_valid(${name}), 1)`;
    return `typeof(${name}) in ('null', '${/text/i.test(type) ? "text" : "integer"}')`;
  });
  const query = `select rowid as place, ${names} from source.${table}
    where rowid >= ? and ${isWhole.join(" and ")} order by rowid limit ?`;
  // The one person who uses this file may have another number there.
  const values = columns.map(({ isUser }) =>
    isUser ? "iif(? is null, null, (select id from users))" : "?",
  );
  const insertion = `insert or ignore into ${table} (${names}) values (${values.join(", ")})`;
  const read = (first: number, count: number) =>
    reader.ask<Row>(query, [first, count]).catch((error) => {
      // What lies behind the end of a file that was cut off is such an error, too.
      if (isDamage(error) || error.code === "SQLITE_IOERR") return null;
      throw error;
    });
  for await (const { place, ...row } of readRows(read)) {
    await writer.ask(insertion, Object.values(row));
  }
}

/** Gives all rows that can be read, also those behind damaged places. */
async function* readRows(read: (first: number, count: number) => Promise<Row[] | null>) {
  let first: number | null = 1;
  while (first !== null) {
    const rows: Row[] | null = (await read(first, BATCH)) ?? (await read(first, 1));
    if (rows?.length === 0) return;
    yield* rows ?? [];
    const last: Row | undefined = rows?.at(-1);
    first = last ? Number(last.place) + 1 : await findReadable(first, read);
  }
}

/** Finds where a table can be read again behind a damaged place; null where it ends. */
async function findReadable(
  damaged: number,
  read: (first: number, count: number) => Promise<Row[] | null>,
): Promise<number | null> {
  let gap = 1;
  while (!(await read(damaged + gap, 1))) {
    gap *= 2;
    if (gap > 2 ** 50) return null;
  }
  let low = damaged + Math.floor(gap / 2);
  let high = damaged + gap;
  while (high - low > 1) {
    const middle = Math.floor((low + high) / 2);
    if (await read(middle, 1)) high = middle;
    else low = middle;
  }
  return high;
}

/** Makes whole again what only half came back. */
async function joinRows(writer: FileDriver): Promise<void> {
  // The texts stand in the versions: they must not go because a line about them is lost.
  await writer.ask(`insert into workspaces
    (fragment, owner_id, is_private, is_locked, delete_code, last_version)
    select fragment, max(saved_by), max(saved_by) is not null, 0,
      substr(hex(randomblob(32)), 1, 43), max(version) from versions
    where fragment not in (select fragment from workspaces) group by fragment`);
  await writer.ask("delete from workspaces where fragment not in (select fragment from versions)");
  for (;;) {
    const lost = await writer.ask<{ table: string; rowid: number }>(
      `select "table", rowid from pragma_foreign_key_check`,
    );
    if (lost.length === 0) break;
    for (const { table, rowid } of lost) {
      await writer.ask(`delete from ${table} where rowid = ?`, [rowid]);
    }
  }
  for (const list of ["personal_details", "library_entries"]) {
    await writer.ask(`update ${list} set version =
        (select max(version) from versions where fragment = ${list}.fragment)
      where (fragment, version) not in (select fragment, version from versions)`);
  }
  // The library of both files began with the same entries.
  await writer.ask(`delete from workspaces where owner_id is null and last_version = 1
    and fragment not in (select fragment from personal_details union select fragment from votes)
    and fragment in (select other.fragment from library_entries
      join versions as first on first.fragment = library_entries.fragment
      join versions as other on other.pattern is first.pattern and other.content = first.content
      where other.rowid > first.rowid)`);
}

/** Anything else may pass: a full disk, a file that another program holds. */
export function isDamage(error: unknown): boolean {
  const code = error instanceof Error && "code" in error ? String(error.code) : "";
  return /^SQLITE_(CORRUPT|NOTADB)/.test(code);
}
