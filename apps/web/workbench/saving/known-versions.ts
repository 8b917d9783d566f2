const newest = new Map<string, number>();

/** Who was told of a newer version, or chose an older one from the list, needn't be told again. */
export function rememberNewest(permalinkFragment: string, version: number): void {
  newest.set(permalinkFragment, version);
}

/** The newest version that the user has seen, be it open or in the list. */
export function findNewestKnown(permalinkFragment: string, openVersion: number): number {
  return Math.max(openVersion, newest.get(permalinkFragment) ?? 0);
}
