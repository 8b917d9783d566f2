/*
 * Prepares one temporary folder twice, first with a foreign lock and a zoomed window, then with a
 * lock of this computer, and checks what is left.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { hostname, tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { prepareProfile } from "./browser-profile.ts";

test("a lock of another computer and a zoom of the whole window go, all else stays", () => {
  const folder = mkdtempSync(join(tmpdir(), "profile-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const preferences = join(folder, "Default/Preferences");
  mkdirSync(join(folder, "Default"));
  const zoom = { per_host_zoom_levels: { x: { "sievelab.localhost": { zoom_level: 3 } } } };
  writeFileSync(preferences, JSON.stringify({ browser: { a: 1 }, partition: zoom }));
  const lock = join(folder, "SingletonLock");
  // The link may dangle, since only its text is read: without this computer's name and a dash in
  // front, the lock counts as foreign.
  symlinkSync("another-123", lock);
  prepareProfile(folder);
  expect(JSON.parse(readFileSync(preferences, "utf8"))).toEqual({
    browser: { a: 1 },
    partition: {},
    download_bubble: { partial_view_enabled: false },
    credentials_enable_service: false,
    autofill: { profile_enabled: false },
  });
  // It fails when the lock is still there.
  symlinkSync(`${hostname()}-123`, lock);
  prepareProfile(folder);
  // A link cannot replace an existing one, so EEXIST proves that the second run kept the lock.
  expect(() => symlinkSync("x", lock)).toThrow("EEXIST");
});
