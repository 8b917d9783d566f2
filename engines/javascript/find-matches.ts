import type { MatchPayload } from "../engine.ts";
import { createUniformGroupLayout, type PackedMatchResult } from "../packed-match-result.ts";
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

  let match = expression.exec(testString);
  while (match) {
    matchCount++;
    groupCount = match.length;
    const { index, indices } = match;
    if (indices) {
      for (const span of indices) offsets.push(span ? span[0] : -1, span ? span[1] : -1);
    } else {
      offsets.push(index, index + match[0].length);
      for (let group = 1; group < groupCount; group++) offsets.push(-1, -1);
      for (const content of match) contents.push(content ?? null);
    }
    if (!isGlobal) break;

    // The host leaves it to its caller to step over an empty match.
    if (index === expression.lastIndex) {
      const isAstral = (testString.codePointAt(index) ?? 0) > 0xffff;
      expression.lastIndex += readsCodePoints && isAstral ? 2 : 1;
    }
    match = expression.exec(testString);
  }

  return {
    offsets: new Int32Array(offsets),
    ...(!hasIndices && { fallbackContents: contents }),
    ...createUniformGroupLayout(matchCount, groupCount),
  };
}
