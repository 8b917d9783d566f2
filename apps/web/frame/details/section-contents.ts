import type { TextKey } from "@sievelab/translations";
import { type ComponentType, useMemo } from "react";
import { type DetailsSection, type RootState, useDetailsSections } from "../../store/index.ts";
import type { IconComponent } from "../../ui/index.ts";

/** What a section of the details panel consists of. */
export interface DetailsSectionContent {
  icon: IconComponent;
  /** In English; translated where it is shown. */
  title: TextKey;
  Body: ComponentType;
  /** A control in the heading of the section. */
  HeaderAction?: ComponentType;
  /** How far a job of the section is, in percent; null while none runs. */
  selectProgress?: (state: RootState) => number | null;
}

/** The sections that the application has. Pages leave out all others. */
export type DetailsSectionContents = Partial<Record<DetailsSection, DetailsSectionContent>>;

/** A section that the present page shows, in the panel or only in the rail. */
export interface ShownSection extends DetailsSectionContent {
  key: DetailsSection;
  visible: boolean;
}

export interface ShownSections {
  /** In the order in which they are shown. */
  sections: readonly ShownSection[];
  /** The section in view where only one has room. */
  activeSection: ShownSection | null;
}

/** The sections of the present page, without those that the application lacks. */
export function useShownSections(contents: DetailsSectionContents): ShownSections {
  const offered = useDetailsSections();
  return useMemo(() => {
    const sections = offered.sections.flatMap(({ key, visible }) => {
      const content = contents[key];
      return content ? { ...content, key, visible } : [];
    });
    const active = sections.find(({ key }) => key === offered.activeSection);
    return { sections, activeSection: active ?? sections[0] ?? null };
  }, [offered, contents]);
}
