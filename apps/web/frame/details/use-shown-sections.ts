/*
 * Narrows the store's selection to the keys found in `sectionContents`, in one memoised step, so
 * that the list, the visible keys and the active key agree.
 */
import { useMemo } from "react";
import {
  type DetailsSection,
  type DetailsSectionSelection,
  useDetailsSections,
} from "../../store/index.ts";
import { sectionContents } from "./section-contents.ts";

/** The sections of the present page, without those that the application lacks. */
export function useShownSections(): DetailsSectionSelection {
  const selection = useDetailsSections();
  return useMemo(() => {
    const exists = (key: DetailsSection) => key in sectionContents;
    const { activeSection } = selection;
    const sections = selection.sections.filter(({ key }) => exists(key));
    // An active section that was filtered out gives way to the first one left, or to null.
    return {
      sections,
      visibleSections: selection.visibleSections.filter(exists),
      activeSection:
        activeSection && exists(activeSection) ? activeSection : (sections[0]?.key ?? null),
    };
  }, [selection]);
}
