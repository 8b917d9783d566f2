/*
 * Builds a package with a fresh signing key, starts it and lets it fetch an update from a small
 * HTTP server inside the test. The server has to listen before the build, because its port is part
 * of the feed address that the build is given. The first start leaves a workspace behind, and a
 * second one on the same folder must show its match again after the update.
 */
import { execFile } from "node:child_process";
import { generateKeyPairSync } from "node:crypto";
import { once } from "node:events";
import { readFileSync, statSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, onTestFinished, test } from "vitest";
import { makeOffer } from "../../packages/desktop-host/src/updates/offer.ts";
import { createProfile, startApplication } from "../support/application.ts";

test("the packaged application matches, saves, and replaces itself by a newer version", async () => {
  const { folder } = createProfile();
  const packageFile = join(folder, "SieveLab of mine");
  const keyFile = join(folder, "key.pem");
  const { privateKey } = generateKeyPairSync("ed25519");
  writeFileSync(keyFile, privateKey.export({ format: "pem", type: "pkcs8" }));
  // The same file under a higher number will do for a newer version.
  const server = createServer((request, response) => {
    // Read at each request, because the package is built only after the server has started.
    const file = readFileSync(packageFile);
    const offer = makeOffer("999.0.0", "file", file, privateKey);
    response.end(request.url === "/feed" ? JSON.stringify(offer) : file);
  }).listen(0, "127.0.0.1");
  onTestFinished(() => void server.close());
  // Port 0 lets the system choose a free port, which is known only after this event.
  await once(server, "listening");
  const feed = `http://127.0.0.1:${(server.address() as AddressInfo).port}/feed`;
  await promisify(execFile)(
    process.execPath,
    ["--import", "tsx", "scripts/package/make-package.ts", packageFile],
    { env: { ...process.env, SIEVELAB_UPDATE_FEED: feed, SIEVELAB_SIGNING_KEY: keyFile } },
  );
  const options = { packageFile, environment: { XDG_DATA_HOME: folder } };

  const first = await startApplication(folder, options);
  const editor = await first.getEditor();
  await editor.getByRole("textbox", { name: "Regular expression" }).fill("(\\w+)@");
  await editor.getByRole("textbox", { name: "Test String" }).fill("ada@example");
  await editor.getByText("1 match").waitFor();
  await first.window.keyboard.press("Control+s");
  await editor.getByRole("button", { name: "Save with a link" }).click();
  const dialog = editor.getByRole("dialog");
  expect(await dialog.getByRole("textbox").first().inputValue()).toContain("/r/");
  await dialog.getByRole("button", { name: "Close" }).last().click();

  // The newer package has the same bytes, so its content can't show that it was replaced. Another
  // inode number under the same path does.
  const { ino } = statSync(packageFile);
  await editor.getByRole("button", { name: "Update available" }).click();
  await editor.getByRole("button", { name: "Restart and apply" }).click();
  await expect.poll(() => statSync(packageFile).ino).not.toBe(ino);
  const second = await startApplication(folder, options);
  const restored = await second.getEditor();
  await restored.getByText("1 match").waitFor();
  expect([...first.errors, ...second.errors]).toEqual([]);
});
