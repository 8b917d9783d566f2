import type { CSSProperties } from "react";
import { getMatchColorNumber } from "../../../match-information/index.ts";

/** Paints a text in the colour that the group has in the editor. */
export function getGroupStyle(group: number): CSSProperties {
  return { background: `var(--match-group-${getMatchColorNumber(group)}-fill)` };
}
