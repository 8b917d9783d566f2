import { expect, test } from "vitest";
import { createContent } from "../test-support/drafts.ts";
import { createTestFolder, TestDesktop } from "../test-support/test-desktop.ts";

const names = (desktop: TestDesktop) => desktop.model.tabs.map((tab) => tab.customName);

test("a restart brings back tabs, names, order and texts", async () => {
  const profile = createTestFolder();
  const first = await new TestDesktop(profile).run();
  expect(first.window.isVisible).toBe(true);
  expect(first.model.tabs).toHaveLength(1);
  await first.shell!.runtime.newTab();
  await first.shell!.runtime.newTab();
  const [a, b, c] = first.model.tabs.map((tab) => tab.id);
  await first.shell!.runtime.renameWorkspace(b!, " Dates ");
  await first.shell!.runtime.reorderWorkspaces([c!, b!]);
  await first.shell!.runtime.selectWorkspace(b!);
  await first.tabs.get(b!)!.save({ workspace: createContent({ regex: "\\d{4}" }) });
  first.host.application.quit();
  await first.settle();
  expect(first.host.application.hasQuit).toBe(true);

  const second = await new TestDesktop(profile).run();
  expect(second.model.tabs.map((tab) => tab.id)).toEqual([c, b, a]);
  expect(names(second)).toEqual([undefined, "Dates", undefined]);
  expect(second.model.activeId).toBe(b);
  expect([...second.tabs.keys()]).toEqual([b]);
  expect(second.active.handoff?.tab.workspace?.regex).toBe("\\d{4}");
});
