import { createContext, useContext } from "react";
import type { Location } from "react-router";

export interface FullscreenLayerState {
  isOpen: boolean;
  /** The route location that the layer shows, also while it closes. */
  location: Location;
}

/** Given by the layer that shows a tool over the whole page; null outside one. */
export const FullscreenContext = createContext<FullscreenLayerState | null>(null);

/** The state of the full-screen layer around the component. */
export function useFullscreenContext(): FullscreenLayerState {
  const state = useContext(FullscreenContext);
  if (!state) throw new Error("useFullscreenContext must be used within FullscreenLayer");
  return state;
}
