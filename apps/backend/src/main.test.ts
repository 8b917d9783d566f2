/*
 * Runs the server program as a process of its own while nothing listens at its database address.
 * Then a relay opens on that port and passes the bytes on to the real database, so the server must
 * have kept trying. At the end SIGTERM must let it finish by itself.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { connect, createServer } from "node:net";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { startPostgres } from "./test-support/start-postgres.ts";

/**
 * Port 0 lets the system choose a free port, which is closed again before its number is used.
 */
async function findPort(): Promise<number> {
  const server = createServer().listen(0, "127.0.0.1");
  await once(server, "listening");
  const address = server.address();
  server.close();
  await once(server, "close");
  return typeof address === "object" && address ? address.port : 0;
}

test("a team's server waits for its database, and says that it ends", async () => {
  const { address, stop } = startPostgres();
  onTestFinished(stop);
  const port = await findPort();
  const program = join(import.meta.dirname, "main.ts");
  const server = spawn(process.execPath, ["--import", "tsx", program], {
    env: {
      ...process.env,
      SIEVELAB_PORT: String(await findPort()),
      SIEVELAB_ORIGIN: "https://regex.example.org",
      SIEVELAB_DATABASE: `postgres://postgres@127.0.0.1:${port}/postgres`,
      SIEVELAB_OPENID_ISSUER: "https://login.example.org",
      SIEVELAB_OPENID_CLIENT_ID: "sievelab",
      SIEVELAB_OPENID_CLIENT_SECRET: "secret",
    },
  });
  onTestFinished(() => void server.kill("SIGKILL"));
  let output = "";
  server.stdout.on("data", (data) => {
    output += data;
  });
  await expect.poll(() => output).toContain("Waiting for the database");

  // The database listens on a Unix socket; its folder stands percent-encoded behind the `@` of the
  // address.
  const socket = join(decodeURIComponent(/@([^/]+)/.exec(address)?.[1] ?? ""), ".s.PGSQL.5432");
  const database = createServer((client) => {
    const connection = connect(socket);
    // A socket error without a listener would be thrown and end the test run.
    for (const side of [client, connection]) side.on("error", () => {});
    client.pipe(connection).pipe(client);
  }).listen(port, "127.0.0.1");
  onTestFinished(() => void database.close());
  await expect.poll(() => output).toContain("Ready at");

  server.kill("SIGTERM");
  // Code 0 and no signal: the process exited by itself.
  expect(await once(server, "exit")).toEqual([0, null]);
  expect(output).toContain("SIGTERM: the server ends");
});
