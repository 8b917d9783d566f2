import { createUniformGroupLayout, type PackedMatchResult } from "../packed-match-result.ts";
import type { MatchPayload } from "../worker-messages.ts";
import { getCachedRegex } from "./cached-regex.ts";

const hostHasIndices = "hasIndices" in RegExp.prototype;

/**
 * Runs the host's own engine over the test string. A host without match indices cannot say where
 * groups stand; the result then holds their texts.
 */
export function findMatches(
  { regex, flags, testString }: Pick<MatchPayload, "regex" | "flags" | "testString">,
  hasIndices = hostHasIndices,
): PackedMatchResult {
  const expression = getCachedRegex(
    regex,
    hasIndices && !flags.includes("d") ? `${flags}d` : flags,
  );
  const isGlobal = flags.includes("g");
  const readsCodePoints = /[uv]/.test(flags);
  const offsets: number[] = [];
  const contents: (string | null)[] = [];
  let matchCount = 0;
  let groupCount = 0;

  for (
    let match = expression.exec(testString);
    match !== null;
    match = isGlobal ? expression.exec(testString) : null
  ) {
    // The host leaves an empty match to its caller, and would find it again for ever.
    if (match.index === expression.lastIndex) {
      const codePoint = testString.codePointAt(match.index) ?? 0;
      expression.lastIndex += readsCodePoints && codePoint > 0xffff ? 2 : 1;
    }
    matchCount++;
    groupCount = match.length;
    for (let group = 0; group < groupCount; group++) {
      if (match.indices) {
        const [start, end] = match.indices[group] ?? [-1, -1];
        offsets.push(start, end);
      } else {
        const isWholeMatch = group === 0;
        offsets.push(
          isWholeMatch ? match.index : -1,
          isWholeMatch ? match.index + match[0].length : -1,
        );
        contents.push(match[group] ?? null);
      }
    }
  }

  return {
    offsets: Int32Array.from(offsets),
    ...(!hasIndices && { fallbackContents: contents }),
    ...createUniformGroupLayout(matchCount, groupCount),
  };
}
