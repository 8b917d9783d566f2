/*
 * Takes one cookie file through a keyring that works, is locked and is missing, and checks what
 * stays on the disk and what a jar still sends. The steps share one path and one storage, so their
 * order matters.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, statSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { MemorySecureStorage } from "../memory/memory-services.ts";
import { CookieFile } from "./cookie-file.ts";

test("lasting cookies are saved so that nobody else can read them", async () => {
  const folder = mkdtempSync(join(tmpdir(), "cookies-"));
  const path = join(folder, "cookies");
  vi.spyOn(console, "error").mockImplementation(() => {});
  const storage = new MemorySecureStorage();
  const open = async () => {
    const file = new CookieFile(path, storage);
    return { file, jar: await file.open() };
  };
  const { file, jar } = await open();
  // Max-Age makes the first cookie a lasting one. The second has no expiry and stays in this jar's
  // memory, so the jar opened next sends only the first.
  jar.receive("https://a.test/", ["login=secret; Max-Age=60", "visit=1"]);
  await file.flush();
  expect(readFileSync(path, "utf8")).not.toContain("secret");
  expect(statSync(path).mode & 0o777).toBe(0o600);
  const next = await open();
  expect(next.jar.headerFor("https://a.test/")).toBe("login=secret");

  // The keyring may open again; only whoever signs out is done with what it keeps.
  storage.state = "locked";
  const locked = await open();
  // A cookie without an expiry leaves nothing to save, so the unread file stays. The clear below
  // hands over an empty list, which removes the file.
  locked.jar.receive("https://a.test/", ["visit=2"]);
  await locked.file.flush();
  expect(existsSync(path)).toBe(true);
  locked.jar.clear();
  await locked.file.flush();
  expect(existsSync(path)).toBe(false);
  storage.state = "missing";
  next.jar.receive("https://a.test/", ["login=secret; Max-Age=60"]);
  await next.file.flush();
  expect([existsSync(path), next.jar.headerFor("https://a.test/")]).toEqual([
    false,
    "login=secret",
  ]);
  rmSync(folder, { recursive: true });
});
