import { type Dialect, PostgresDialect } from "kysely";
import pg from "pg";

/** Asks a PostgreSQL server, which several processes may share. */
export function usePostgres(connectionString: string): Dialect {
  const pool = new pg.Pool({ connectionString });
  // Whole numbers of eight bytes come as text otherwise; none here is beyond 2^53.
  pg.types.setTypeParser(pg.types.builtins.INT8, Number);
  // A lost connection is replaced; without these listeners it would end the process, whether it was
  // idle or held by a transaction at that moment.
  pool.on("error", () => {});
  pool.on("connect", (client) => {
    client.on("error", ({ message }) => console.error("Lost a database connection:", message));
  });
  return new PostgresDialect({ pool });
}
