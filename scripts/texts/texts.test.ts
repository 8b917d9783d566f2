/*
 * Tries the fault finder on single translations, then holds the real catalogs against the texts
 * gathered from the program's sources. Missing translations are not looked at here.
 */
import { LANGUAGE_KEYS } from "@sievelab/translations";
import { expect, test } from "vitest";
import { checkCatalog, findFault, readCatalogs } from "./check-catalog.ts";
import { gatherTexts } from "./gather-texts.ts";

test.each([
  ["{1} of {2}", "{2} / {1}", null],
  ["{1} of {2}", "{1}", "has lost {2}"],
  ["Use `\\d`", "Nimm `\\w`", "has lost `\\d`"],
  ["Done", "Fertig {1}", "has {1} too much"],
  ["Done", " ", "is empty"],
  ["Undo // in a menu", "Annuler // menu", "has kept the note for translators"],
])("%j as %j: %s", (text, translation, fault) => {
  expect(findFault(text, translation)).toBe(fault);
});

// English stands in for what is missing, until a release asks for it.
test("no language has a faulty text, or one that nothing shows", { timeout: 120_000 }, () => {
  const { places, unknown } = gatherTexts();
  // A place whose text cannot be told could hide a missing or unused translation.
  expect(unknown).toEqual([]);
  // Guards against a gathering that finds next to nothing.
  expect(places.size).toBeGreaterThan(1000);
  const catalogs = readCatalogs();
  // `readCatalogs` leaves out English, hence one less.
  expect(catalogs.size).toBe(LANGUAGE_KEYS.length - 1);
  for (const [file, catalog] of catalogs) {
    const { unused, faults } = checkCatalog(catalog, places.keys());
    // `file` stands on both sides so that a failure names its catalog.
    expect({ file, unused: unused.slice(0, 5), faults }).toEqual({ file, unused: [], faults: [] });
  }
});
