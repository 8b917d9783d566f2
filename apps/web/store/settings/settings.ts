import { LANGUAGE_KEYS, type TextKey } from "@sievelab/translations";
import * as v from "valibot";
import { type DefaultRegexConfig, normalizeDefaultRegexConfig } from "../../engines/index.ts";

/** The colour schemes in the order of the settings' list. */
export const COLOR_SCHEMES = [
  { label: "Default", value: "default" },
  { label: "Original", value: "original" },
  { label: "Graphite", value: "graphite" },
  { label: "Neon", value: "neon" },
  { label: "Voltage", value: "voltage" },
  { label: "Prism", value: "prism" },
] as const satisfies readonly { label: TextKey; value: string }[];

export type ColorScheme = (typeof COLOR_SCHEMES)[number]["value"];

const on = v.fallback(v.boolean(), true);
const off = v.fallback(v.boolean(), false);

function oneOf<const Value extends string | number>(
  values: readonly Value[],
  preset: NoInfer<Value>,
) {
  return v.fallback(v.picklist(values), preset);
}

function between(min: number, max: number, preset: number) {
  return v.fallback(v.pipe(v.number(), v.minValue(min), v.maxValue(max)), preset);
}

const colorScheme = oneOf(
  COLOR_SCHEMES.map(({ value }) => value),
  "default",
);

/**
 * Every setting with what it may be and its default, which also takes the place of a stored value
 * that is impossible. Those of a new pattern are checked together: see `readSettings`.
 */
const settingsSchema = v.object({
  /** In milliseconds. */
  maxExecutionTime: between(50, 100_000, 2000),
  regexConversionMode: oneOf(["loose", "exact"], "loose"),
  /** What follows when the user picks another flavour. */
  regexFlavorConversion: oneOf(["ask", "auto", "never"], "ask"),
  autoRunUnitTests: on,
  autoRunTextPipeline: on,
  theme: oneOf(["auto", "light", "dark"], "auto"),
  regexColorScheme: colorScheme,
  matchColorScheme: colorScheme,
  nonParticipatingGroups: off,
  displayWhitespace: on,
  colorizeSyntax: on,
  wrapLines: on,
  textSize: oneOf(["small", "medium", "large"], "medium"),
  testAreaLineNumbers: off,
  regexAreaLineNumbers: off,
  language: oneOf(LANGUAGE_KEYS, "ENGLISH"),
  editorTooltips: on,
  intellisenseEnabled: on,
  /** The mode of a new editor, by its name in `EditorMode`. */
  defaultFunction: oneOf(["MATCH", "SUBSTITUTION", "EXTRACTION", "UNIT_TESTS"], "MATCH"),
  showWarningUnsavedProgress: on,
  confirmTabDeletion: on,
  /** Who sees a workspace that is newly saved to the account. */
  saveMode: oneOf(["public", "locked", "private"], "public"),
  /** "" follows the pattern's flavour. */
  defaultCodeGenLanguage: v.fallback(v.string(), ""),
  copyExplanationStyle: oneOf(["verbose", "concise"], "verbose"),
  calculateRegexSteps: on,
  /** Tab moves between fields; otherwise it indents. */
  defaultTabBehavior: on,
  lineEnding: oneOf(["auto", "LF", "CRLF", "CR"], "auto"),
  fileLoadingMode: oneOf(["ask", "automatic", "binary"], "ask"),
  disableKeyboardShortcuts: off,
  /** The number bases that the explanation adds to a character's number. */
  textExplanationMode: oneOf(
    ["PLAIN_TEXT_BOTH", "PLAIN_TEXT_HEX", "PLAIN_TEXT_OCTAL", "PLAIN_TEXT_NONE"],
    "PLAIN_TEXT_BOTH",
  ),
  matchInfoPanel: on,
  /** In milliseconds. */
  benchmarkDuration: between(2500, 240_000, 10_000),
  formatRegexIndentationWidth: oneOf([2, 4, 8], 2),
  /** In characters. */
  formatRegexMaxLineWidth: between(40, 160, 80),
  analyzeRedos: on,
  redosAnalysisMinimumSeverity: oneOf(["low", "medium", "high"], "low"),
});

/** What the user has chosen. One record for the whole application; the shell page owns it. */
export interface Settings extends DefaultRegexConfig, v.InferOutput<typeof settingsSchema> {
  /** When the user last changed something, in milliseconds since the epoch; 0 for never. */
  updatedAt: number;
}

export type TextExplanationMode = Settings["textExplanationMode"];

/** What holds until the user chooses otherwise. */
export const DEFAULT_SETTINGS: Omit<Settings, "updatedAt"> = {
  ...normalizeDefaultRegexConfig(),
  ...v.getFallbacks(settingsSchema),
};

/** Reads a copy of the settings that comes from outside; what it lacks stays as in `present`. */
export function readSettings(copy: object, present: Settings): Omit<Settings, "updatedAt"> {
  return {
    ...v.parse(settingsSchema, { ...present, ...copy }),
    ...normalizeDefaultRegexConfig(copy, { fallbackFlavor: present.defaultFlavor }),
  };
}
