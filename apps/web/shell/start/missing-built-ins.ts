/** Built-ins that the pages use and that an older browser may lack. */
const builtIns = [
  [Array.prototype, ["at", "findLastIndex", "toSorted"]],
  [String.prototype, ["at", "isWellFormed"]],
] as const;

/** Supplies what the browser lacks; one that has everything loads nothing. */
export async function supplyMissingBuiltIns(): Promise<void> {
  const hasAll = builtIns.every(([prototype, names]) => names.every((name) => name in prototype));
  if (!hasAll) await import("./polyfills.ts");
}
