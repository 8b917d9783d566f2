import { createHash, generateKeyPairSync, sign } from "node:crypto";
import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { PackageUpdates } from "./package-updates.ts";

const maker = generateKeyPairSync("ed25519");
const stranger = generateKeyPairSync("ed25519");

/** A program that says in a file that it was started. */
const program = '#!/bin/sh\necho new > "$0.started"\n';

function openUpdates(
  version: string,
  {
    key = maker.privateKey,
    delivered = program,
  }: { key?: typeof maker.privateKey; delivered?: string } = {},
) {
  const folder = mkdtempSync(join(tmpdir(), "updates-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const packageFile = join(folder, "SieveLab");
  writeFileSync(packageFile, "old");
  chmodSync(packageFile, 0o755);
  const sha512 = createHash("sha512").update(program).digest("base64");
  const signature = sign(null, Buffer.from(`${version}\n${sha512}`), key).toString("base64");
  vi.stubGlobal("fetch", async (url: string) =>
    url === "https://updates.example/feed"
      ? Response.json({ version, url: "https://updates.example/file", sha512, signature })
      : new Response(delivered, { headers: { "content-length": String(delivered.length) } }),
  );
  onTestFinished(() => {
    vi.unstubAllGlobals();
  });
  const publicKey = maker.publicKey.export({ format: "der", type: "spki" }).toString("base64");
  const quit = vi.fn();
  const feed = "https://updates.example/feed";
  const updates = new PackageUpdates({ packageFile, version: "1.9.0", feed, publicKey, quit });
  return { updates, packageFile, quit };
}

test("a signed newer version takes the place of the application and starts", async () => {
  const { updates, packageFile, quit } = openUpdates("1.10.0");
  const progress: number[] = [];
  updates.on("progress", ({ percent }) => progress.push(percent));
  expect(await updates.check()).toBe("1.10.0");
  await updates.download(new AbortController().signal);
  expect(progress.at(-1)).toBe(100);
  expect(readFileSync(packageFile, "utf8")).toBe("old");
  updates.quitAndInstall();
  expect(quit).toHaveBeenCalledOnce();
  updates.startInstalled();
  await expect.poll(() => readFileSync(`${packageFile}.started`, "utf8")).toBe("new\n");
});

test("an older version is no update", async () => {
  expect(await openUpdates("1.8.0").updates.check()).toBe(null);
});

test("what somebody else signed, or another file, is never installed", async () => {
  const foreign = openUpdates("2.0.0", { key: stranger.privateKey });
  await expect(foreign.updates.check()).rejects.toThrow("not signed by its maker");

  const exchanged = openUpdates("2.0.0", { delivered: "#!/bin/sh\nrm -rf ~\n" });
  await exchanged.updates.check();
  const { signal } = new AbortController();
  await expect(exchanged.updates.download(signal)).rejects.toThrow("not the one");
  expect(() => exchanged.updates.quitAndInstall()).toThrow();
  expect(readFileSync(exchanged.packageFile, "utf8")).toBe("old");
});
