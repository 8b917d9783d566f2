import type { TokenHighlight } from "@sievelab/regex-parser";
import { useEffect } from "react";
import { appEvents } from "../../page/index.ts";

/** Of the part of the pattern that is selected. */
let selectedMarker: TokenHighlight | null = null;

/** Outlines a part in the pattern while it is hovered elsewhere; null leaves only the selected one. */
export function hoverExplanationMarker(marker: TokenHighlight | null): void {
  appEvents.emit("REGEX_TREEVIEW_LABEL_HOVER", marker ?? selectedMarker);
}

/** Takes the outline away when the component goes, which then can no longer be left. */
export function useClearExplanationHover(): void {
  useEffect(() => () => hoverExplanationMarker(null), []);
}

/** Keeps the selected part outlined in the pattern; null for one that is not selected. */
export function useSelectedMarker(marker: TokenHighlight | null): void {
  useEffect(() => {
    if (!marker) return;
    selectedMarker = marker;
    hoverExplanationMarker(null);
    return () => {
      selectedMarker = null;
      hoverExplanationMarker(null);
    };
  }, [marker]);
}
