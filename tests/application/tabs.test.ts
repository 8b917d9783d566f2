/*
 * Works the tab bar with mouse and keyboard and checks what becomes of the tabs and their text.
 * The first test goes through opening, renaming, closing and a restart. The other two mostly send
 * keys to the window instead of a field, so a letter lands wherever the application has put the
 * focus, and the pattern field is read afterwards to see where that was.
 */
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";

test("tabs are opened, renamed and closed, and come back with the next start", async () => {
  const profile = createProfile();
  const first = await startApplication(profile.folder);
  const tabs = first.shell.getByRole("tab");
  const countTabs = () => tabs.count();

  await first.shell.getByRole("button", { name: "New tab" }).click();
  await expect.poll(countTabs).toBe(2);
  await tabs.nth(1).and(first.shell.locator("[aria-selected=true]")).waitFor();
  const editor = await first.getEditor();
  await editor.getByRole("textbox", { name: "Regular expression" }).fill("a+");
  await tabs.nth(1).dblclick();
  await first.shell.getByRole("textbox", { name: "Rename Match" }).fill("Letters");
  await first.shell.getByRole("button", { name: "Save" }).click();
  await first.shell.getByRole("tab", { name: "Letters" }).waitFor();

  // The empty tab closes at once, the other one asks first.
  await tabs.first().click({ button: "middle" });
  await expect.poll(countTabs).toBe(1);
  // The locator is evaluated anew at each use, so the first tab is now the renamed one, whose
  // pattern makes it ask.
  await tabs.first().click({ button: "middle" });
  const question = first.shell.getByRole("alertdialog", { name: "Close tab" });
  await question.getByRole("button", { name: "Cancel" }).click();
  await question.waitFor({ state: "detached" });
  await first.quit();

  const second = await startApplication(profile.folder);
  expect(await second.shell.getByRole("tab").allInnerTexts()).toEqual(["Letters"]);
  const restored = await second.getEditor();
  expect(await restored.getByRole("textbox").first().innerText()).toBe("a+");
  await second.shell.getByRole("tab").first().click({ button: "middle" });
  await second.shell.getByRole("button", { name: "Close tab" }).click();
  // The window is never without a tab.
  await second.shell.getByRole("tab", { name: "Match" }).waitFor();
  // The menu of a tab knows those that came after it.
  await second.shell.getByRole("button", { name: "New tab" }).click();
  await expect.poll(() => second.shell.getByRole("tab").count()).toBe(2);
  await second.getEditor();
  await second.shell.getByRole("tab").first().click({ button: "right" });
  await second.shell.getByRole("menuitem", { name: "Close tabs to the right" }).click();
  await expect.poll(() => second.shell.getByRole("tab").count()).toBe(1);
  expect([...first.errors, ...second.errors]).toEqual([]);
});

test("each letter reaches the tab that was chosen before it, however quickly one types", async () => {
  const { window, shell, getEditor, errors } = await startApplication(createProfile().folder);
  const { keyboard } = window;
  await keyboard.type("first");
  for (const text of ["second", "third"]) {
    await keyboard.press("Control+t");
    await keyboard.type(text);
  }
  // Control+t opens a fourth tab and Control+w closes it, which puts the third in front again:
  // "-3" makes it "third-3". Control+Tab then goes on from the last tab to the first, which
  // becomes "first-1".
  await keyboard.press("Control+t");
  await keyboard.press("Control+w");
  await keyboard.type("-3");
  await keyboard.press("Control+Tab");
  await keyboard.type("-1");

  const readPattern = async () =>
    (await getEditor()).getByRole("textbox", { name: "Regular expression" }).innerText();
  // The keys above were pressed without waiting for any page, so the first read gets a minute for
  // all of them to arrive.
  await expect.poll(readPattern, { timeout: 60_000 }).toBe("first-1");
  for (const [index, pattern] of ["first-1", "second", "third-3"].entries()) {
    await shell.getByRole("tab").nth(index).click();
    await expect.poll(readPattern).toBe(pattern);
  }

  // Typing goes on in the tab whatever one clicks above it.
  await shell.getByRole("tab").nth(2).click();
  await shell.getByRole("button", { name: "Collapse navigation panel" }).click();
  await keyboard.type("!");
  await expect.poll(readPattern).toBe("third-3!");
  await shell.getByRole("tab").nth(2).click({ button: "right" });
  await shell.getByRole("menu").waitFor();
  await keyboard.press("Escape");
  // Asked inside the editor's frame, where it is true only if the focus is in that frame or in one
  // within it.
  const hasFocus = async () => (await getEditor()).evaluate(() => document.hasFocus());
  await expect.poll(hasFocus).toBe(true);
  // What was typed for a new tab is not for the one that is clicked before it is there.
  await keyboard.press("Control+t");
  await keyboard.type("fourth");
  await shell.getByRole("tab").nth(2).click();
  await expect.poll(readPattern, { timeout: 60_000 }).toBe("third-3!");
  await shell.getByRole("tab").nth(3).click();
  await expect.poll(readPattern).toBe("fourth");

  await keyboard.press("Control+a");
  await keyboard.press("Control+c");
  // The page with the text is still busy with the command when one already pastes.
  await (await getEditor()).evaluate(() => {
    // Blocks the page's thread for 300 ms at its next key. Capturing at the window puts this
    // before handlers further in, and it happens once, so later keys aren't held up.
    const stall = () => {
      for (const end = performance.now() + 300; performance.now() < end; );
    };
    addEventListener("keydown", stall, { once: true, capture: true });
  });
  // The second key doesn't wait for the first to be done, so the paste may come while the page
  // still stalls. It has to land in the new tab, where "fourth" and the "-4" typed next make
  // "fourth-4".
  await Promise.all(["Control+t", "Control+v"].map((key) => keyboard.press(key)));
  await keyboard.type("-4");
  await expect.poll(readPattern, { timeout: 60_000 }).toBe("fourth-4");
  expect(errors).toEqual([]);
});

test("typing goes on in the tab after whatever one does with the tabs above it", async () => {
  const { window, shell, getEditor, errors } = await startApplication(createProfile().folder);
  const { keyboard, mouse } = window;
  await keyboard.press("Control+t");
  await expect.poll(() => shell.getByRole("tab").count()).toBe(2);
  const editor = await getEditor();
  const pattern = editor.getByRole("textbox", { name: "Regular expression" });
  const question = shell.getByRole("alertdialog", { name: "Close tab" });
  // The letter is also what makes the tab ask before it closes. An empty tab would close at once,
  // and refuse would wait in vain.
  await keyboard.type("a");
  await expect.poll(() => pattern.innerText()).toBe("a");
  const tab = shell.getByRole("tab").nth(1);
  const drag = async (distance: number) => {
    // Measured for each drag, because an earlier one may have moved the tab.
    const { x, y } = (await tab.boundingBox())!;
    await mouse.move(x + 30, y + 9);
    await mouse.down();
    await mouse.move(x + 30 + distance, y + 9);
    await mouse.up();
  };
  // Escape declines the question, so the tab is still there for the next action. The dialog has to
  // be gone before a letter is typed, or it could take the key.
  const refuse = async () => {
    await question.waitFor();
    await keyboard.press("Escape");
    await question.waitFor({ state: "detached" });
  };

  const actions = [
    // The pointer jerks as the button comes up.
    () => drag(9),
    () => drag(60),
    async () => {
      await tab.click({ button: "middle" });
      await refuse();
    },
    async () => {
      await tab.click({ button: "right" });
      await shell.getByRole("menu").waitFor();
      await keyboard.press("Control+w");
      await refuse();
      // The shortcut was pressed while the menu was open, so the menu must have closed as well.
      expect(await shell.getByRole("menu").count()).toBe(0);
    },
  ];
  for (const [index, act] of actions.entries()) {
    await act();
    // One letter more after each action gives "ab", "abb", "abbb" and "abbbb", so a letter that
    // was lost or came twice shows in the round where it happened.
    await keyboard.type("b");
    await expect.poll(() => pattern.innerText()).toBe(`a${"b".repeat(index + 1)}`);
  }
  expect(errors).toEqual([]);
});
