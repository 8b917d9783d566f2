import { getCssVariable } from "../../page/index.ts";

interface PageFacts {
  /** In CSS pixels. */
  viewportWidth: number;
  isEmbedded: boolean;
  hasSections: boolean;
  hasVisibleSections: boolean;
}

/** In CSS pixels, from the style sheets. */
function getSize(name: string): number {
  return Number(getCssVariable(name));
}

/** Decides which sides of the page have no room for a panel of their own and become drawers. */
export function getCompactSides({
  viewportWidth,
  isEmbedded,
  hasSections,
  hasVisibleSections,
}: PageFacts): { left: boolean; right: boolean } {
  const padding = getSize("--padding-medium");
  const rail = getSize("--panel-rail-width");
  const split = getSize("--panel-split-min-width");
  const content = hasVisibleSections ? split : getSize("--panel-editor-min-width");
  const sectionRail = hasSections ? rail : 0;
  const leftWidth =
    padding + rail + getSize("--panel-navigation-min-width") + sectionRail + content;
  const rightWidth = 2 * padding + rail + split;
  return {
    left: isEmbedded || viewportWidth < leftWidth,
    right: hasSections && viewportWidth < rightWidth,
  };
}
