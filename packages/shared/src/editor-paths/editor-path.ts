import type { EditorMode } from "./editor-mode.ts";

/** Last segments of `/r/…` links that also mean a text pipeline. */
export const PIPELINE_ROUTE_ALIASES = [
  "text-pipeline",
  "substitution-pipeline",
  "subst-pipeline",
] as const;

/** Last segment of `/r/…` links that also means extraction. */
export const LIST_SUBSTITUTION_ROUTE = "list-substitution";

/** Other names for modes, which parsing drops; the route table redirects them. */
export const REDIRECT_MODE_SUFFIXES: readonly string[] = [
  LIST_SUBSTITUTION_ROUTE,
  ...PIPELINE_ROUTE_ALIASES,
];

/** The modes that may stand as a path segment: a match has none, a pipeline has paths of its own. */
export type EditorRouteModeSegment = Exclude<EditorMode, "match" | "text-pipeline">;

/** The version of a saved workspace: a whole number from 1, or whichever is newest. */
export type PermalinkVersion = number | "latest";

/** Names a saved workspace. */
export interface EditorPermalink {
  /** Six characters of A-Z, a-z and 0-9; letter case matters. */
  permalinkFragment: string;
  version: PermalinkVersion;
}

/** What an editor path names; unsaved work has no permalink. */
export interface EditorLocation {
  editorMode: EditorMode;
  permalink: EditorPermalink | null;
}

const MODE_SEGMENTS: readonly string[] = [
  "substitution",
  "extraction",
  "unit-tests",
] satisfies EditorRouteModeSegment[];

/** Tells whether a path segment names an editor mode. */
export function isEditorRouteModeSegment(segment: string): segment is EditorRouteModeSegment {
  return MODE_SEGMENTS.includes(segment);
}

/** Splits a path into its decoded segments, or gives null for one that no route can have. */
export function getEditorPathSegments(pathname: string): string[] | null {
  if (!pathname.startsWith("/")) return null;
  let decoded: string;
  try {
    // Leaves an escaped "/" escaped, so that it cannot split a segment.
    decoded = decodeURI(pathname);
  } catch {
    return null;
  }
  const segments = decoded.slice(1).split("/");
  while (segments.at(-1) === "") segments.pop();
  return segments.includes("") ? null : segments;
}

/** Reads the two path segments of a permalink; an absent version means the latest one. */
export function parseEditorPermalink(
  permalinkFragment: string,
  versionParam?: string,
): EditorPermalink | null {
  if (!/^[A-Za-z0-9]{6}$/.test(permalinkFragment)) return null;
  if (versionParam === undefined || versionParam === "latest") {
    return { permalinkFragment, version: "latest" };
  }
  const version = Number(versionParam);
  const isCanonical =
    Number.isSafeInteger(version) && version >= 1 && `${version}` === versionParam;
  return isCanonical ? { permalinkFragment, version } : null;
}

/** Reads an editor path; null for every path that is not an editor's. */
export function parseEditorPath(pathname: string): EditorLocation | null {
  const segments = getEditorPathSegments(pathname);
  if (segments === null) return null;
  const [first, fragment, ...tail] = segments;
  const route = first?.toLowerCase();
  if (fragment === undefined) return parseUnsavedRoute(route);

  let editorMode: EditorMode;
  if (route === "p" && tail.length <= 1) {
    editorMode = "text-pipeline";
  } else if (route === "r") {
    editorMode = takeModeSuffix(tail);
  } else {
    return null;
  }
  const permalink = parseEditorPermalink(fragment, tail[0]?.toLowerCase());
  return permalink && { editorMode, permalink };
}

function parseUnsavedRoute(route: string | undefined): EditorLocation | null {
  if (route === undefined) return { editorMode: "match", permalink: null };
  if (route === "p" || route === "pipeline") {
    return { editorMode: "text-pipeline", permalink: null };
  }
  return isEditorRouteModeSegment(route) ? { editorMode: route, permalink: null } : null;
}

/** Removes a mode, or another name for one, from the end of a `/r/…` path and gives the mode it means. */
function takeModeSuffix(tail: string[]): EditorMode {
  const last = tail.at(-1)?.toLowerCase();
  if (last === undefined) return "match";
  if (isEditorRouteModeSegment(last)) {
    tail.pop();
    return last;
  }
  if (REDIRECT_MODE_SUFFIXES.includes(last)) tail.pop();
  return "match";
}

/** What `createEditorPath` builds a path from. */
export interface EditorPathParts {
  permalinkFragment?: string | null;
  /** Version 1 when a fragment comes without one. */
  version?: PermalinkVersion | null;
  editorMode?: EditorMode;
  /** A query, with or without its "?". */
  search?: string;
}

/** Builds the path of a workspace; `parseEditorPath` reads it back. */
export function createEditorPath({
  permalinkFragment,
  version,
  editorMode = "match",
  search,
}: EditorPathParts): string {
  const isPipeline = editorMode === "text-pipeline";
  const segments: string[] = [];
  if (permalinkFragment) {
    segments.push(isPipeline ? "p" : "r", permalinkFragment, `${version ?? 1}`);
  } else if (isPipeline) {
    segments.push("pipeline");
  }
  if (isEditorRouteModeSegment(editorMode)) segments.push(editorMode);
  const path = `/${segments.join("/")}`;
  if (!search) return path;
  return path + (search.startsWith("?") ? search : `?${search}`);
}

/** Removes a leading `/embed` segment. */
export function stripEmbedPrefix(pathname: string): string {
  return pathname.replace(/^\/embed(?:\/|$)/, "/");
}
