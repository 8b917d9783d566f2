import type { Database } from "@appthreat/sqlite3";
import type { CompiledQuery, DatabaseConnection, Driver, QueryResult } from "kysely";

/** What the query builder needs of SQLite, whose engine answers from a thread of its own. */
export class FileDriver implements Driver, DatabaseConnection {
  readonly #database: Database;
  /** Ends when whoever asked last for the one connection has given it back. */
  #isFree: Promise<void> = Promise.resolve();
  #giveBack = () => {};

  constructor(database: Database) {
    this.#database = database;
  }

  ask<Row>(sql: string, parameters: readonly unknown[] = []): Promise<Row[]> {
    return new Promise((resolve, reject) => {
      const answer = (error: Error | null, rows: Row[]) => (error ? reject(error) : resolve(rows));
      this.#database.all<Row>(sql, parameters, answer);
    });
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
    return this;
  }

  async releaseConnection(): Promise<void> {
    this.#giveBack();
  }

  async beginTransaction(): Promise<void> {
    await this.ask("begin");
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
    await this.acquireConnection();
    await new Promise<void>((resolve, reject) => {
      this.#database.close((error) => (error ? reject(error) : resolve()));
    });
  }
}
