/*
 * Runs the updater against a throwaway folder and a stubbed `fetch`, so that signing, hashing,
 * renaming and starting are real and only the network is not. A shell script plays the new version
 * and the text "old" the installed one, which makes the file's content tell which of them is in
 * place. The tests go through check, download, quitAndInstall and finish in that order, or stop
 * early to see what is left in the folder.
 */
import { generateKeyPairSync } from "node:crypto";
import { chmodSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { makeOffer } from "./offer.ts";
import { PackageUpdates } from "./package-updates.ts";

const maker = generateKeyPairSync("ed25519");
const stranger = generateKeyPairSync("ed25519");

/** A program that says in a file that it was started. */
const program = '#!/bin/sh\n[ "$1" = --unpack ] || echo new > "$0.started"\n';

/**
 * The installed version is 1.9.0 throughout. `offered` is what gets hashed and signed, while
 * `delivered` is what the server sends; left empty, it falls back to `offered`.
 */
function openUpdates(
  version: string,
  { key = maker.privateKey, offered = program, delivered = "" } = {},
) {
  const folder = mkdtempSync(join(tmpdir(), "updates-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const packageFile = join(folder, "SieveLab");
  writeFileSync(packageFile, "old");
  chmodSync(packageFile, 0o755);
  const feed = "https://updates.example/feed";
  const file = delivered || offered;
  const offer = makeOffer(version, "file", Buffer.from(offered), key);
  vi.stubGlobal("fetch", async (url: string | URL) =>
    String(url) === feed
      ? Response.json(offer)
      : new Response(file, { headers: { "content-length": String(file.length) } }),
  );
  onTestFinished(() => {
    vi.unstubAllGlobals();
  });
  const publicKey = maker.publicKey.export({ format: "der", type: "spki" }).toString("base64");
  const quit = vi.fn();
  const updates = new PackageUpdates({ packageFile, version: "1.9.0", feed, publicKey, quit });
  return { updates, folder, packageFile, quit };
}

test("a signed newer version takes the place of the application and starts", async () => {
  // As plain text "1.10.0" sorts before "1.9.0"; it is newer only when the numbers are compared.
  const { updates, packageFile, quit } = openUpdates("1.10.0");
  const progress: number[] = [];
  updates.on("progress", ({ percent }) => progress.push(percent));
  expect(await updates.check()).toBe("1.10.0");
  await updates.download(new AbortController().signal);
  expect(progress.at(-1)).toBe(100);
  expect(readFileSync(packageFile, "utf8")).toBe("old");
  updates.quitAndInstall();
  expect(quit).toHaveBeenCalledOnce();
  updates.finish();
  // The script runs detached and writes its file at some later moment, hence the polling.
  await expect.poll(() => readFileSync(`${packageFile}.started`, "utf8")).toBe("new\n");
});

test("an older version is no update", async () => {
  expect(await openUpdates("1.8.0").updates.check()).toBe(null);
});

test("what somebody else signed is no update", async () => {
  const { updates } = openUpdates("2.0.0", { key: stranger.privateKey });
  await expect(updates.check()).rejects.toThrow("not signed by its maker");
});

test.each([
  ["another file than the signed one", { delivered: "#!/bin/sh\nrm -rf ~\n" }, "not the one"],
  ["one that cannot run here", { offered: "#!/bin/sh\necho too old >&2; exit 1\n" }, "too old"],
])("%s leaves the application as it was", async (_, files, reason) => {
  const { updates, folder, packageFile } = openUpdates("2.0.0", files);
  await updates.check();
  await expect(updates.download(new AbortController().signal)).rejects.toThrow(reason);
  // The failed download has removed its file, so the rename finds nothing and throws before the
  // application is touched.
  expect(() => updates.quitAndInstall()).toThrow();
  expect(readFileSync(packageFile, "utf8")).toBe("old");
  expect(readdirSync(folder)).toEqual(["SieveLab"]);
});

test("a downloaded version that nobody installs goes with the end of the program", async () => {
  const { updates, folder } = openUpdates("2.0.0");
  await updates.check();
  await updates.download(new AbortController().signal);
  updates.finish();
  expect(readdirSync(folder)).toEqual(["SieveLab"]);
});

test("a download that the end of the program breaks off leaves nothing behind", async () => {
  const { updates, folder } = openUpdates("2.0.0");
  await updates.check();
  const end = new AbortController();
  let left: string[] = [];
  // The folder is listed inside the listener because the rejected download removes the partial
  // file as well; a later listing would pass even if `finish` had left it there.
  updates.on("progress", () => {
    end.abort();
    updates.finish();
    left = readdirSync(folder);
  });
  await expect(updates.download(end.signal)).rejects.toThrow();
  expect(left).toEqual(["SieveLab"]);
});
