/** English source texts to the texts of one language; English itself needs none. */
export type Catalog = Record<string, string>;

/**
 * An English text that is translated where it is shown. The catalogs hold every text that stands where this
 * type is expected, in a call of `t` as in a table: `npm run texts` finds them by it.
 *
 * Where other languages need two words for one of English, a note for their translators tells the two uses
 * apart: "Language // of a program". It is part of the key, and nobody else sees it.
 */
export type TextKey = string & { readonly isTextKey?: true };

/** A text that is built now and translated when it is shown. */
export interface DeferredMessage<Value = string | number> {
  type: "message";
  /** The English text, with its placeholders. */
  template: TextKey;
  /** For {1}, {2}, … in order; the displaying code may put nodes of its own here. */
  values: Value[];
}

const note = / \/\/ .*$/;

// A number sign in front keeps a placeholder as it stands.
const placeholder = /(#?)(\{([1-9]\d*)\})/g;

let translations = new Map<string, string>();

/** Makes this the catalog of the page, in place of the one before. */
export function updateTranslations(catalog: Catalog): void {
  translations = new Map(Object.entries(catalog));
}

/** The English text as it is shown, placeholders included. */
export function getEnglishText(key: TextKey): string {
  return key.replace(note, "");
}

/** The text in the page's language, placeholders included; the English one when there is none. */
export function getTranslation(key: TextKey): string {
  return translations.get(key) || getEnglishText(key);
}

/** Translates an English text and fills in its placeholders: {1} takes the first argument. */
export function t(key: TextKey, ...args: (string | number)[]): string {
  return getTranslation(key).replace(placeholder, (_, sign, literal: string, number) => {
    if (sign) return literal;
    const index = Number(number) - 1;
    const value: unknown = args[index];
    if (value === undefined || value === null) {
      throw new Error(`Placeholder '${index}' referencing invalid argument: '${key}'`);
    }
    if (typeof value !== "string" && typeof value !== "number") {
      throw new Error(`Placeholder '${index}' is not a string: '${typeof value}'`);
    }
    return String(value);
  });
}

/** Keeps a text and its values until it is shown. */
export function deferMessage<Value>(template: TextKey, ...values: Value[]): DeferredMessage<Value> {
  return { type: "message", template, values };
}
