import { mkdtempSync, rmSync } from "node:fs";
import { createServer } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { becomeSingleInstance, type Start } from "./single-instance.ts";

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "instance-"));
});
afterEach(() => rmSync(folder, { recursive: true }));

const start = (name: string): Start => ({
  arguments: ["node", "main.ts", name],
  workingFolder: "/",
});

test("a second start hands its arguments to the first, and becomes the first after that", async () => {
  const heard: Start[] = [];
  const first = await becomeSingleInstance(folder, start("a"), (other) => heard.push(other));
  expect(await becomeSingleInstance(folder, start("é.svlb"), () => {})).toBeNull();
  expect(heard).toEqual([start("é.svlb")]);
  first?.release();
  const third = await becomeSingleInstance(folder, start("c"), () => {});
  expect(third).not.toBeNull();
  third?.release();
});

test("of many starts after a killed one, exactly one goes on", async () => {
  // A listening socket whose file outlives it, as after a kill.
  const server = createServer().listen(join(folder, "old.sock"));
  await new Promise((resolve) => server.once("listening", resolve));
  const { linkSync } = await import("node:fs");
  linkSync(join(folder, "old.sock"), join(folder, "instance.sock"));
  await new Promise((resolve) => server.close(resolve));

  let handedOver = 0;
  const starts = Array.from({ length: 8 }, (_, index) =>
    becomeSingleInstance(folder, start(String(index)), () => handedOver++),
  );
  const running = (await Promise.all(starts)).filter((instance) => instance !== null);
  expect([running.length, handedOver]).toEqual([1, 7]);
  running[0]?.release();
});
