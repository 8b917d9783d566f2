import { BookOpenText, Layers, ListTree, Sparkles, TableProperties, Workflow } from "lucide-react";
import { RegexDiagramSection } from "../analysis/index.ts";
import { AssistantSection, NewConversationAction } from "../assistant/index.ts";
import { CopyExplanationButton } from "../explanation/index.ts";
import { ExportMatchesButton } from "../exports/index.ts";
import type { DetailsSectionContents } from "../frame/index.ts";
import { MatchInformation } from "../match-information/index.ts";
import { PipelineSummarySection } from "../pipeline/index.ts";
import { QuickrefSearchToggle, QuickrefSection } from "../quickref/index.ts";
import { selectPipelineProgress } from "../store/pipeline/index.ts";
import { selectUnitTestProgress } from "../store/unit-tests/index.ts";
import { pageIcons } from "../ui/index.ts";
import { ExportResultsButton, UnitTestSummarySection } from "../unit-tests/index.ts";
import { ExplanationSection } from "./explanation-section.tsx";

/** Everything that the details panel can show. A feature with a section adds it here. */
export const detailsSections: DetailsSectionContents = {
  explanation: {
    icon: ListTree,
    title: "Explanation",
    Body: ExplanationSection,
    HeaderAction: CopyExplanationButton,
  },
  diagram: { icon: Workflow, title: "Diagram", Body: RegexDiagramSection },
  "unit-test-summary": {
    icon: pageIcons["unit-tests"],
    title: "Unit Test Summary",
    Body: UnitTestSummarySection,
    HeaderAction: ExportResultsButton,
    selectProgress: selectUnitTestProgress,
  },
  "pipeline-summary": {
    icon: Layers,
    title: "Execution trace",
    Body: PipelineSummarySection,
    selectProgress: selectPipelineProgress,
  },
  "match-info": {
    icon: TableProperties,
    title: "Match Information",
    Body: MatchInformation,
    HeaderAction: ExportMatchesButton,
  },
  assistant: {
    icon: Sparkles,
    title: "AI Assistant",
    Body: AssistantSection,
    HeaderAction: NewConversationAction,
  },
  quickref: {
    icon: BookOpenText,
    title: "Quick Reference",
    Body: QuickrefSection,
    HeaderAction: QuickrefSearchToggle,
  },
};
