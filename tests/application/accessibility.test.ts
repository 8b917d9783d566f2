/*
 * Walks through the application in one long session and looks for accessibility barriers at each
 * stop. The stops build on each other: sign-in, a saved workspace and unsaved changes open the way
 * to later pages and dialogs, so their order matters. Findings are collected by place and compared
 * once at the end, so a single run reports them all.
 */
import { expect, test } from "vitest";
import { createProfile, startApplication } from "../support/application.ts";
import { findBarriers } from "../support/barriers.ts";
import { addKeyring, signIn } from "../support/sign-in.ts";

/** Makes the assistant ready for questions, which nobody asks here. */
const model = {
  SIEVELAB_ASSISTANT_URL: "http://127.0.0.1:1/",
  SIEVELAB_ASSISTANT_MODEL: "small",
};

test("no page and no dialog keeps anybody out", async () => {
  const { folder } = createProfile();
  const application = await startApplication(folder, {
    environment: { ...addKeyring(folder), ...model },
  });
  const { shell, getEditor } = application;
  const { keyboard } = application.window;
  const page = await getEditor();
  const account = await signIn(page);

  const pattern = page.getByRole("textbox", { name: "Regular expression" });
  const dialog = page.getByRole("dialog");
  // A string matches part of a button's name, and the first match is taken. `goTo` is exact, as
  // "Quiz" would otherwise also match "Start quiz".
  const press = (name: string | RegExp) => page.getByRole("button", { name }).first().click();
  const goTo = (name: string) => page.getByRole("link", { name, exact: true }).first().click();
  const barriers: Record<string, string[]> = {};
  async function check(place: string, frame = page, parts = "html"): Promise<void> {
    const found = await findBarriers(frame, parts);
    // Places without barriers get no key. When a place is checked again, as "Help" is, new
    // findings replace the earlier ones.
    if (found.length > 0) barriers[place] = found;
  }
  /** Checks only what lies over a page that has been checked already, which takes less time. */
  async function checkPopup(place: string, role: "dialog" | "alertdialog" | "menu"): Promise<void> {
    // The locator is evaluated anew at each use, so the wait for it to be gone ends only when no
    // popup of this role is left.
    const popup = page.getByRole(role).last();
    await popup.waitFor();
    await check(place, page, `[role=${role}]`);
    await keyboard.press("Escape");
    await popup.waitFor({ state: "detached" });
  }
  /** Checks what is open over the page, and closes it. */
  async function checkDialog(place: string): Promise<void> {
    await dialog.first().waitFor();
    // Without this wait the check could see a placeholder instead of the dialog's content.
    await page.getByText(/^(Opening\.\.\.|Loading)/).waitFor({ state: "detached" });
    await check(place);
    await keyboard.press("Escape");
    await dialog.waitFor({ state: "detached" });
  }

  await page.getByRole("textbox", { name: "Test String" }).fill("Ada 1815, Grace 1906");
  // Finds "Ada 1815" and "Grace 1906", hence the two matches awaited below. The nested repetition
  // is what the "ReDoS: Unsafe" button needs later.
  await pattern.fill("(?<name>\\w+)+ (\\d+)");
  await page.getByText("2 matches").waitFor();
  await check("Match");
  await check("Tabs", shell);
  // The editor's frame does not include the documents around it, so these are checked on their
  // own.
  await check("Window", application.window.mainFrame());
  await page.getByRole("tab", { name: "Input 1" }).focus();
  await keyboard.press("F2");
  await checkDialog("Rename");
  for (const tool of [
    "Benchmark",
    "Debugger",
    "Diagram",
    "Converter",
    "Generate Code",
    "Export Matches",
  ]) {
    await press(tool);
    await checkDialog(tool);
  }
  await press("ReDoS: Unsafe");
  await checkPopup("Findings", "dialog");
  await press(/^Flavor/);
  await checkPopup("Flavours", "menu");
  await press("Regex options");
  await keyboard.press("ArrowDown");
  await checkPopup("Flags", "menu");
  await account.click();
  await checkPopup("Account", "menu");
  // The consent has to be checked before it is given, since the assistant's text box takes its
  // place.
  await press("AI Assistant");
  await page.getByRole("button", { name: "I understand" }).waitFor();
  await check("Consent", page, "[aria-label='Details panel']");
  await press("I understand");
  await page.getByRole("textbox", { name: "Ask the AI assistant" }).waitFor();
  for (const mode of ["Substitution", "Extraction", "Unit Tests"]) {
    await goTo(mode);
    if (mode === "Unit Tests") await press("Add unit test");
    await check(mode);
  }
  await press("Export Results");
  await checkPopup("Results", "dialog");

  // The first dialog is closed without saving; the second time the workspace is really saved.
  await keyboard.press("Control+s");
  await checkDialog("Where to save");
  await keyboard.press("Control+s");
  await press("Save with a link");
  // The dialog is already open while saving goes on, so `checkDialog` alone would not wait for the
  // link.
  await page.getByRole("textbox", { name: "Access Link" }).waitFor();
  await checkDialog("Saved");
  await press("Publish to Library");
  await checkDialog("Publish");
  await keyboard.press("Control+Shift+Comma");
  for (const group of ["General", "Editor", "Files & Input", "Matching"]) {
    await press(group);
    await check(`Settings, ${group}`);
  }
  // Looks at the last group once more, but is needed to close the settings.
  await checkDialog("Settings");
  for (const entry of ["What's New", "Licenses and attribution", "Keyboard Shortcuts"]) {
    await press("Help");
    await check("Help");
    await page.getByRole("menuitem", { name: entry }).click();
    await checkDialog(entry);
  }

  // A change after saving makes the next navigation ask about unsaved work. The question is
  // answered instead of closed with Escape, because discarding is what lets the navigation go on.
  await pattern.fill("changed");
  await goTo("Text Pipeline");
  await page.getByRole("alertdialog").waitFor();
  await check("Unsaved changes");
  await press("Discard Changes");
  await press("Add layer");
  await page.getByRole("menuitem", { name: "Text", exact: true }).click();
  await page.getByRole("menuitem", { name: "Sort lines" }).click();
  await check("Text Pipeline");
  await goTo("Library");
  // The added layer is unsaved too, so the same question returns; it has been checked above.
  await press("Discard Changes");
  const entry = page.getByRole("link", { name: "Phone numbers in a list" });
  await entry.waitFor();
  await check("Library");
  await entry.click();
  await page.getByRole("link", { name: "Open Workspace" }).waitFor();
  await check("Entry of the library");
  await keyboard.press("Escape");
  await goTo("My workspaces");
  await page.getByRole("button", { name: "Workspace actions" }).first().waitFor();
  await check("My workspaces");
  // `as const` keeps the roles as literals that `checkPopup` accepts. It closes each dialog with
  // Escape, so nothing is deleted.
  for (const [action, role] of [
    ["Add personal title and tags", "dialog"],
    ["Delete Workspace", "alertdialog"],
  ] as const) {
    await press("Workspace actions");
    await page.getByRole("menuitem", { name: action }).click();
    await checkPopup(action, role);
  }
  await goTo("Quiz");
  await goTo("Start quiz");
  // A wrong answer on purpose, so that the page is checked with its feedback showing.
  await pattern.fill("x");
  await pattern.press("Enter");
  await page.getByText("Not quite yet!").waitFor();
  await check("Quiz");
  // Goes through the router because no link leads to an unknown page. If `desktopEditor` were
  // absent, nothing would happen here and the wait for the heading would fail.
  await page.evaluate(() => window.desktopEditor?.router.navigate("/nope"));
  await page.getByRole("heading", { name: "Match not found." }).waitFor();
  await check("Page not found");
  expect(barriers).toEqual({});
});
