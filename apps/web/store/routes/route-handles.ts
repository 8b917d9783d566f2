import type { RouteId } from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import type { ReactNode } from "react";
import { type Params, type UIMatch, useMatches } from "react-router";
import type { RegexSource } from "../active-regex/regex-source.ts";
import type { DetailsPlace } from "./details-sections.ts";
import type { EditorCapability } from "./editor-capabilities.ts";

/** What a route shows in a layer over the page. */
interface FullscreenRouteContent {
  title: ReactNode;
  /** Controls at the end of the layer's header. */
  headerActions?: ReactNode;
  className?: string;
  /** Closing keeps the address's query and fragment. */
  preserveLocation?: boolean;
  /** What fills the layer, from the route's parameters. */
  getElement: (params: Params) => ReactNode;
}

/** What a route says about itself and the routes within it. */
export interface RouteHandle {
  routeId?: RouteId;
  rightSidebar?: DetailsPlace;
  editorMode?: EditorMode;
  /** Which pattern the tools work on. */
  editorRegexSource?: RegexSource["kind"];
  /** Tools that the route leaves out of its menu. */
  hiddenEditorCapabilities?: readonly EditorCapability[];
  requiresSignIn?: boolean;
  fullscreen?: FullscreenRouteContent;
}

type HandleMatch = UIMatch<unknown, RouteHandle | undefined>;

/** The innermost of the matched routes that says something under this key. */
export function useRouteMatchWithHandle(key: keyof RouteHandle): HandleMatch | null {
  // The router knows handles only as `unknown`; the route table declares each as a `RouteHandle`.
  const matches = useMatches() as HandleMatch[];
  return matches.findLast(({ handle }) => (handle?.[key] ?? null) !== null) ?? null;
}

/** What the innermost route says under a key that it or a route around it has. */
export function useRouteHandleValue<Key extends keyof RouteHandle>(
  key: Key,
): NonNullable<RouteHandle[Key]> | null {
  return useRouteMatchWithHandle(key)?.handle?.[key] ?? null;
}
