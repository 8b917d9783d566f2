/*
 * Tries the extracting presets on short samples where a match touches markup, foreign punctuation
 * or the rest of a file's name. Each row completes a preset's English label, gives the input and
 * lists the expected matches with blanks between them. All rows run on one PCRE2 engine.
 */
import { openEngine } from "@sievelab/engines/open-engine";
import { expect, test } from "vitest";
import { applyLayer } from "../operations/apply-layer.ts";
import { extractPresets } from "./pipeline-presets.ts";

const engine = await openEngine("pcre2");

test.each([
  // BibTeX, LaTeX, markdown, and the quotation marks and full stops of other languages.
  ["HTTP(S) URLs", "url = {https://example.org/a},", "https://example.org/a"],
  ["HTTP(S) URLs", "[https://a.example](https://a.example)", "https://a.example https://a.example"],
  [
    "HTTP(S) URLs",
    "„https://example.org/a“ **https://b.example**",
    "https://example.org/a https://b.example",
  ],
  ["HTTP(S) URLs", "请看https://example.org/a。谢谢", "https://example.org/a"],
  ["HTTP(S) URLs", "http://[::1]/?a[]=1&b={c}", "http://[::1]/?a[]=1&b={c}"],
  ["HTTP(S) URLs", "https://example.org/straße_(b))", "https://example.org/straße_(b)"],
  // Names of files.
  ["ISO dates", "db_2026-03-14.sql 2026-03-15_10-00.log", "2026-03-14 2026-03-15"],
  ["ISO dates", "a2026-03-14 2026-03-141 2026-03-14x", ""],
  [
    "UUIDs",
    "img_123e4567-e89b-12d3-a456-426614174000_s.png",
    "123e4567-e89b-12d3-a456-426614174000",
  ],
  ["hash candidates (32/40/64 hex)", `app_${"a1".repeat(16)}_x.js`, "a1".repeat(16)],
])("Extract %s from %s", (what, input, found) => {
  // The label is rebuilt from the row, so a misspelled or renamed one finds nothing and the
  // destructuring throws.
  const { layer } = extractPresets.find(({ getLabel }) => getLabel() === `Extract ${what}`)!;
  const { output } = applyLayer(input, { key: "preset", ...layer }, engine);
  // Trimming removes the break behind the last match and the others become blanks, so two dates
  // read "2026-03-14 2026-03-15". An empty expectation means that nothing may match.
  expect(output.trim().replaceAll("\n", " ")).toBe(found);
});
