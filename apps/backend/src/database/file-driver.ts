import { statSync } from "node:fs";
import { Database, type Statement } from "@appthreat/sqlite3";
import type { CompiledQuery, DatabaseConnection, Driver, QueryResult } from "kysely";

/** What each connection is told before it is used. */
const SETTINGS = [
  // Another program, such as a backup, may hold the file for a moment.
  "busy_timeout = 5000",
  // Whoever copies the one file gets all that was answered, and two computers may share it: neither holds
  // with a log of changes beside it. What a journal keeps of deleted texts goes with each commit.
  "journal_mode = persist",
  "journal_size_limit = 0",
  // Journal, file and the emptied journal are on the disk before a commit is answered. FULL adds only
  // another wait for the journal, which its checksums spare.
  "synchronous = NORMAL",
  "foreign_keys = ON",
  // What is deleted is overwritten.
  "secure_delete = ON",
];

/** How many statements stay prepared. */
const MOST_STATEMENTS = 200;

/** What the query builder needs of SQLite, whose engine answers from a thread of its own. */
export class FileDriver implements Driver, DatabaseConnection {
  readonly #path: string;
  #database: Database | null = null;
  /** By their text: to prepare one takes as long as to run it. */
  readonly #statements = new Map<string, Statement>();
  /** How this program has left the file. */
  #stamp = "";
  /** Ends when whoever asked last for the one connection has given it back. */
  #isFree: Promise<void> = Promise.resolve();
  #giveBack = () => {};

  constructor(path: string) {
    this.#path = path;
  }

  async open(): Promise<void> {
    this.#database = await new Promise<Database>((resolve, reject) => {
      const database = new Database(this.#path, (error) =>
        error ? reject(error) : resolve(database),
      );
    });
    for (const setting of SETTINGS) await this.ask(`pragma ${setting}`);
    this.#stamp = this.#readStamp();
  }

  async close(): Promise<void> {
    const database = this.#database;
    this.#database = null;
    this.#forgetStatements();
    await new Promise<void>((resolve, reject) => {
      if (!database) return resolve();
      database.close((error) => (error ? reject(error) : resolve()));
    });
  }

  async ask<Row>(sql: string, parameters: readonly unknown[] = []): Promise<Row[]> {
    const statement = this.#statements.get(sql) ?? (await this.#prepare(sql));
    return new Promise((resolve, reject) => {
      const answer = (error: Error | null, rows: Row[]) => (error ? reject(error) : resolve(rows));
      statement.all<Row>(parameters, answer);
    });
  }

  #prepare(sql: string): Promise<Statement> {
    return new Promise((resolve, reject) => {
      if (!this.#database) return reject(new Error("The database is closed."));
      const statement = this.#database.prepare(sql, (error) => {
        if (error) return reject(error);
        this.#statements.set(sql, statement);
        resolve(statement);
      });
    });
  }

  #forgetStatements(): void {
    for (const statement of this.#statements.values()) statement.finalize();
    this.#statements.clear();
  }

  /** Tells whether anybody has written to the file, or put another in its place. */
  #readStamp(): string {
    const file = this.#path === ":memory:" ? null : statSync(this.#path, { throwIfNoEntry: false });
    return file ? `${file.ino} ${file.mtimeMs} ${file.size}` : "";
  }

  /**
   * Opens the file anew when another program has changed it. One that copies files, from a backup or from
   * another computer, tells the engine nothing: it would write into a file that has no name any more, or mix
   * what it remembers with what is there now.
   */
  async #followFile(): Promise<void> {
    const stamp = this.#readStamp();
    if (this.#database && this.#stamp === stamp) return;
    // Nobody asked for an empty one in its place.
    if (!stamp)
      throw Object.assign(new Error(`${this.#path} is gone`), { code: "SQLITE_CANTOPEN" });
    await this.close();
    await this.open();
  }

  async init(): Promise<void> {}

  async acquireConnection(): Promise<DatabaseConnection> {
    const isFree = this.#isFree;
    let giveBack = () => {};
    this.#isFree = new Promise((resolve) => {
      giveBack = resolve;
    });
    await isFree;
    this.#giveBack = giveBack;
    try {
      await this.#followFile();
    } catch (error) {
      giveBack();
      throw error;
    }
    return this;
  }

  async releaseConnection(): Promise<void> {
    this.#stamp = this.#readStamp();
    if (this.#statements.size > MOST_STATEMENTS) this.#forgetStatements();
    this.#giveBack();
  }

  async beginTransaction(): Promise<void> {
    // Whoever began by reading could not wait for another program that writes.
    await this.ask("begin immediate");
  }

  async commitTransaction(): Promise<void> {
    await this.ask("commit");
  }

  async rollbackTransaction(): Promise<void> {
    // Some errors, such as a full disk, have ended the transaction already.
    await this.ask("rollback").catch(() => {});
  }

  /** Tells no number of changed rows: whoever needs them lets the query return them. */
  async executeQuery<Row>({ sql, parameters }: CompiledQuery): Promise<QueryResult<Row>> {
    return { rows: await this.ask<Row>(sql, parameters) };
  }

  streamQuery(): never {
    throw new Error("Rows are read all at once.");
  }

  async destroy(): Promise<void> {
    // Whoever has the connection ends his work first.
    const isFree = this.#isFree;
    this.#isFree = new Promise(() => {});
    await isFree;
    await this.close();
  }
}
