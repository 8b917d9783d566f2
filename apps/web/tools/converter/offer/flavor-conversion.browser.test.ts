/*
 * Runs the conversion offers in a real browser page: switches the flavour through the menu,
 * presses the buttons of the notices and compares the editor's state in the store. The open
 * function starts the fixture inside the page and returns the helpers that the tests share. The
 * waits for notices matter, as a conversion runs asynchronously and the state is settled only once
 * its notice shows.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../../tests/support/browser.ts";

type Options = Parameters<typeof import("../../tools-page.fixture.tsx")["openToolsPage"]>[0];

async function open(options: Options) {
  const page = await openModulePage();
  // The fixture returns functions, which cannot leave the page, so only a handle to its object
  // comes back and later calls run through editor.evaluate. The options do cross over and must be
  // serialisable.
  const editor = await page.evaluateHandle(async (options) => {
    const fixture = await import("/apps/web/tools/tools-page.fixture.tsx");
    return fixture.openToolsPage(options);
  }, options);
  const repeatedOffer = page.getByRole("button", { name: "Repeated offer" });
  return {
    page,
    editor,
    repeatedOffer,
    press: (name: string) => page.getByRole("button", { name, exact: true }).click(),
    read: () => editor.evaluate(({ read }) => read()),
    async switchTo(label: string) {
      await page.getByRole("button", { name: "Flavor" }).click();
      await page.getByRole("menuitemradio", { name: label, exact: true }).click();
    },
  };
}

/**
 * Its conversion to Python or JavaScript leaves findings, so these tests wait for the text that
 * starts with Conversion, not Converted.
 */
const pattern = { regex: "(?<year>\\d+)\\h", flags: "gi" };

test("a pattern is converted when the user says so, and back", async () => {
  const before = { ...pattern, substString: "$1" };
  const { page, press, read, switchTo, repeatedOffer } = await open({
    ...before,
    editorMode: "substitution",
  });
  await switchTo("Python");
  // The switch alone changes the flavour and leaves the texts as written.
  const switched = { ...before, flavor: "python" };
  expect(await read()).toEqual(switched);
  await press("Just once");
  await page.getByText("Conversion to Python").waitFor();
  expect(await read()).toMatchObject({
    regex: expect.stringMatching(/^\(\?P<year>/),
    flags: "gi",
    substString: "\\g<year>",
  });
  await repeatedOffer.waitFor({ state: "detached" });
  await press("Undo");
  expect(await read()).toEqual(switched);
  expect(page.errors).toEqual([]);
});

test("a replacement out of view is converted, and back", async () => {
  const { page, press, read, switchTo } = await open({
    regex: "(a)",
    flags: "g",
    substString: "[$1]",
  });
  await switchTo("Python");
  await press("Just once");
  await page.getByText("Converted to Python").waitFor();
  expect(await read()).toMatchObject({ regex: "(a)", substString: "[\\g<1>]" });
  await press("Undo");
  expect(await read()).toMatchObject({ regex: "(a)", substString: "[$1]" });
});

test("a pattern comes back from another flavour as it was, converted there or not", async () => {
  const before = { regex: "\\d # digit", flags: "gx" };
  const { page, press, read, switchTo } = await open(before);
  const question = page.getByText("Convert your pattern");
  await switchTo("JavaScript");
  await question.waitFor();
  await switchTo("PCRE2 (PHP)");
  // The notice would leave by itself after 6000 ms; the limit of 3000 shows that switching back
  // closed it.
  await question.waitFor({ state: "detached", timeout: 3000 });
  await switchTo("JavaScript");
  await press("Always");
  await page.getByText("Converted to JavaScript").waitFor();
  expect(await read()).toMatchObject({ regex: "\\d", flags: "g" });
  // The comment that the conversion dropped must return, so the original texts are expected here
  // and not a conversion of the shorter pattern.
  await switchTo("PCRE2 (PHP)");
  expect(await read()).toMatchObject(before);
  await switchTo("JavaScript");
  await press("Undo");
  await switchTo("PCRE2 (PHP)");
  expect(await read()).toMatchObject(before);
});

test("what was changed since is not taken back", async () => {
  const { page, editor, press, read, switchTo } = await open(pattern);
  await switchTo("Python");
  await press("Just once");
  const undo = page.getByRole("button", { name: "Undo" });
  await undo.waitFor();
  // A change after the conversion closes the notice, and Undo with it, so the new flags survive.
  await editor.evaluate(({ setFlags }) => setFlags("g"));
  await undo.waitFor({ state: "detached" });
  expect(await read()).toMatchObject({ regex: expect.stringMatching(/^\(\?P<year>/), flags: "g" });
});

test("the settings decide, and are changed from the offer", async () => {
  const { page, press, switchTo, repeatedOffer } = await open(pattern);
  await switchTo("Python");
  await press("Always");
  await page.getByText("Conversion to Python").waitFor();
  // Always has stored the setting, so this switch converts without a press.
  await switchTo("JavaScript");
  await page.getByText("Conversion to JavaScript").waitFor();
  await repeatedOffer.waitFor({ state: "detached" });
});

test("who never wants to be asked still finds the offer beside the errors", async () => {
  const { page, press, switchTo, repeatedOffer } = await open(pattern);
  await switchTo("Python");
  await press("Never");
  const question = page.getByText("Convert your pattern");
  await question.waitFor({ state: "detached" });
  // Never closes the question but leaves the offer standing, and its onConvert still converts.
  await repeatedOffer.click();
  await page.getByText("Conversion to Python").waitFor();
  await switchTo("Golang");
  await page.getByText("Conversion to Python").waitFor({ state: "detached" });
  // count() does not wait, so the old notice has to be gone first.
  expect(await question.count()).toBe(0);
});

test("nothing is offered for an empty pattern, nor for a flavour that nobody chose", async () => {
  const { page, editor, switchTo, repeatedOffer } = await open({ regex: "" });
  await switchTo("Python");
  // Dispatches to the store without emitting the event that an offer starts from.
  await editor.evaluate(({ setFlavor }) => setFlavor("java"));
  expect(await page.getByText("Convert your pattern").count()).toBe(0);
  expect(await repeatedOffer.count()).toBe(0);
});
