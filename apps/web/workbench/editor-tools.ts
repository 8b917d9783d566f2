import type { TextKey } from "@sievelab/translations";
import type { ComponentType } from "react";
import {
  benchmarkTool,
  debuggerTool,
  RedosAnalysisToolbarItem,
  regexDiagramTool,
} from "../analysis/index.ts";
import { matchExporterTool } from "../exports/index.ts";
import type { EditorTool } from "../frame/index.ts";
import {
  codeGeneratorTool,
  converterTool,
  formatRegexTool,
  unitTestCodeGeneratorTool,
} from "../tools/index.ts";
import { unitTestExporterTool } from "../unit-tests/index.ts";

interface ToolSection {
  /** In English; translated where it is shown. */
  title: TextKey;
  tools: readonly EditorTool[];
  /** The entry of a tool that works by itself. */
  OwnEntry?: ComponentType;
}

/** The tools that the navigation offers. A feature with a tool adds it here. */
export const toolSections: readonly ToolSection[] = [
  {
    title: "Regex Tools",
    tools: [debuggerTool, regexDiagramTool, converterTool, benchmarkTool, formatRegexTool],
    OwnEntry: RedosAnalysisToolbarItem,
  },
  {
    title: "Output // tools that export results",
    tools: [codeGeneratorTool, unitTestCodeGeneratorTool, matchExporterTool, unitTestExporterTool],
  },
];
