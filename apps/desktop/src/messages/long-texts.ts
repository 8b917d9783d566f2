import { check, type DraftTextReference, draftTextReferenceSchema } from "@sievelab/schemas";

/**
 * From this length on, in UTF-16 code units, a text travels apart from the record that holds it: a
 * page stands still while it takes or gives a message, and the browser ends at one of 100 MB.
 */
const LONG_TEXT = 50_000;

/** Puts references in the place of long texts, which it collects by their place in the value. */
export function takeOutLongTexts(value: unknown, texts: Map<string, string>, place = ""): unknown {
  if (typeof value === "string" && value.length >= LONG_TEXT) {
    texts.set(place, value);
    return { longText: place } satisfies DraftTextReference;
  }
  return mapMembers(value, (member, key) => takeOutLongTexts(member, texts, `${place}/${key}`));
}

/** Puts the texts back in their places; null in the place of one that is missing. */
export function putBackLongTexts(value: unknown, find: (name: string) => string | null): unknown {
  if (check(draftTextReferenceSchema, value)) return find(value.longText);
  return mapMembers(value, (member) => putBackLongTexts(member, find));
}

/** Changes what a list or a record holds; gives every other value as it is. */
function mapMembers(
  value: unknown,
  change: (member: unknown, key: string | number) => unknown,
): unknown {
  if (typeof value !== "object" || value === null) return value;
  if (Array.isArray(value)) return value.map(change);
  return Object.fromEntries(
    Object.entries(value).map(([key, member]) => [key, change(member, key)]),
  );
}
