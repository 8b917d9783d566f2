import { spawn } from "node:child_process";
import { once } from "node:events";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { expect, test } from "vitest";
import { createTestFolder } from "../test-support/test-desktop.ts";
import { restoreSession } from "./restore-session.ts";

const program = fileURLToPath(new URL("../test-support/write-drafts.ts", import.meta.url));

/** Has a process write drafts and kills it; gives the number of the last draft it called safe. */
async function writeUntilKilled(folder: string, delay: number): Promise<number> {
  const child = spawn(process.execPath, ["--import", "tsx", program, folder]);
  let output = "";
  let problems = "";
  child.stdout.on("data", (text) => {
    if (!output) setTimeout(() => child.kill("SIGKILL"), delay);
    output += text;
  });
  child.stderr.on("data", (text) => {
    problems += text;
  });
  await once(child, "close");
  expect(problems).toBe("");
  return Number(output.trim().split("\n").at(-1));
}

// Pages hand a change over within two seconds, so what is safe is never more than three seconds old.
test("a process killed while it writes leaves a session with every draft it called safe", async () => {
  const kills = Array.from({ length: 4 }, async () => {
    const folder = join(createTestFolder(), "session");
    for (let round = 0; round < 2; round++) {
      const delay = Math.random() * 150;
      const safe = await writeUntilKilled(folder, delay);
      const { session, warning } = await restoreSession(folder);
      const { workspace } = await session.loadTab(session.state.tabs[0]!);
      expect(warning, `killed after ${delay} ms`).toBeNull();
      expect(Number(workspace?.regex), `killed after ${delay} ms`).toBeGreaterThanOrEqual(safe);
    }
  });
  await Promise.all(kills);
});
