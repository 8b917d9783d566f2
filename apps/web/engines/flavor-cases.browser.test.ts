/*
 * Runs the shared table of patterns and replacements through the engines in a real browser page,
 * with one test for each flavour. The cases are chosen and their expected outcomes worked out
 * here, while the fixture module runs them inside the page and sends back plain strings to
 * compare.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import type { JSHandle } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";
import { type FlavorCase, flavorCases, replacementCases } from "./flavor-cases.ts";
import { getAllFlavorInfos } from "./flavor-registry.ts";

let page: Awaited<ReturnType<typeof openModulePage>>;
/**
 * A handle to the module as loaded in the page. Passed to evaluate, it arrives there as the module
 * itself, so its functions can be called.
 */
let runs: JSHandle<typeof import("./flavor-cases.fixture.ts")>;

beforeAll(async () => {
  page = await openModulePage();
  runs = await page.evaluateHandle(
    (url): Promise<typeof import("./flavor-cases.fixture.ts")> => import(url),
    "/apps/web/engines/flavor-cases.fixture.ts",
  );
});

/** Those that the flavour has a pattern for. */
function selectCases<Case extends Pick<FlavorCase, "only" | "basic">>(
  cases: readonly Case[],
  flavor: RegexFlavor,
): Case[] {
  // A case without "only" is for all flavours, but posix_bre also needs the basic form, on which
  // the fixture relies.
  return cases.filter(
    ({ only, basic }) =>
      (only?.includes(flavor) ?? true) && (flavor !== "posix_bre" || basic !== undefined),
  );
}

function getExpected({ finds, otherwise = [] }: FlavorCase, flavor: RegexFlavor): string {
  // The first entry that names the flavour wins. An expected "" means no match and must survive,
  // hence ?? and not ||: "a$" over "a\n" gives "" for javascript, not "0-1".
  return otherwise.find(([, ...flavors]) => flavors.includes(flavor))?.[0] ?? finds;
}

/** Puts each outcome behind its pattern, so that a difference says where it is. */
function label(cases: readonly Pick<FlavorCase, "regex" | "text">[], outcomes: readonly string[]) {
  return cases.map(({ regex, text }, index) => `/${regex}/ over ${text}: ${outcomes[index]}`);
}

test.each(getAllFlavorInfos().map(({ flavor }) => flavor))(
  "%s patterns find and replace what they should, or are refused",
  async (flavor) => {
    const cases = selectCases(flavorCases, flavor).map((it) => {
      const finds = getExpected(it, flavor);
      // An expected timeout uses up its whole limit, so that one is short; the others get ample
      // time.
      return { ...it, finds, timeoutMs: finds === "TIMEOUT_ERROR" ? 300 : 30_000 };
    });
    const replacements = selectCases(replacementCases, flavor);
    const outcomes = await page.evaluate(
      async ([runs, flavor, cases, replacements]) => ({
        found: await runs.findMatches(flavor, cases),
        replaced: await runs.replaceMatches(flavor, replacements),
      }),
      [runs, flavor, cases, replacements] as const,
    );
    const expected = cases.map(({ finds }) => finds);
    expect(label(cases, outcomes.found)).toEqual(label(cases, expected));
    expect(outcomes.replaced).toEqual(
      replacements.map(({ gives, extracts }) => ({ gives, extracts })),
    );
    expect(page.errors).toEqual([]);
  },
);
