/*
 * Runs three patterns in turn through one match runner in a real browser page, for each of three
 * flavours. The first pattern is malformed, the second invites catastrophic backtracking and the
 * third is a plain "c", so the last result shows that the runner still works after the earlier
 * failures.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";

/**
 * Only a type, since the page itself imports the module by its URL.
 */
type RunnersModule = typeof import("../runners.ts");

/** What makes a backtracking engine give up with the second pattern of each row. */
const testString = `${"a".repeat(50)}c`;

// Fifty times "a" and then "c" let "(a+)+$" split the run in exponentially many ways before it
// fails. The golang row expects success for the same pattern that ends in error -8 under pcre.
test.each<[RegexFlavor, wrong: string, error: unknown, endless: string, outcome: object]>([
  ["pcre", "(", "missing ) - offset: 1", "(a+)+$", { errorType: "engine", error: -8 }],
  ["golang", "(", "missing ): (", "(a+)+$", { status: "success" }],
  [
    "posix_ere",
    "(",
    expect.stringMatching(/^Unmatched/),
    "(a*)*b",
    { errorType: "engine", error: "POSIX_ERROR_COMPLEXITY" },
  ],
])(
  "the %s worker says what is wrong and goes on",
  async (flavor, wrong, error, endless, outcome) => {
    const page = await openModulePage();
    // The callback runs in the page, so it sees nothing of this file's scope: all it needs comes
    // in through the array of arguments.
    const results = await page.evaluate(
      async ([url, flavor, patterns, testString]) => {
        const { createMatchRunner }: RunnersModule = await import(url);
        const runner = createMatchRunner();
        const { signal } = new AbortController();
        const results = [];
        for (const regex of patterns) {
          const workerOptions = { flavor, isDebugging: false, calculateSteps: true };
          results.push(
            await runner.runMatch(
              { regex, testString, flags: "", delimiter: "/" },
              { signal, timeoutMs: 10_000, workerOptions },
            ),
          );
        }
        runner.dispose();
        return results;
      },
      ["/apps/web/engines/runners.ts", flavor, [wrong, endless, "c"], testString] as const,
    );
    expect(page.errors).toEqual([]);
    // Steps were asked for in every run, yet only pcre is expected to count them; the others
    // answer null.
    expect(results).toMatchObject([
      { status: "error", errorType: "engine", error },
      outcome,
      {
        status: "success",
        data: {
          matchResult: [[{ content: "c" }]],
          debugTrace: null,
          steps: flavor === "pcre" ? expect.any(Number) : null,
        },
      },
    ]);
  },
);
