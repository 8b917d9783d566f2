import { createAction } from "@reduxjs/toolkit";
import type { RegexData } from "@sievelab/schemas";

/**
 * Which pattern a tool reads and writes. A source of the regex editor goes stale as soon as another
 * workspace is loaded: `routeLoadId` is the editor's load counter at the time it was taken.
 */
export type RegexSource =
  { kind: "regex-editor"; routeLoadId: number } | { kind: "pipeline-layer"; layerKey: string };

/** A token's number in the tree that explanation and diagram build of one parse. */
export type TokenId = number;

/** Selects a token of a source's pattern, or none. The source's own slice takes it. */
export const selectedRegexTokenChanged = createAction<{
  regexSource: RegexSource;
  tokenId: TokenId | null;
}>("activeRegex/selectedRegexTokenChanged");

/** Tells whether two records mean the same pattern, read in the same way. */
export function isSameRegex(a: RegexData, b: RegexData): boolean {
  return (
    a.regex === b.regex &&
    a.flags === b.flags &&
    a.delimiter === b.delimiter &&
    a.flavor === b.flavor
  );
}
