import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

test("a text file that the application is started with becomes the test string of a tab", async () => {
  const profile = createProfile();
  const path = join(profile.folder, "notes.txt");
  writeFileSync(path, "\ufeffZoë, 12 March", "utf16le");
  const application = await startApplication(profile.folder, { parameters: [path] });
  const editor = await application.getEditor();

  await editor.getByText("How should “notes.txt” be opened?").waitFor();
  await editor.getByRole("button", { name: "Open as Text" }).click();
  const text = editor.getByRole("textbox", { name: "Test String" });
  await expect.poll(() => text.innerText()).toBe("Zoë, 12 March");
  expect(application.errors).toEqual([]);
  expect(readCommands().filter((command) => command.includes(path))).toEqual([]);
});

/** How the running programs were started, as every user of the computer can read it. */
function readCommands(): string[] {
  return readdirSync("/proc").flatMap((entry) => {
    try {
      return readFileSync(join("/proc", entry, "cmdline"), "utf8");
    } catch {
      // No program, or one that has just ended.
      return [];
    }
  });
}

test("a field for files opens the dialog of the system, which comes back before the window that was clicked", async () => {
  const profile = createProfile();
  const path = join(profile.folder, "notes.txt");
  writeFileSync(path, "from the dialog");
  const programs = join(profile.folder, "programs");
  mkdirSync(programs);
  const shown = join(profile.folder, "shown");
  // The user makes his choice only in the second one.
  const dialog = `#!/bin/sh\nmkdir "${shown}" && exec sleep 600\necho "${path}"`;
  writeFileSync(join(programs, "zenity"), dialog, { mode: 0o755 });
  const environment = { PATH: `${programs}:${process.env.PATH}` };
  const application = await startApplication(profile.folder, { environment });
  const editor = await application.getEditor();

  await editor.getByRole("button", { name: "browse files" }).click();
  await expect.poll(() => existsSync(shown)).toBe(true);
  // On the menu bar: the browser may not know yet that the page beneath is covered.
  await application.window.mouse.click(900, 10);
  await editor.getByRole("button", { name: "Open as Text" }).click();
  const text = editor.getByRole("textbox", { name: "Test String" });
  await expect.poll(() => text.innerText()).toBe("from the dialog");
  expect(application.errors).toEqual([]);
});
