import { createAction } from "@reduxjs/toolkit";
import type { RegexData } from "@sievelab/schemas";
import { selectQuizTask, selectQuizTaskSolution } from "../quiz/quiz-answers.ts";
import type { RootState } from "../root-state.ts";

/**
 * Which pattern a tool reads and writes. A source of the regex editor goes stale as soon as another
 * workspace is loaded: `routeLoadId` is the editor's load counter at the time it was taken. An answer
 * in the quiz belongs to the user who was signed in.
 */
export type RegexSource =
  | { kind: "regex-editor"; routeLoadId: number }
  | { kind: "pipeline-layer"; layerKey: string }
  | { kind: "quiz"; taskNumber: number; userId: number };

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

/**
 * The source that a route of this kind edits now; none while a pipeline shows no pattern, or the
 * quiz no task.
 */
export function selectRegexSource(
  { regexEditor, textPipeline, user }: RootState,
  kind: RegexSource["kind"] | null,
  taskNumber = 0,
): RegexSource | null {
  if (kind === null) return null;
  if (kind === "quiz") {
    const { userId } = user;
    return taskNumber > 0 && userId !== null ? { kind, taskNumber, userId } : null;
  }
  if (kind === "regex-editor") return { kind, routeLoadId: regexEditor.routeLoadId };
  const { layers, selectedLayerKey } = textPipeline;
  const layer = layers.find(({ key }) => key === selectedLayerKey);
  return layer?.type === "regex" ? { kind, layerKey: layer.key } : null;
}

/** The source's pattern; null when it is gone or another workspace has taken its place. */
export function selectRegexSourceData(
  state: RootState,
  source: RegexSource | null,
): RegexData | null {
  const { regexEditor, textPipeline, user } = state;
  if (source === null) return null;
  if (source.kind === "quiz") {
    const isThere = source.userId === user.userId && selectQuizTask(state, source.taskNumber);
    if (!isThere) return null;
    const answer = selectQuizTaskSolution(state, source.taskNumber);
    return pickRegexData({ ...answer, flavor: "pcre2" });
  }
  if (source.kind === "regex-editor") {
    return source.routeLoadId === regexEditor.routeLoadId ? pickRegexData(regexEditor) : null;
  }
  const layer = textPipeline.layers.find(({ key }) => key === source.layerKey);
  return layer?.type === "regex" ? pickRegexData(layer) : null;
}

export function pickRegexData({ regex, flags, delimiter, flavor }: RegexData): RegexData {
  return { regex, flags, delimiter, flavor };
}
