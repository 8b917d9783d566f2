import { createPropertyNameSet, squashName, words } from "./config.ts";
import { posixCategories, posixClasses } from "./fixed-names.ts";

export const posixCategorySet = createPropertyNameSet(words(posixCategories));
export const posixClassSet = createPropertyNameSet(words(posixClasses));

/** Brings a name into the spelling of the POSIX flavours' tables. */
export const normalizePosixPropertyName = squashName;

/** Whether the POSIX flavours know a normalised name, as a property or as a named class. */
export function isKnownPosixPropertyName(name: string): boolean {
  return posixClassSet.has(name) || posixCategorySet.has(name);
}
