import type { SubstPayload, SubstWorkerOptions, SubstWorkerResult } from "../engine.ts";
import type { DotnetHelpers } from "./dotnet-helpers.ts";
import { readDotnetPattern } from "./dotnet-pattern.ts";

/** Replaces by the library's own rules ($1, ${name}, …), or, to extract, joins the replacements alone. */
export function substitute(
  helpers: DotnetHelpers,
  payload: SubstPayload,
  { extractionMode }: SubstWorkerOptions,
): Omit<SubstWorkerResult, "time"> {
  const { pattern, options, isGlobal } = readDotnetPattern(payload);
  const replacement = unescapeReplacement(payload.substString);
  const replace = extractionMode ? helpers.RegexListReplace : helpers.RegexReplace;
  return {
    result: replace(pattern, payload.testString, replacement, options, isGlobal),
    replacements: helpers.RegexReplacementCount(),
  };
}

const characters: Record<string, string> = {
  0: "\0",
  a: "\u0007",
  b: "\b",
  f: "\f",
  n: "\n",
  r: "\r",
  t: "\t",
  v: "\v",
};

const escapes = /\\(?:u([\da-fA-F]{4})|x([\da-fA-F]{1,4})|([^ux]))/g;

/** Reads escapes as in a C# string, where any other character stands for itself. */
export function unescapeReplacement(text: string): string {
  return text.replace(escapes, (_, unit?: string, shortUnit?: string, character = "") => {
    const digits = unit ?? shortUnit;
    return digits === undefined
      ? (characters[character] ?? character)
      : String.fromCharCode(Number.parseInt(digits, 16));
  });
}
