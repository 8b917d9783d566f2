import type { EditorTexts } from "./editor-texts.ts";
import type { regexParserOptionProperties } from "./regex.ts";

// Without the library that checks schemas: the pages, which use this, do without it.

/** What is in a workspace before anything is put there, beside the flavour with its flags and delimiter. */
export const EMPTY_TEXTS: Omit<EditorTexts, keyof typeof regexParserOptionProperties> = {
  regex: "",
  substString: "",
  extractionString: "",
};

/** The names that these fields have in workspaces saved on a server; files have them in this order. */
const savedNames = {
  regex: "regex",
  flavor: "flavor",
  flags: "flags",
  delimiter: "delimiter",
  substString: "substitution",
  extractionString: "extraction",
} as const satisfies Record<keyof EditorTexts, string>;

type Name = keyof EditorTexts;
type SavedNames = typeof savedNames;

/** These fields, or something for each of them, by their names in saved workspaces. */
export type SavedTexts<Fields extends Record<Name, unknown> = EditorTexts> = {
  [Key in Name as SavedNames[Key]]: Fields[Key];
};

/** Takes these fields out of a larger record. */
export function pickEditorTexts(from: EditorTexts): EditorTexts {
  return build((name) => [name, from[name]]);
}

export function toSavedTexts<const Fields extends Record<Name, unknown>>(
  from: Fields,
): SavedTexts<Fields> {
  return build((name) => [savedNames[name], from[name]]);
}

export function fromSavedTexts<Saved extends Record<SavedNames[Name], unknown>>(
  saved: Saved,
): { [Key in Name]: Saved[SavedNames[Key]] } {
  return build((name) => [name, saved[savedNames[name]]]);
}

function build<Result>(toEntry: (name: Name) => [string, unknown]): Result {
  return Object.fromEntries((Object.keys(savedNames) as Name[]).map(toEntry)) as Result;
}
