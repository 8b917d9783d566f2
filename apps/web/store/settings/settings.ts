import { type DefaultRegexConfig, normalizeDefaultRegexConfig } from "../../engines/index.ts";

/** What the user has chosen. One record for the whole application; the shell page owns it. */
export interface Settings extends DefaultRegexConfig {
  /** In milliseconds, 50 to 100000. */
  maxExecutionTime: number;
  regexConversionMode: "loose" | "exact";
  /** What follows when the user picks another flavour. */
  regexFlavorConversion: "ask" | "auto" | "never";
  autoRunUnitTests: boolean;
  autoRunTextPipeline: boolean;
  theme: "auto" | "light" | "dark";
  regexColorScheme: ColorScheme;
  matchColorScheme: ColorScheme;
  nonParticipatingGroups: boolean;
  displayWhitespace: boolean;
  colorizeSyntax: boolean;
  wrapLines: boolean;
  textSize: "small" | "medium" | "large";
  testAreaLineNumbers: boolean;
  regexAreaLineNumbers: boolean;
  /** A key of the table of languages. */
  language: string;
  editorTooltips: boolean;
  intellisenseEnabled: boolean;
  /** The mode of a new editor, by its name in `EditorMode`. */
  defaultFunction: "MATCH" | "SUBSTITUTION" | "EXTRACTION" | "UNIT_TESTS";
  showWarningUnsavedProgress: boolean;
  confirmTabDeletion: boolean;
  /** Who sees a workspace that is newly saved to the account. */
  saveMode: "public" | "locked" | "private";
  /** "" follows the pattern's flavour. */
  defaultCodeGenLanguage: string;
  copyExplanationStyle: "verbose" | "concise";
  calculateRegexSteps: boolean;
  /** Tab moves between fields; otherwise it indents. */
  defaultTabBehavior: boolean;
  lineEnding: "auto" | "LF" | "CRLF" | "CR";
  fileLoadingMode: "ask" | "automatic" | "binary";
  disableKeyboardShortcuts: boolean;
  textExplanationMode: TextExplanationMode;
  matchInfoPanel: boolean;
  /** In milliseconds, 2500 to 240000. */
  benchmarkDuration: number;
  formatRegexIndentationWidth: 2 | 4 | 8;
  /** In characters, 40 to 160. */
  formatRegexMaxLineWidth: number;
  analyzeRedos: boolean;
  redosAnalysisMinimumSeverity: "low" | "medium" | "high";
  /** When the user last changed something, in milliseconds since the epoch; 0 for never. */
  updatedAt: number;
}

/** The number bases that the explanation adds to a character's number. */
export type TextExplanationMode =
  "PLAIN_TEXT_BOTH" | "PLAIN_TEXT_HEX" | "PLAIN_TEXT_OCTAL" | "PLAIN_TEXT_NONE";

/** The colour schemes in the order of the settings' list. */
export const COLOR_SCHEMES = [
  { label: "Default", value: "default" },
  { label: "Original", value: "original" },
  { label: "Graphite", value: "graphite" },
  { label: "Neon", value: "neon" },
  { label: "Voltage", value: "voltage" },
  { label: "Prism", value: "prism" },
] as const;

export type ColorScheme = (typeof COLOR_SCHEMES)[number]["value"];

/** What holds until the user chooses otherwise. */
export const DEFAULT_SETTINGS: Omit<Settings, "updatedAt"> = {
  ...normalizeDefaultRegexConfig(),
  maxExecutionTime: 2000,
  regexConversionMode: "loose",
  regexFlavorConversion: "ask",
  autoRunUnitTests: true,
  autoRunTextPipeline: true,
  theme: "auto",
  regexColorScheme: "default",
  matchColorScheme: "default",
  nonParticipatingGroups: false,
  displayWhitespace: true,
  colorizeSyntax: true,
  wrapLines: true,
  textSize: "medium",
  testAreaLineNumbers: false,
  regexAreaLineNumbers: false,
  language: "ENGLISH",
  editorTooltips: true,
  intellisenseEnabled: true,
  defaultFunction: "MATCH",
  showWarningUnsavedProgress: true,
  confirmTabDeletion: true,
  saveMode: "public",
  defaultCodeGenLanguage: "",
  copyExplanationStyle: "verbose",
  calculateRegexSteps: true,
  defaultTabBehavior: true,
  lineEnding: "auto",
  fileLoadingMode: "ask",
  disableKeyboardShortcuts: false,
  textExplanationMode: "PLAIN_TEXT_BOTH",
  matchInfoPanel: true,
  benchmarkDuration: 10000,
  formatRegexIndentationWidth: 2,
  formatRegexMaxLineWidth: 80,
  analyzeRedos: true,
  redosAnalysisMinimumSeverity: "low",
};
