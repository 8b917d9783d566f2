/*
 * Runs `KeyringStorage` over the real `openKeyring`, with a shell script in place of
 * `secret-tool`. The script's state is files in a temporary folder: `secret` holds the key, and
 * while `locked` exists each call fails. Each `open()` gives a storage that has no key in memory,
 * as after a new start of the program.
 */
import { chmodSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { openKeyring } from "./keyring.ts";
import { KeyringStorage } from "./keyring-storage.ts";

let folder: string;

/** Stands for the keyring's own program, which answers as the real one does. */
const secretTool = `#!/bin/sh
[ -e "$KEYRING/locked" ] && { echo "Cannot create an item in a locked collection" >&2; exit 1; }
case "$1" in
  store) cat > "$KEYRING/secret" ;;
  lookup) [ -e "$KEYRING/secret" ] || exit 1; cat "$KEYRING/secret" ;;
esac
`;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "keyring-"));
  mkdirSync(join(folder, "bin"));
  writeFileSync(join(folder, "bin/secret-tool"), secretTool);
  chmodSync(join(folder, "bin/secret-tool"), 0o700);
  // The old PATH stays behind the script's folder, because the script itself needs `cat`.
  vi.stubEnv("PATH", `${join(folder, "bin")}:${process.env.PATH}`);
  vi.stubEnv("KEYRING", folder);
});
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

const open = () => new KeyringStorage(openKeyring("Test"));

test("what one start encrypts the next one reads, and no one can change it", async () => {
  const bytes = await open().encrypt("naïve secret");
  expect(Buffer.from(bytes).toString()).not.toContain("secret");
  expect(await open().decrypt(bytes)).toBe("naïve secret");
  // The last byte belongs to the encrypted text, as the tag comes before it; one flipped bit makes
  // the tag check fail.
  const changed = bytes.map((byte, index) => (index === bytes.length - 1 ? byte ^ 1 : byte));
  await expect(open().decrypt(changed)).rejects.toThrow();
});

test("a locked keyring is unavailable for now, a lost key for good", async () => {
  const bytes = await open().encrypt("secret");
  writeFileSync(join(folder, "locked"), "");
  const storage = open();
  expect(await storage.isAvailable()).toBe(false);
  await expect(storage.decrypt(bytes)).rejects.toThrow("temporarily unavailable");
  rmSync(join(folder, "locked"));
  // The same storage recovers, since a failed request is not kept.
  expect(await storage.decrypt(bytes)).toBe("secret");
  rmSync(join(folder, "secret"));
  // Only a new storage notices the loss; the one above still holds the key in memory.
  await expect(open().decrypt(bytes)).rejects.toThrow("no longer in the keyring");
});
