/** Joins class names and leaves out the missing ones; the last one is the caller's. */
export function joinClasses(...names: (string | false | undefined)[]): string | undefined {
  return names.filter(Boolean).join(" ") || undefined;
}
