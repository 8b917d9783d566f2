/*
 * Declares the content of the settings dialog as data: groups hold sections, and sections hold
 * fields made by the helpers from `setting-fields.tsx`. Rendering and search both read these
 * records, so a field added here gets its row and becomes searchable with no further registration.
 * Labels and help are stored as text keys and go through `t` only when they are displayed or
 * searched, while option lists and extra search terms that need translated text are given as
 * functions. The table is built once, when the module loads, so the checks for a local upstream
 * made in it are not repeated later.
 */
import { LANGUAGES, type TextKey, t } from "@sievelab/translations";
import { FileInput, Monitor, Moon, Regex, SlidersHorizontal, Sun, TextSearch } from "lucide-react";
import { getLineEndingOptions } from "../../editor/text-editor/index.ts";
import { createDurationFormatter, getShownLanguages, isUpstreamLocal } from "../../page/index.ts";
import { COLOR_SCHEMES } from "../../store/index.ts";
import { CODE_LANGUAGES } from "../../tools/index.ts";
import type { IconComponent } from "../../ui/index.ts";
import { defaultRegexFields } from "./default-regex-fields.tsx";
import {
  choices,
  languageList,
  list,
  number,
  type SettingField,
  segments,
  switchBetween,
  toggle,
} from "./setting-fields.tsx";

/**
 * `SectionFields` renders one of these: the id goes on the section element, and the same id with
 * `-heading` added names its heading. `findSettings` returns copies that hold just the id, the
 * path of titles and the fields that match.
 */
export interface SettingsSection {
  /** The id of the element that shows it. */
  id: `settings-section-${string}`;
  /**
   * A key and not yet a translated text, so it has to pass through `t` before it is displayed. The
   * type also limits it to known texts.
   */
  title: TextKey;
  /**
   * An introduction under the heading, left out when absent. Search does not read it:
   * `getSearchText` looks at the help of the single fields, so a word that occurs only here finds
   * nothing.
   */
  helpText?: TextKey;
  /**
   * Rows appear in this order. A field's `name` serves as its React key and is compared with the
   * target the user is sent to, so the same name must not occur twice: two rows would then be
   * highlighted and compete for the scroll position and the focus.
   */
  fields: readonly SettingField[];
}

/**
 * In search results the group's `title` is joined with the section's, as in `General › Behavior`.
 * That path is part of the text a query is matched against, so a word from a title can bring up
 * all fields below it. `dialogTitle` takes no part in the search.
 */
interface SettingsGroup {
  title: TextKey;
  /** Names the dialog while the group is shown. */
  dialogTitle: TextKey;
  icon: IconComponent;
  /**
   * At least one section is required, so `sections[0]` exists. General keeps to this even without
   * its saving section, because that one is spread in last, after two that are always present.
   */
  sections: readonly [SettingsSection, ...SettingsSection[]];
}

/** Below this many milliseconds a time limit ends matches that only take their time. */
const SAFE_EXECUTION_TIME = 1000;

/** Languages have their names in English and in themselves. */
const getLanguages = () =>
  getShownLanguages().map((key) => {
    // `text` is the English name and `nativeName` the one in the language itself.
    const { text, nativeName } = LANGUAGES[key];
    // Equal names are written once. A language with `German` and `Deutsch` would read `German /
    // Deutsch`, while one with `English` twice reads just `English`. The stored value is the key,
    // so the label can change without touching saved settings.
    return { value: key, label: text === nativeName ? text : `${text} / ${nativeName}` };
  });

/**
 * Shared by the lists for the regex and the match colors, so both offer the same schemes. The
 * pairs are collected once at load. `as const` keeps each one a tuple of value and label; without
 * it, the type would be an array in which either position could be a value or a label.
 */
const getColorSchemes = choices(
  ...COLOR_SCHEMES.map(({ value, label }) => [value, label] as const),
);

/**
 * Kept apart from the table so that General can leave it out when the upstream is local. Search
 * walks the same table, so `saveMode` then cannot be found there either. Where the section is
 * present, `needsAccount` makes `SettingRow` disable the control until the user is signed in; the
 * row itself stays visible.
 */
const savingSection: SettingsSection = {
  id: "settings-section-interface-saving",
  title: "Saving & sharing",
  helpText:
    "Public: whoever has the link can open the workspace and save new versions. Locked: they can only open it. Private: only you can open it.",
  fields: [
    segments(
      "saveMode",
      "Save Mode",
      choices(["public", "Public"], ["locked", "Locked"], ["private", "Private"]),
      {
        helpText:
          "When signed in, this sets the mode for new workspaces and copies. Existing workspace permissions stay unchanged.",
        needsAccount: true,
      },
    ),
  ],
};

/** Everything that the dialog shows, in order. All texts are translated where they are shown. */
export const SETTINGS_NAVIGATION: readonly [SettingsGroup, ...SettingsGroup[]] = [
  {
    title: "General",
    dialogTitle: "General Settings",
    icon: SlidersHorizontal,
    sections: [
      {
        id: "settings-section-interface-general",
        title: "Behavior",
        fields: [
          toggle("showWarningUnsavedProgress", "Warn before leaving with unsaved changes"),
          toggle("confirmTabDeletion", "Confirm before deleting test strings or pipeline layers"),
          switchBetween("disableKeyboardShortcuts", "Enable application shortcuts", {
            on: false,
            off: true,
          }),
          languageList("language", "Language", getLanguages, {
            helpText: "Language changes apply when you close this modal.",
          }),
        ],
      },
      {
        id: "settings-section-interface-appearance",
        title: "Appearance",
        fields: [
          segments(
            "theme",
            "Site theme",
            choices(["auto", "System", Monitor], ["light", "Light", Sun], ["dark", "Dark", Moon]),
          ),
          {
            ...segments(
              "textSize",
              "Text scale",
              choices(["small", "Small"], ["medium", "Medium"], ["large", "Large"]),
              { helpText: "Changes text throughout the sievelab interface." },
            ),
            // Being written after the spread, this replaces any `getSearchTerms` that `segments`
            // may have supplied. The three sizes are therefore listed along with the additional
            // words `Font size` and `Zoom`. `getSearchText` calls the function for each search and
            // joins the terms to the label and help, so they are matched in their translated form.
            getSearchTerms: () => [t("Small"), t("Medium"), t("Large"), t("Font size"), t("Zoom")],
          },
        ],
      },
      // On one's own computer nobody else reads anything.
      ...(isUpstreamLocal() ? [] : [savingSection]),
    ],
  },
  {
    title: "Editor",
    dialogTitle: "Editor Settings",
    icon: Regex,
    sections: [
      {
        id: "settings-section-editor-display",
        title: "Appearance",
        fields: [
          toggle("wrapLines", "Wrap long lines"),
          toggle("displayWhitespace", "Visualize whitespace and other special characters"),
          toggle("matchInfoPanel", "Show match information panel"),
          toggle("regexAreaLineNumbers", "Show line numbers in regex"),
          toggle("testAreaLineNumbers", "Show line numbers in test string"),
          list("regexColorScheme", "Regex color scheme", getColorSchemes),
          list("matchColorScheme", "Match color scheme", getColorSchemes),
        ],
      },
      {
        id: "settings-section-editor-assistance",
        title: "Assistance",
        fields: [
          toggle("colorizeSyntax", "Highlight regex syntax"),
          toggle("editorTooltips", "Show token tooltips"),
          toggle("intellisenseEnabled", "Show autocomplete suggestions"),
          list(
            "textExplanationMode",
            "Text escape notation",
            choices(
              ["PLAIN_TEXT_BOTH", "Hexadecimal and octal"],
              ["PLAIN_TEXT_HEX", "Hexadecimal only"],
              ["PLAIN_TEXT_OCTAL", "Octal only"],
              ["PLAIN_TEXT_NONE", "None"],
            ),
            { helpText: "Choose which alternate notations to include in text explanations." },
          ),
        ],
      },
      {
        id: "settings-section-editor-defaults",
        title: "Defaults",
        helpText:
          "These settings apply only when opening a new editor. Permalinks and saved entries load their own data instead.",
        fields: [
          ...defaultRegexFields,
          list(
            "defaultFunction",
            "Default function",
            choices(
              ["MATCH", "Match"],
              ["SUBSTITUTION", "Substitution"],
              ["EXTRACTION", "Extraction"],
              ["UNIT_TESTS", "Unit Tests"],
            ),
          ),
        ],
      },
      {
        id: "settings-section-editor-output",
        title: "Conversion & output",
        fields: [
          segments(
            "regexFlavorConversion",
            "When switching regex flavors",
            choices(["ask", "Ask"], ["auto", "Auto"], ["never", "Never"]),
            { helpText: "Convert your pattern after a flavor switch." },
          ),
          segments(
            "regexConversionMode",
            "Regex conversion mode",
            choices(["loose", "Shorter pattern"], ["exact", "Closer matching"]),
            {
              helpText:
                "Shorter pattern keeps compact syntax and may change what matches. Closer matching prefers equivalent rewrites, which can make patterns longer. Both modes warn about known matching differences.",
            },
          ),
          switchBetween("copyExplanationStyle", "Include details in copied explanations", {
            on: "verbose",
            off: "concise",
          }),
          languageList(
            "defaultCodeGenLanguage",
            "Code generator language",
            () => [{ value: "", label: t("Automatic") }, ...CODE_LANGUAGES],
            { helpText: "Automatic uses the regular expression flavor selected in the editor." },
          ),
          number(
            "formatRegexMaxLineWidth",
            "Formatted regex line width (characters)",
            {
              min: 40,
              max: 160,
              step: 10,
              decrease: "Decrease formatted regex line width",
              increase: "Increase formatted regex line width",
            },
            { helpText: "Some indivisible constructs and comments can exceed this width." },
          ),
          segments("formatRegexIndentationWidth", "Formatted regex indentation (spaces)", () =>
            ([2, 4, 8] as const).map((width) => ({ value: width, label: String(width) })),
          ),
        ],
      },
    ],
  },
  {
    title: "Files & Input",
    dialogTitle: "Files & Input Settings",
    icon: FileInput,
    sections: [
      {
        id: "settings-section-editor-input",
        title: "Input & files",
        fields: [
          list("lineEnding", "Line endings", getLineEndingOptions, {
            helpText:
              "Sets the default format for input normalization. Auto preserves the original line endings.",
          }),
          toggle("defaultTabBehavior", "Use Tab to move between fields", {
            helpText:
              "When disabled, Tab inserts indentation in regex, substitution, and test inputs.",
          }),
          list(
            "fileLoadingMode",
            "File loading",
            choices(
              ["ask", "Ask every time"],
              ["automatic", "Extract text automatically"],
              ["binary", "Always load as binary"],
            ),
          ),
        ],
      },
    ],
  },
  {
    title: "Matching",
    dialogTitle: "Matching Settings",
    icon: TextSearch,
    sections: [
      {
        id: "settings-section-matching-analysis",
        title: "Analysis & safety",
        fields: [
          toggle("analyzeRedos", "Analyze regex for ReDoS", {
            helpText: isUpstreamLocal()
              ? "Runs static analysis in the editor and highlights risky tokens."
              : "Sends your pattern to the server for static analysis, and highlights risky tokens.",
          }),
          list(
            "redosAnalysisMinimumSeverity",
            "Minimum severity",
            choices(["low", "Low"], ["medium", "Medium"], ["high", "High"]),
          ),
        ],
      },
      {
        id: "settings-section-matching-execution",
        title: "Execution & results",
        fields: [
          toggle("calculateRegexSteps", "Calculate matching steps", {
            helpText:
              "Disable this to improve performance for very large expressions. Available for PCRE (PHP).",
          }),
          toggle("nonParticipatingGroups", "Include non-participating groups in results"),
          {
            ...number(
              "maxExecutionTime",
              "Maximum execution time",
              {
                inSeconds: true,
                min: 0.05,
                max: 100,
                step: 0.05,
                decrease: "Decrease maximum execution time",
                increase: "Increase maximum execution time",
              },
              {
                // The setting is compared in milliseconds, although the bounds above are given in
                // seconds. A limit of 0.05 seconds arrives as 50 and one of 0.95 as 950, and both
                // warn; exactly 1000 does not, as the comparison is strict. `SettingRow` displays
                // a returned text as a warning in place of the help. With null it falls back to
                // `helpText`, which this field lacks, so the row has no help at all. While the
                // warning applies, its words are searchable too.
                getWarning: ({ maxExecutionTime }) =>
                  maxExecutionTime < SAFE_EXECUTION_TIME
                    ? t(
                        "Execution limits below {1} can interrupt valid matches.",
                        createDurationFormatter()(SAFE_EXECUTION_TIME),
                      )
                    : null,
              },
            ),
            // Lets a search for `Timeout` reach this field, whose label does not contain the word.
            // As with the text scale, it has to follow the spread to take effect.
            getSearchTerms: () => [t("Timeout")],
          },
        ],
      },
      {
        id: "settings-section-matching-automation",
        title: "Automation & benchmarks",
        fields: [
          toggle("autoRunUnitTests", "Automatically run unit tests"),
          toggle("autoRunTextPipeline", "Run pipeline automatically"),
          number("benchmarkDuration", "Benchmark duration", {
            inSeconds: true,
            min: 2.5,
            max: 240,
            step: 0.5,
            decrease: "Decrease benchmark duration",
            increase: "Increase benchmark duration",
          }),
        ],
      },
    ],
  },
];
