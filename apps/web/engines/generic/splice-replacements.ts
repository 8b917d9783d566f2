import type { PrecomputedReplacement } from "../worker-messages.ts";

/** Puts each text in the place of its match. The matches come in ascending order. */
export function spliceReplacements(
  testString: string,
  replacements: readonly PrecomputedReplacement[],
): string {
  let result = "";
  let position = 0;
  for (const { start, end, replacement } of replacements) {
    result += testString.slice(position, start) + replacement;
    position = end;
  }
  return result + testString.slice(position);
}
