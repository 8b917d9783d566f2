import { expect, test } from "vitest";
import { openEngine } from "../open-engine.ts";
import { substitute } from "./test-runs.ts";

const { raw } = String;
const engine = await openEngine("pcre");

test.each<[regex: string, flags: string, text: string, by: string, result: string]>([
  ["b", "", "abab", "-", "a-ab"],
  ["b*", "gu", "ab😀", "-", "-a--😀-"],
  ["q", "g", "ab", "-", "ab"],
  // Two groups of one name, of which each match has another one.
  ["(?<n>a)|(?<n>b)", "gJ", "ab", raw`[\g<n>]`, "[a][b]"],
  // The match starts behind its end.
  [raw`(?=ab\K)`, "", "xaby", "-", "x-y"],
  // Names that every object has are no groups.
  ["(?<n>a)", "", "a", raw`[\g<constructor>\g<__proto__>]`, "[]"],
])("PCRE replaces /%s/%s in %j by %j", (regex, flags, text, by, result) => {
  expect(substitute(engine, [regex, flags, text, by], { flavor: "pcre" }).result).toBe(result);
});
