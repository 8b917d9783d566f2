/*
 * Asks a running editor page which scripts it began to load before its "first-view" mark, and adds
 * up the compressed size of the same files in the built web application.
 */
import { readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { gzipSync } from "node:zlib";
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

const pages = fileURLToPath(new URL("../../apps/web/dist", import.meta.url));

test("an editor page needs less than 500 KB of compressed script to start", async () => {
  const profile = createProfile();
  const application = await startApplication(profile.folder);
  const editor = await application.getEditor();
  const scripts = await editor.evaluate(() =>
    performance
      .getEntriesByType("resource")
      .filter(
        ({ startTime }) => startTime < performance.getEntriesByName("first-view")[0]!.startTime,
      )
      .map(({ name }) => new URL(name).pathname)
      .filter((path) => /^\/static\/.*\.js$/.test(path)),
  );
  const sizes = scripts.map((path) => gzipSync(readFileSync(pages + path)).length);
  const total = sizes.reduce((sum, size) => sum + size, 0);
  // If no script were found, the sum would be 0 and pass the upper limit, so a lower one is needed
  // as well.
  expect(total).toBeGreaterThan(100_000);
  expect(total).toBeLessThan(500_000);
});
