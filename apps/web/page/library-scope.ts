/** The lists of the account page; the values stand in its paths. */
export const LibraryScope = {
  MINE: "mine",
  FAVORITES: "favorites",
  LIBRARY: "library",
  ALL: "all",
} as const;

export type LibraryScope = (typeof LibraryScope)[keyof typeof LibraryScope];

/** Tells whether a part of an address names one of the lists. */
export function isLibraryScope(value: unknown): value is LibraryScope {
  return Object.values<unknown>(LibraryScope).includes(value);
}
