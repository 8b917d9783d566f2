/*
 * Fails with the names of the engines whose built files don't fit their sources.
 */
import { expect, test } from "vitest";
import { isBuilt, listEngines } from "./products.ts";

test("the built engines are what their sources give; else run `npm run engines`", () => {
  expect(listEngines().filter((name) => !isBuilt(name))).toEqual([]);
});
