import { expect, test } from "vitest";
import { composeAccents } from "./compose-accents.ts";

test.each([
  ["M¨uller, Jos´e, ˇceˇstina, na¨ıve, fa¸cade", "Müller, José, čeština, naïve, façade"],
  ["Espa˜na, fenˆetre", "España, fenêtre"],
  ["example.edu/˜ada ˆabc ˆx ¨", "example.edu/˜ada ˆabc ˆx ¨"],
])("accents that TeX painted join their letters: %s", (text, composed) => {
  expect(composeAccents(text)).toBe(composed);
});
