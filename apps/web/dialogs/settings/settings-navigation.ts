/*
 * Describes the settings dialog as two tables that share section ids. The navigation table holds
 * groups in display order, each with the sections and components that fill it, and the second
 * table leads from a setting's name to the id of its section. To reach a setting, look up its id
 * and then find the group whose sections contain that id. The compiler demands an entry for each
 * setting name and rejects unknown ids, but it does not check that an id occurs in the navigation
 * table, so a new section has to be added there as well.
 */
import { t } from "@sievelab/translations";
import { FileInput, Regex, SlidersHorizontal, TextSearch } from "lucide-react";
import type { ComponentType } from "react";
import type { IconComponent } from "../../ui/index.ts";
import { DefaultRegexSettings } from "./sections/default-regex-settings.tsx";
import {
  AssistanceSettings,
  EditorAppearanceSettings,
  OutputSettings,
} from "./sections/editor-settings.tsx";
import {
  AppearanceSettings,
  BehaviorSettings,
  SavingSettings,
} from "./sections/general-settings.tsx";
import { InputSettings } from "./sections/input-settings.tsx";
import {
  AnalysisSettings,
  AutomationSettings,
  ExecutionSettings,
} from "./sections/matching-settings.tsx";
import type { SettingsSectionProps } from "./sections/settings-section-props.ts";
import type { SettingName } from "./settings-access.ts";

/** The id of the element that shows a section. */
export type SettingsSectionId =
  | "settings-section-interface-general"
  | "settings-section-interface-appearance"
  | "settings-section-interface-saving"
  | "settings-section-editor-display"
  | "settings-section-editor-assistance"
  | "settings-section-editor-defaults"
  | "settings-section-editor-output"
  | "settings-section-editor-input"
  | "settings-section-matching-analysis"
  | "settings-section-matching-execution"
  | "settings-section-matching-automation";

/**
 * One block of a group. The id does double duty: it marks the element on the page and is the value
 * that `SETTING_SECTIONS` points to, so renaming it means changing the union, the entry here and
 * the settings mapped to it together.
 */
interface SettingsSectionEntry {
  id: SettingsSectionId;
  /**
   * A function, because the table is built once when the module loads. A plain `t(...)` result
   * would be fixed at that moment, whereas calling this gives the text for the time of the call.
   */
  title: () => string;
  /**
   * Each section component takes the same props, so code that walks the table can render any of
   * them without a case for each id.
   */
  component: ComponentType<SettingsSectionProps>;
}

interface SettingsGroup {
  title: () => string;
  /** Names the dialog while the group is shown. */
  dialogTitle: () => string;
  icon: IconComponent;
  /**
   * The tuple type demands at least one section. `sections[0]` is therefore known to exist, and a
   * group with an empty list does not compile.
   */
  sections: readonly [SettingsSectionEntry, ...SettingsSectionEntry[]];
}

/** The groups of the dialog with their sections, in order. Titles are translated when they are shown. */
export const SETTINGS_NAVIGATION: readonly [SettingsGroup, ...SettingsGroup[]] = [
  {
    title: () => t("General"),
    dialogTitle: () => t("General Settings"),
    icon: SlidersHorizontal,
    sections: [
      {
        id: "settings-section-interface-general",
        title: () => t("Behavior"),
        component: BehaviorSettings,
      },
      {
        id: "settings-section-interface-appearance",
        title: () => t("Appearance"),
        component: AppearanceSettings,
      },
      {
        id: "settings-section-interface-saving",
        title: () => t("Saving & sharing"),
        component: SavingSettings,
      },
    ],
  },
  {
    title: () => t("Editor"),
    dialogTitle: () => t("Editor Settings"),
    icon: Regex,
    sections: [
      {
        id: "settings-section-editor-display",
        // General has a section with this same title, so a title does not identify a section; use
        // the id for keys and lookups.
        title: () => t("Appearance"),
        component: EditorAppearanceSettings,
      },
      {
        id: "settings-section-editor-assistance",
        title: () => t("Assistance"),
        component: AssistanceSettings,
      },
      {
        id: "settings-section-editor-defaults",
        title: () => t("Defaults"),
        component: DefaultRegexSettings,
      },
      {
        id: "settings-section-editor-output",
        title: () => t("Conversion & output"),
        component: OutputSettings,
      },
    ],
  },
  {
    // The group cannot be read off the id. `lineEnding`, for example, maps to
    // `settings-section-editor-input`, which has `editor` in its name but sits in this third group
    // and not in Editor. Search the `sections` of the groups for the id instead of splitting it.
    title: () => t("Files & Input"),
    dialogTitle: () => t("Files & Input Settings"),
    icon: FileInput,
    sections: [
      {
        id: "settings-section-editor-input",
        title: () => t("Input & files"),
        component: InputSettings,
      },
    ],
  },
  {
    title: () => t("Matching"),
    dialogTitle: () => t("Matching Settings"),
    icon: TextSearch,
    sections: [
      {
        id: "settings-section-matching-analysis",
        title: () => t("Analysis & safety"),
        component: AnalysisSettings,
      },
      {
        id: "settings-section-matching-execution",
        title: () => t("Execution & results"),
        component: ExecutionSettings,
      },
      {
        id: "settings-section-matching-automation",
        // `benchmarkDuration` leads here, and so do the two settings that run unit tests and the
        // text pipeline automatically.
        title: () => t("Automation & benchmarks"),
        component: AutomationSettings,
      },
    ],
  },
];

/** The section that shows each setting. */
export const SETTING_SECTIONS: Record<SettingName, SettingsSectionId> = {
  showWarningUnsavedProgress: "settings-section-interface-general",
  confirmTabDeletion: "settings-section-interface-general",
  disableKeyboardShortcuts: "settings-section-interface-general",
  language: "settings-section-interface-general",
  theme: "settings-section-interface-appearance",
  textSize: "settings-section-interface-appearance",
  saveMode: "settings-section-interface-saving",
  wrapLines: "settings-section-editor-display",
  displayWhitespace: "settings-section-editor-display",
  matchInfoPanel: "settings-section-editor-display",
  regexAreaLineNumbers: "settings-section-editor-display",
  testAreaLineNumbers: "settings-section-editor-display",
  regexColorScheme: "settings-section-editor-display",
  matchColorScheme: "settings-section-editor-display",
  colorizeSyntax: "settings-section-editor-assistance",
  editorTooltips: "settings-section-editor-assistance",
  intellisenseEnabled: "settings-section-editor-assistance",
  textExplanationMode: "settings-section-editor-assistance",
  defaultFlavor: "settings-section-editor-defaults",
  defaultDelimiter: "settings-section-editor-defaults",
  defaultFlags: "settings-section-editor-defaults",
  defaultFunction: "settings-section-editor-defaults",
  regexFlavorConversion: "settings-section-editor-output",
  regexConversionMode: "settings-section-editor-output",
  copyExplanationStyle: "settings-section-editor-output",
  defaultCodeGenLanguage: "settings-section-editor-output",
  formatRegexMaxLineWidth: "settings-section-editor-output",
  formatRegexIndentationWidth: "settings-section-editor-output",
  lineEnding: "settings-section-editor-input",
  defaultTabBehavior: "settings-section-editor-input",
  fileLoadingMode: "settings-section-editor-input",
  analyzeRedos: "settings-section-matching-analysis",
  redosAnalysisMinimumSeverity: "settings-section-matching-analysis",
  calculateRegexSteps: "settings-section-matching-execution",
  nonParticipatingGroups: "settings-section-matching-execution",
  maxExecutionTime: "settings-section-matching-execution",
  autoRunUnitTests: "settings-section-matching-automation",
  autoRunTextPipeline: "settings-section-matching-automation",
  benchmarkDuration: "settings-section-matching-automation",
};
