import { TableProperties } from "lucide-react";
import type { ComponentType } from "react";
import { MatchInformation } from "../../match-information/index.ts";
import type { DetailsSection, RootState } from "../../store/index.ts";
import type { IconComponent } from "../../ui/index.ts";

/** What a section of the details panel consists of. */
export interface DetailsSectionContent {
  icon: IconComponent;
  /** In English; translated where it is shown. */
  title: string;
  Body: ComponentType;
  /** A control in the heading of the section. */
  HeaderAction?: ComponentType;
  /** How far a job of the section is, in percent; null while none runs. */
  selectProgress?: (state: RootState) => number | null;
}

/** The sections that the application has so far. Pages leave out all others. */
export const sectionContents: Partial<Record<DetailsSection, DetailsSectionContent>> = {
  "match-info": { icon: TableProperties, title: "Match Information", Body: MatchInformation },
};

/** The content of a section that a page shows: it shows no other ones. */
export function getSectionContent(section: DetailsSection): DetailsSectionContent {
  return sectionContents[section]!;
}
