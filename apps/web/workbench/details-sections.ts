import { BookOpenText, TableProperties } from "lucide-react";
import type { DetailsSectionContents } from "../frame/index.ts";
import { MatchInformation } from "../match-information/index.ts";
import { QuickrefSearchToggle, QuickrefSection } from "../quickref/index.ts";

/** Everything that the details panel can show. A feature with a section adds it here. */
export const detailsSections: DetailsSectionContents = {
  "match-info": { icon: TableProperties, title: "Match Information", Body: MatchInformation },
  quickref: {
    icon: BookOpenText,
    title: "Quick Reference",
    Body: QuickrefSection,
    HeaderAction: QuickrefSearchToggle,
  },
};
