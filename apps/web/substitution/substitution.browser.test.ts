/*
 * Drives the substitution panel in a real browser page and checks its result, the facts beside it,
 * the clipboard and what is announced. The tests share one page that is opened once; `open` sends
 * it to a blank address, mounts the fixture there and hands back the fields with a `read` that
 * waits for the outcome. Because the page is shared, a test that stops its clock has to set it
 * going again.
 */
import { beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

/**
 * Taken from the fixture's signature by a type-only import: the module itself is loaded inside the
 * page, not by the test runner.
 */
type Options = Parameters<
  typeof import("./substitution-page.fixture.tsx")["openSubstitutionPage"]
>[0];

let page: Awaited<ReturnType<typeof openModulePage>>;
beforeAll(async () => {
  page = await openModulePage({ viewport: { width: 900, height: 900 }, locale: "en-US" });
});

async function open(options: Options) {
  // A new document drops what the test before had mounted. The address is built from the present
  // one, so the origin stays the same.
  await page.goto(new URL("/blank", page.url()).href);
  // The options cross over to the browser as serialised data, so they cannot hold anything that
  // lives only in the test process.
  await page.evaluate(async (options) => {
    const fixture = await import("/apps/web/substitution/substitution-page.fixture.tsx");
    await fixture.openSubstitutionPage(options);
  }, options);
  const panel = page.getByRole("region", { name: /^(Substitution|Extraction)$/ });
  const result = panel.getByRole("textbox", { name: /result$/ });
  return {
    replacement: panel.getByRole("textbox", { name: /^(Replacement|Extraction template)$/ }),
    pattern: page.getByRole("textbox", { name: "Regular expression" }),
    result,
    /** What came of it, in text and in numbers, once both stay as they are. */
    async read() {
      const facts = panel.getByRole("list").first();
      // An empty list and "Processing..." both mean that no outcome has been told yet. The facts
      // come later than the text, because the hook holds them back for its settling time, so the
      // text is read only after this wait.
      await expect.poll(() => facts.innerText()).not.toMatch(/^(Processing...)?$/);
      const text = await result.innerText();
      // An empty line has a height, and so a break.
      return [text === "\n" ? "" : text, (await facts.innerText()).split("\n")[0]];
    },
  };
}

// The last two columns are what `read` returns. Where the pattern or the replacement fails, the
// untouched text is expected; an extraction without a match gives an empty one. With no flags,
// "$0$0" doubles only the first letter of "aa": "aa" and the remaining "a" make "aaa". The comma
// in "1,234" comes from the page's en-US locale.
test.each<[name: string, Options, result: string, fact: string]>([
  ["no match", { regex: "q", texts: ["ab"], replacement: "-" }, "ab", "No replacements"],
  [
    "one match",
    { regex: "a", texts: ["aa"], replacement: "$0$0", flags: "" },
    "aaa",
    "1 replacement",
  ],
  [
    "many matches",
    { regex: "a", texts: ["a".repeat(1234)], replacement: "" },
    "",
    "1,234 replacements",
  ],
  [
    "an extraction",
    { regex: "\\w", texts: ["a b"], replacement: "$0;", mode: "extraction" },
    "a;b;",
    "2 replacements",
  ],
  [
    "an extraction without a match",
    { regex: "q", texts: ["ab"], replacement: "-", mode: "extraction" },
    "",
    "No replacements",
  ],
  ["a broken pattern", { regex: "(a", texts: ["ab"], replacement: "-" }, "ab", "Pattern Error"],
  [
    "a broken replacement",
    { regex: "a", texts: ["ab"], replacement: "$1" },
    "ab",
    "The pattern has no group 1: put a part of it in parentheses, or write $$1 to insert $1",
  ],
  [
    "a pattern that never ends",
    {
      regex: "(a+)+$",
      texts: [`${"a".repeat(32)}b`],
      replacement: "-",
      flavor: "javascript",
      maxExecutionTime: 300,
    },
    `${"a".repeat(32)}b`,
    "Timeout",
  ],
])("%s", async (_, options, result, fact) => {
  expect(await (await open(options)).read()).toEqual([result, fact]);
});

test("the result follows every change, and what was typed is kept", async () => {
  const { pattern, replacement, result, read } = await open({
    regex: "(\\w+), (\\w+)",
    texts: ["Falk, Ingrid", "Winter, Ruth"],
    replacement: "$1",
  });
  expect(await read()).toEqual(["Falk", "1 replacement"]);
  await replacement.press("End");
  await replacement.pressSequentially("!");
  await expect.poll(() => result.innerText()).toBe("Falk!");
  // The second text is "Winter, Ruth", so the replacement, by now "$1!", has to give "Winter!"
  // without being typed again.
  await page.getByRole("tab").nth(1).click();
  await expect.poll(() => result.innerText()).toBe("Winter!");
  // An empty pattern leaves the hook idle, and an idle hook shows the text untouched.
  await pattern.fill("");
  await expect.poll(() => result.innerText()).toBe("Winter, Ruth");
  // A new pattern brings other groups, against which the replacement is read again.
  await pattern.fill("(?<last>\\w+), (?<first>\\w+)");
  await replacement.fill("$<first>");
  // The whole of `read` is polled, since the facts of the earlier pattern may still be in view
  // when it first looks.
  await expect.poll(read).toEqual(["Ruth", "1 replacement"]);
  // This pattern has no group named "first", so the replacement that worked a moment ago becomes
  // an error although nobody touched it.
  await pattern.fill("\\w+");
  await expect.poll(read).toEqual(["Winter, Ruth", "Backreference target does not exist"]);
  expect(page.errors).toEqual([]);
});

test("the lines of a pasted replacement stay lines", async () => {
  const { replacement, result } = await open({ regex: "x", texts: ["x"], replacement: "" });
  await replacement.evaluate((content) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/plain", "a\r\nb\n");
    const event = { clipboardData, bubbles: true, cancelable: true };
    content.dispatchEvent(new ClipboardEvent("paste", event));
  });
  // The field shows a line break as the two characters \n. The pair \r\n counts as one break and
  // the break at the very end is dropped, so "a\r\nb\n" becomes a\nb, which makes two lines in the
  // result.
  expect(await replacement.innerText()).toBe("a\\nb");
  await expect.poll(() => result.locator(".cm-line").count()).toBe(2);
});

test("only what the fields make of the text now can be taken along", async () => {
  const { pattern, replacement, result } = await open({
    regex: "a",
    texts: ["ab"],
    replacement: "-",
  });
  const copy = page.getByRole("button", { name: "Copy result" });
  const download = page.getByRole("button", { name: "Download result" });
  const canTake = async () => [await copy.isEnabled(), await download.isEnabled()];
  await expect.poll(canTake).toEqual([true, true]);
  // Who asks right after the last key, before the page has drawn anything, gets what comes of it.
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  const readClipboard = () => page.evaluate(() => navigator.clipboard.readText());
  // The click is queued from within the input event, ahead of the timer in which the hook starts
  // its next substitution. The copy therefore has to wait for the new result: "b" in "ab" gives
  // "a-", while the result still in view is "-b".
  await copy.evaluate((button: HTMLElement) => {
    addEventListener("input", () => queueMicrotask(() => button.click()), { once: true });
  });
  await pattern.fill("b");
  await expect.poll(readClipboard).toBe("a-");

  // The pattern "b" has no group 1. The untouched text stays in view but is not a result, so the
  // buttons are disabled, and copying by keyboard brings a message and leaves "a-" in the
  // clipboard.
  await replacement.fill("$1");
  await expect.poll(canTake).toEqual([false, false]);
  await expect.poll(() => result.innerText()).toBe("ab");
  await result.press("Control+a");
  await result.press("Control+c");
  await page.getByText("Error in substitution").waitFor();
  expect(await readClipboard()).toBe("a-");
  // Replacing every character by nothing gives an empty text. That is a result like any other and
  // can be copied, unlike the text shown for an error or an empty pattern.
  await pattern.fill(".");
  await replacement.fill("");
  await copy.click();
  await expect.poll(readClipboard).toBe("");
  await replacement.fill("+");
  await expect.poll(canTake).toEqual([true, true]);
  await pattern.fill("");
  await expect.poll(canTake).toEqual([false, false]);
});

test("an empty template says how to begin, in the words of the flavour", async () => {
  const { result } = await open({
    regex: "\\w",
    texts: ["ab"],
    replacement: "",
    mode: "extraction",
    flavor: "python",
  });
  await result.getByText("For one match per line, enter \\g<0>\\n").waitFor();
});

test("a screen reader hears what came of the pattern once no more keys are pressed", async () => {
  const { pattern } = await open({ regex: "a", texts: ["aa"], replacement: "" });
  const heading = page.getByRole("region", { name: "Regular Expression" });
  const announcement = heading.getByRole("status");
  await expect.poll(() => announcement.textContent()).toBe("2 matches");
  await page.clock.install();
  // Time can only be moved forward, so the moment to pause at lies well ahead of the page's own.
  // From here on timers fire only when the test lets time run.
  await page.clock.pauseAt(Date.now() + 60_000);
  await pattern.press("End");
  await pattern.press("(");
  await expect
    .poll(async () => {
      // Small steps let the delayed facts appear while the worker answers in real time, without
      // using up the longer wait before the announcement.
      await page.clock.runFor(10);
      return heading.getByRole("list").innerText();
    })
    .toContain("Pattern Error");
  // The arrow keys leave the pattern as it is but restart the wait: 1000 ms after either key
  // nothing is said of the error, and after 1000 ms more it is.
  for (const key of ["ArrowLeft", "ArrowRight"]) {
    await pattern.press(key);
    await page.clock.runFor(1000);
    expect(await announcement.textContent()).not.toContain("Error");
  }
  await page.clock.runFor(1000);
  await expect.poll(() => announcement.textContent()).toBe("Pattern Error: Group is incomplete");
  // The next test has the same page.
  await page.clock.resume();
});

test("keys that leave the page no time for anything else all arrive, and no panel gives up", async () => {
  const { pattern, replacement, read } = await open({ regex: "x", texts: ["x"], replacement: "" });
  const text = page.getByRole("textbox", { name: "Test String" });
  expect(await read()).toEqual(["", "1 replacement"]);
  // Only what a key press does at once is done: timers wait, and so does what React does later.
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 60_000);
  // React's scheduler posts messages to itself for work that it does later. Holding them back
  // keeps that work from running between key presses; the returned function stays in the page
  // until the test calls it through its handle.
  const release = await page.evaluateHandle(() => {
    const { postMessage } = MessagePort.prototype;
    const waiting: [MessagePort, unknown][] = [];
    // A plain function, not an arrow, because `this` is the port that the message must go out on
    // later.
    MessagePort.prototype.postMessage = function (message: unknown) {
      waiting.push([this, message]);
    };
    return () => {
      // The original method is put back first; otherwise the messages sent below would only join
      // the waiting list again.
      MessagePort.prototype.postMessage = postMessage;
      for (const [port, message] of waiting) port.postMessage(message);
    };
  });
  // Six characters eleven times make 66 key presses for each field, more than the 50 nested
  // updates after which React gives up.
  const typed = "1 2 3 ".repeat(11);
  for (const field of [pattern, text, replacement]) {
    await field.press("End");
    await field.pressSequentially(typed);
  }
  await release.evaluate((release) => release());
  await page.clock.resume();
  // Pattern and text have both become "x" followed by the typed characters, so the one match is
  // the whole text and the result is what was typed as the replacement.
  await expect.poll(read).toEqual([typed, "1 replacement"]);
  expect(page.errors).toEqual([]);
});
