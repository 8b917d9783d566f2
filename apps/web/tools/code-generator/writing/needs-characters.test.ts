/*
 * Checks from the pattern alone, parsed as PCRE2 without flags, whether needsCharacters asks for a
 * locale that reads characters.
 */
import { parseRegex } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { needsCharacters } from "./needs-characters.ts";

const { raw } = String;

const needs = (regex: string) =>
  needsCharacters(parseRegex(regex, { flavor: "pcre2", flags: "", delimiter: "/" }));

test.each([
  raw`^\d+$`,
  raw`^(\w+)\s*=\s*(.*)$`,
  raw`^\s*$`,
  raw`"([^"]*)"|(\S+) `,
  raw`\[(.*?)\]`,
  raw`[\s\S]+`,
])("%s takes whole letters also where it reads bytes", (regex) => {
  // A negated set such as [^"]* passes because it takes all bytes of a letter, however many.
  expect(needs(regex)).toBe(false);
});

test.each([
  "ö",
  ".",
  "^.{8,}$",
  "^..+$",
  ".+?",
  raw`\W`,
  raw`[^\w\s]`,
  raw`\h+`,
  raw`\R`,
  raw`\B`,
  "x?",
])("%s cuts letters where it reads bytes", (regex) => {
  // "x?" can match empty between two bytes.
  expect(needs(regex)).toBe(true);
});
