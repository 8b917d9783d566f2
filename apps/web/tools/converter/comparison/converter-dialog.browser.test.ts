/*
 * Drives the converter dialog in a browser page, from opening the editor with given texts to
 * loading a flavour back into it. The open helper starts the fixture inside the page, opens the
 * dialog and returns readers that find rows and cells by role and label. Both tests compare the
 * table first, then act on a flavour, wait for the dialog to go away and read the editor state.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../../tests/support/browser.ts";

/**
 * A type query only: the fixture module itself is imported inside the page, in open.
 */
type Options = Parameters<typeof import("../../tools-page.fixture.tsx")["openToolsPage"]>[0];

async function open(options: Options) {
  const page = await openModulePage({ viewport: { width: 1440, height: 900 }, locale: "en-US" });
  // The callback runs in the page, so options must be serializable. The result stays behind a
  // handle because its functions, such as openConverter and read, cannot be copied out.
  const editor = await page.evaluateHandle(async (options) => {
    const fixture = await import("/apps/web/tools/tools-page.fixture.tsx");
    return fixture.openToolsPage(options);
  }, options);
  await editor.evaluate(({ openConverter }) => openConverter());
  const dialog = page.getByRole("dialog", { name: "Regex Converter" });
  // The anchor and the word boundary keep similar labels apart: "PCRE" does not find the PCRE2
  // row, nor "Java" the JavaScript one.
  const getRow = (label: string) => dialog.getByRole("row", { name: new RegExp(`^${label}\\b`) });
  return {
    page,
    editor,
    dialog,
    getRow,
    /** The cells of a flavour, without its times. */
    async readRow(label: string) {
      // Cells read earlier would hold the placeholder. The slice then skips the first cell and
      // keeps the next six.
      await expect.poll(() => getRow(label).innerText()).not.toContain("Converting…");
      return (await getRow(label).getByRole("cell").allInnerTexts()).slice(1, 7);
    },
  };
}

test("ten flavours are compared over the test strings, and one of them is taken over", async () => {
  const { page, editor, dialog, getRow, readRow } = await open({
    regex: "(?<word>\\w+)",
    flags: "g",
    substString: "<$1>",
    editorMode: "substitution",
    texts: ["a b", "", "c"],
  });
  // The last two cells follow the three texts: "a b" has 2 words, the empty text 0 and "c" 1, and
  // as many replacements are made.
  expect(await readRow("PCRE2")).toEqual(["Source", "0", "0", "0", "2 / 0 / 1", "2 / 0 / 1"]);
  expect(await readRow("JavaScript")).toEqual([
    "Compatible",
    "0",
    "0",
    "0",
    "2 / 0 / 1",
    "2 / 0 / 1",
  ]);
  for (const label of [
    "Python",
    "Golang",
    "Java",
    ".NET",
    "Rust",
    "POSIX ERE",
    "POSIX BRE",
    "PCRE",
  ]) {
    expect((await readRow(label)).slice(4)).toEqual(["2 / 0 / 1", "2 / 0 / 1"]);
  }

  await getRow("Python").getByRole("button").click();
  const preview = dialog.getByRole("region", { name: "Selected flavor preview" });
  const output = preview.getByRole("textbox", { name: "Substitution result" });
  // The preview starts on the first text, so "a b" becomes "<a> <b>". The third tab, index 2,
  // holds "c".
  await expect.poll(() => output.innerText()).toBe("<a> <b>");
  await preview.getByRole("tab").nth(2).click();
  await expect.poll(() => output.innerText()).toBe("<c>");
  await dialog.getByRole("button", { name: "Load Python into editor" }).click();
  await dialog.waitFor({ state: "detached" });
  expect(await editor.evaluate(({ read }) => read())).toMatchObject({
    flavor: "python",
    regex: "(?P<word>\\w+)",
    flags: "g",
  });
  expect(page.errors).toEqual([]);
});

test("findings lead to closer matching, and a replacement out of view comes along", async () => {
  const { editor, dialog, readRow } = await open({
    regex: "(\\s)",
    flags: "g",
    substString: "[$1]",
    texts: ["a\u00a0b"],
  });
  // The text holds a no-break space, which \s covers in some flavours and not in others.
  expect((await readRow("Python")).slice(0, 3)).toEqual(["Approximate", "0", "1"]);
  await dialog.getByRole("button", { name: "Python", exact: true }).click();
  await dialog.getByRole("button", { name: "Try closer matching." }).click();
  // Choosing closer matching starts the comparison again, so the row has to be polled until its
  // new status appears.
  await expect.poll(async () => (await readRow("Python"))[0]).toBe("Converted");
  await dialog.getByRole("button", { name: "Load Python into editor" }).click();
  await dialog.waitFor({ state: "detached" });
  // The group reference $1 is written \g<1> in Python.
  expect(await editor.evaluate(({ read }) => read())).toMatchObject({ substString: "[\\g<1>]" });
});
