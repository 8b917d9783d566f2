import { TableProperties } from "lucide-react";
import type { DetailsSectionContents } from "../frame/index.ts";
import { MatchInformation } from "../match-information/index.ts";

/** Everything that the details panel can show. A feature with a section adds it here. */
export const detailsSections: DetailsSectionContents = {
  "match-info": { icon: TableProperties, title: "Match Information", Body: MatchInformation },
};
