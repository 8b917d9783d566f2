/*
 * Calls findHiddenDifference inside a browser page with pairs of pattern and text, and compares
 * the descriptions that come back with the words expected for each. Trials go in and descriptions
 * come out as plain data, so the module is imported within the page itself.
 */
import { expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";

type Trial = [regex: string, testString: string, description: string | undefined];

test("what cannot be seen and keeps a pattern from matching is found by trying", async () => {
  const trials: Trial[] = [
    ["^\\d+$", "1\r\n2\r\n", "lines of the text end"],
    ["total due", "total\u00a0due", "special spaces"],
    ["total\u00a0due", "total due", "special spaces"],
    ["^id", "\ufeffid", "invisible characters"],
    ["café", "cafe\u0301", "accent"],
    ["abc\n", "abc", "blanks at its ends"],
    ['"\\w+"', "abc", "quotes around"],
    // Here it is none of these, although the text has them.
    ["^x$", "1\r\n\u00a02\ufeff", undefined],
    ["x", "abc", undefined],
  ];
  const page = await openModulePage();
  const found = await page.evaluate(async (trials) => {
    const url = "/apps/web/match-information/hidden-difference.ts";
    const { findHiddenDifference }: typeof import("./hidden-difference.ts") = await import(url);
    const { signal } = new AbortController();
    const config = { flavor: "pcre2", flags: "gm", delimiter: "/" } as const;
    const descriptions: (string | undefined)[] = [];
    for (const [regex, testString] of trials) {
      const input = { ...config, regex, testString };
      descriptions.push((await findHiddenDifference(input, 5000, signal))?.description);
    }
    return descriptions;
  }, trials);
  // A trial without a description stays undefined here, because `&&` ends there, so it demands
  // that the search came back with null. The others need only contain their words.
  expect(found).toEqual(
    trials.map(([, , description]) => description && expect.stringContaining(description)),
  );
});
