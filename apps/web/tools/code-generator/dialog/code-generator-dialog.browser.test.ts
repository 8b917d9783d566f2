/*
 * Opens the code generator dialog in a real browser page and checks the code, the notices and the
 * copy button for several languages. Each test gets a page of its own through `open`, which mounts
 * the fixture and asks it for the dialog.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../../../tests/support/browser.ts";

type Options = Parameters<typeof import("../../tools-page.fixture.tsx")["openToolsPage"]>[0];

async function open(options: Options) {
  const page = await openModulePage({ viewport: { width: 1280, height: 800 }, locale: "en-US" });
  // A handle, because the fixture returns functions, which can be called only inside the page.
  const editor = await page.evaluateHandle(async (options) => {
    const fixture = await import("/apps/web/tools/tools-page.fixture.tsx");
    return fixture.openToolsPage(options);
  }, options);
  await editor.evaluate(({ openCodeGenerator }) => openCodeGenerator());
  return page.getByRole("dialog", { name: "Code Generator" });
}

test("a language gets the pattern as it reads it, and the dialog tells what it reads otherwise", async () => {
  const dialog = await open({
    regex: "^(?<n>\\w)",
    flags: "gm",
    texts: ["a\n"],
    settings: { defaultCodeGenLanguage: "python" },
  });
  // Python writes a named group as (?P<n>, so the typed (?<n> must have been translated.
  await dialog.getByText(String.raw`re.compile("^(?P<n>\\w)"`).waitFor();
  expect(await dialog.getByRole("status").innerText()).toMatch(
    /^This pattern can match differently in Python\.\s+A line-start anchor may/,
  );
});

test("a command gets no pattern that it cannot read", async () => {
  const settings = { defaultCodeGenLanguage: "SED" };
  // sed has no lookahead, so the notice explains the refusal and there is nothing to copy.
  const dialog = await open({ regex: "a(?=b)", editorMode: "substitution", settings });
  await dialog.getByText("No conversion is available for (?= in the target flavor.").waitFor();
  expect(await dialog.getByRole("button", { name: "Copy code" }).isDisabled()).toBe(true);
});

test("long code is there to its end, also where it is selected", async () => {
  // Each repetition is four characters but seven once escaped, so the string literal alone runs to
  // 700,000 characters.
  const text = "a\r\n\n".repeat(100_000);
  const dialog = await open({ regex: "a", texts: [text] });
  const code = dialog.locator("code");
  await expect
    .poll(() => code.evaluate((element) => element.textContent))
    .toContain(JSON.stringify(text));
  const [whole, selected] = await code.evaluate((element) => {
    getSelection()?.selectAllChildren(element);
    return [element.textContent, String(getSelection())];
  });
  expect(whole).toMatch(/\n\}\n$/);
  // The selection comes without the final line break, which is added before comparing.
  expect(`${selected}\n`).toBe(whole);
});
