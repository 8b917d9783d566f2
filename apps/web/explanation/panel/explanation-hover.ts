import type { TokenHighlight } from "@sievelab/regex-parser";
import { useEffect } from "react";
import { appEvents } from "../../page/index.ts";

/** Outlines a part in the pattern while it is hovered elsewhere; null takes the outline away. */
export function hoverExplanationMarker(marker: TokenHighlight | null): void {
  appEvents.emit("REGEX_TREEVIEW_LABEL_HOVER", marker);
}

/** Takes the outline away when the component goes, which then can no longer be left. */
export function useClearExplanationHover(): void {
  useEffect(() => () => hoverExplanationMarker(null), []);
}
