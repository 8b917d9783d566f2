import { createAction } from "@reduxjs/toolkit";
import type { RegexData } from "@sievelab/schemas";
import type { RootState } from "../root-state.ts";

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

/** The source that a route of this kind edits now; none while a pipeline shows no pattern. */
export function selectRegexSource(
  { regexEditor, textPipeline }: RootState,
  kind: RegexSource["kind"] | null,
): RegexSource | null {
  if (kind === null) return null;
  if (kind === "regex-editor") return { kind, routeLoadId: regexEditor.routeLoadId };
  const { layers, selectedLayerKey } = textPipeline;
  const layer = layers.find(({ key }) => key === selectedLayerKey);
  return layer?.type === "regex" ? { kind, layerKey: layer.key } : null;
}

/** The source's pattern; null when it is gone or another workspace has taken its place. */
export function selectRegexSourceData(
  { regexEditor, textPipeline }: RootState,
  source: RegexSource | null,
): RegexData | null {
  if (source === null) return null;
  if (source.kind === "regex-editor") {
    return source.routeLoadId === regexEditor.routeLoadId ? pickRegexData(regexEditor) : null;
  }
  const layer = textPipeline.layers.find(({ key }) => key === source.layerKey);
  return layer?.type === "regex" ? pickRegexData(layer) : null;
}

function pickRegexData({ regex, flags, delimiter, flavor }: RegexData): RegexData {
  return { regex, flags, delimiter, flavor };
}
