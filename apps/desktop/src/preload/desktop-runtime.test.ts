/*
 * Runs a test desktop in a new folder for each test and checks what pages hear from the shell
 * through their runtime. Values that are already known must reach a late listener at once, missing
 * settings must reach nobody, and closing must not hang on a page that has stopped listening.
 */
import { expect, test } from "vitest";
import { createTestFolder, idleStatus, TestDesktop } from "../test-support/test-desktop.ts";

const open = () => new TestDesktop(createTestFolder()).run();

test("a late listener hears the newest value at once, and nothing after it was removed", async () => {
  const { shell, active, host } = await open();
  const { runtime } = shell!;
  const heard: unknown[] = [];
  host.theme.setSystemDark(true);
  const stop = runtime.onTheme((theme) => heard.push(theme));
  expect(heard).toEqual(["dark"]);
  host.theme.setSystemDark(false);
  stop();
  host.theme.setSystemDark(true);
  expect(heard).toEqual(["dark", "light"]);

  active.runtime.publishWorkspace({ ...idleStatus, workspaceTitle: "Dates" });
  runtime.onTabModel(({ tabs }) => heard.push(tabs[0]?.documentTitle));
  expect(heard.at(-1)).toBe("Dates");
});

test("settings reach a listener only once there are any", async () => {
  const { shell, active } = await open();
  const heard: unknown[] = [];
  active.runtime.onPreferences((settings) => heard.push(settings));
  expect(heard).toEqual([]);
  shell!.runtime.publishPreferences({ theme: "dark" }, "/");
  active.runtime.onPreferences((settings) => heard.push(settings));
  // One entry is from the first listener, told when the settings came, the other from the late
  // one, told on subscribing.
  expect(heard).toEqual([{ theme: "dark" }, { theme: "dark" }]);
});

test("a page that no longer answers for its draft is not waited for", async () => {
  const desktop = await open();
  const { runtime } = desktop.active;
  const stop = runtime.onCheckpoint(() => expect.unreachable());
  // Removing the listener also tells the shell that this page takes no checkpoint requests.
  stop();
  desktop.active.draft = null;
  expect(await desktop.shell!.runtime.requestClose([desktop.active.id])).toBe("done");
});
