/*
 * Runs the quick reference's examples in a browser page, flavor by flavor, and compares the marks
 * written in them with the matches found there.
 */
import { beforeAll, expect, test } from "vitest";
import { openModulePage } from "../../../tests/support/browser.ts";
import { everyFlavor } from "./content/entry.ts";

let page: Awaited<ReturnType<typeof openModulePage>>;

beforeAll(async () => {
  page = await openModulePage();
});

test.each(everyFlavor)("the examples for %s show what its engine finds", async (flavor) => {
  const examples = await page.evaluate(async (flavor) => {
    const path = "/apps/web/quickref/examples.fixture.ts";
    const { runExamples }: typeof import("./examples.fixture.ts") = await import(path);
    return runExamples(flavor);
  }, flavor);
  // The token in front of each line tells which example differs when the lists are unequal.
  expect(examples.map(({ token, found }) => `${token}  ${found}`)).toEqual(
    examples.map(({ token, shown }) => `${token}  ${shown}`),
  );
});
