/*
 * Checks when accents painted before their letters are composed, and when the same signs are left
 * alone.
 */
import { expect, test } from "vitest";
import { createAccentComposer } from "./compose-accents.ts";

test.each([
  ["M¨uller, Jos´e, ˇceˇstina, na¨ıve, fa¸cade", "Müller, José, čeština, naïve, façade"],
  ["ˆetre d´ej`a `a l’ˆıle, Espa˜na, T¯oky¯o", "être déjà à l’île, España, Tōkyō"],
  ["M¨uller, example.edu/˜ada ˆx ¨", "Müller, example.edu/˜ada ˆx ¨"],
  ["ˆabc `echo` ˜ada, café", "ˆabc `echo` ˜ada, café"],
])("accents that TeX painted join their letters: %s", (text, composed) => {
  expect(createAccentComposer()(text)).toBe(composed);
});

// One composer must serve all pieces in order: "d´ej`a" has an accent between letters and switches
// it on, too late for the first "ˆetre".
test("accents at the beginning of words are known by those before them", () => {
  const compose = createAccentComposer();
  expect(["ˆetre", "d´ej`a", "ˆetre"].map(compose)).toEqual(["ˆetre", "déjà", "être"]);
});
