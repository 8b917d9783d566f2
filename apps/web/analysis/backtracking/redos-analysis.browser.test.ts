/*
 * Drives the ReDoS analysis in a real browser against a faked server, as one long story: typing,
 * reading the findings, failure and recovery, then switching the analysis off and on. The steps
 * build on each other, since they share one page and the list of patterns sent.
 */
import type { RedosAnalysisRequest, RedosAnalysisResult } from "@sievelab/schemas";
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

/**
 * The base of the other answers, which override just what differs.
 */
const safe: RedosAnalysisResult = { status: "analyzed", reason: null, findings: [], warnings: [] };

/** What the server answers, by pattern. */
const answers: Record<string, RedosAnalysisResult> = {
  "(a+)+b": {
    ...safe,
    findings: [
      {
        kind: "repetition-ambiguity",
        confidence: "high",
        complexity: "exponential",
        severity: "high",
        highlights: [{ start: 0, end: 5 }],
      },
    ],
  },
  a: safe,
  "\\X": { ...safe, status: "incomplete", warnings: [{ reason: "unsupported-model" }] },
};

test("the latest pattern's findings are underlined, told and explained", async () => {
  const page = await openModulePage();
  const sent: string[] = [];
  await page.route("**/api/redos", (route) => {
    const { pattern }: RedosAnalysisRequest = route.request().postDataJSON();
    // Noted before the answer is chosen, so requests that fail are counted too.
    sent.push(pattern);
    const json = answers[pattern];
    // A pattern without an entry in answers gets a 500, which is how "b" fails at first.
    return json ? route.fulfill({ json }) : route.fulfill({ status: 500 });
  });
  const fixture = await page.evaluateHandle(async () => {
    const { openRedosPage } = await import(
      "/apps/web/analysis/backtracking/redos-page.fixture.tsx"
    );
    return openRedosPage();
  });
  const switchAnalysis = (isOn: boolean) =>
    fixture.evaluate((opened, on) => opened.switchAnalysis(on), isOn);
  const input = page.getByRole("textbox", { name: "Regular expression" });
  const getEntry = (name: string) => page.getByRole("button", { name, exact: true });

  await input.pressSequentially("(a+)+b");
  await page.getByLabel("High-confidence exponential backtracking pattern found").click();
  const popover = page.getByRole("dialog", { name: "ReDoS Analysis" });
  /** The popover speaks of the pattern, and covers none of it. */
  async function expectBeneathPattern(): Promise<void> {
    const { y, height } = (await input.boundingBox())!;
    // Polled, because the popover may still be moving to its place when it is first measured.
    await expect.poll(async () => (await popover.boundingBox())!.y).toBeGreaterThan(y + height);
  }
  await popover.getByText("Complexity: Exponential").waitFor();
  await popover.and(page.locator(":focus")).waitFor();
  // The first is the affected token, cut from "(a+)+b" at 0 to 5. The other two are the example
  // rewrite for this kind of finding.
  expect(await popover.locator("code").allInnerTexts()).toEqual(["(a+)+", "(?:a+)+X", "a+X"]);
  await expectBeneathPattern();
  await page.keyboard.press("Escape");
  // The editor may split a mark over several elements, so their texts are joined before they are
  // compared.
  const underlined = input.locator("[class*=high]");
  expect((await underlined.allInnerTexts()).join("")).toBe("(a+)+");
  // Also in a low window, and from beside the pattern.
  await page.setViewportSize({ width: 1280, height: 480 });
  // Pins the button to the lower edge of the window, so that the popover opens from somewhere
  // other than the pattern.
  await getEntry("ReDoS: Unsafe").evaluate((entry) => {
    entry.style.cssText = "position: fixed; bottom: 0";
  });
  await getEntry("ReDoS: Unsafe").click();
  await expectBeneathPattern();
  await page.keyboard.press("Escape");
  // Six characters were typed one by one, yet just the finished pattern was sent, and opening the
  // popover twice asked for nothing more.
  expect(sent).toEqual(["(a+)+b"]);
  await fixture.evaluate((opened) => opened.forgetAnswers());
  await getEntry("ReDoS: Unsafe").waitFor();
  // With the answers forgotten, the same pattern is asked for again without any typing.
  expect(sent).toEqual(["(a+)+b", "(a+)+b"]);

  await input.fill("a");
  await getEntry("ReDoS: Safe").waitFor();
  expect(await underlined.count()).toBe(0);
  await input.fill("\\X");
  await getEntry("ReDoS: Uncertain").click();
  await popover.getByText("Incomplete analysis: unsupported model").waitFor();
  await page.keyboard.press("Escape");
  // Installed before the failing request, so that the timers set from here on can be moved forward
  // by hand below.
  await page.clock.install();
  await input.fill("b");
  await page.getByRole("img", { name: "ReDoS analysis failed" }).waitFor();
  // The server comes back, and nobody types.
  answers.b = safe;
  await page.clock.fastForward(10_000);
  await getEntry("ReDoS: Safe").waitFor();

  // From here on, just the requests beyond this length are looked at.
  const { length } = sent;
  await switchAnalysis(false);
  await input.fill("c");
  await getEntry("Edit ReDoS Settings").first().waitFor();
  // What is asked later arrives later.
  await fixture.evaluate((opened) => opened.analyze("later"));
  // Had "c" been sent while the analysis was off, it would stand before "later" here.
  expect(sent.slice(length)).toEqual(["later"]);
  await switchAnalysis(true);
  // Switching on again sends the pattern that was typed in the meantime.
  await expect.poll(() => sent.slice(length)).toEqual(["later", "c"]);
  expect(page.errors).toEqual([]);
});
