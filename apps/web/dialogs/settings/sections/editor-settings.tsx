/*
 * Renders three sections of the settings dialog: the look of the editor, its help while typing,
 * and the form of what it produces. The sections hold no state of their own. `bindSwitch` and
 * `bindChoice` turn the key of a setting into the name, the current value and the change handler
 * of a field, which are spread into it. A change goes out through `updateSetting`, and the control
 * shows it when new `settings` come back as props. Where a control does not hold the stored value
 * in a form that a binder can pass on, or the control sits inside a field, the wiring is written
 * out.
 */
import { t } from "@sievelab/translations";
import { COLOR_SCHEMES } from "../../../store/index.ts";
import { NumberField, SearchableSelect } from "../../../ui/index.ts";
import { SettingField } from "../fields/setting-field.tsx";
import { SettingSegmentedField } from "../fields/setting-segmented-field.tsx";
import { SettingSelectField } from "../fields/setting-select-field.tsx";
import { SettingSwitchField } from "../fields/setting-switch-field.tsx";
import { SettingsSection } from "../fields/settings-section.tsx";
import { bindChoice, bindSwitch } from "../settings-access.ts";
import { CODE_LANGUAGES } from "./code-languages.ts";
import type { SettingsSectionProps } from "./settings-section-props.ts";

/** The widths of one step of indentation, in blanks. */
const FORMAT_INDENTATION_WIDTHS = [2, 4, 8] as const;

/**
 * Taking `id` and `title` off the props leaves `settings` and `updateSetting` in `access`, which
 * is the shape that the binders expect. The two color scheme lists offer the same options but
 * write to separate keys, `regexColorScheme` and `matchColorScheme`.
 */
export function EditorAppearanceSettings({ id, title, ...access }: SettingsSectionProps) {
  // Labels are translated during rendering, so they follow the language in use at that time. The
  // `value` stays as it is, because it is what gets stored.
  const colorSchemes = COLOR_SCHEMES.map(({ value, label }) => ({ value, label: t(label) }));
  return (
    <SettingsSection id={id} title={title}>
      <SettingSwitchField label={t("Wrap long lines")} {...bindSwitch(access, "wrapLines")} />
      <SettingSwitchField
        label={t("Visualize whitespace and other special characters")}
        {...bindSwitch(access, "displayWhitespace")}
      />
      <SettingSwitchField
        label={t("Show match information panel")}
        {...bindSwitch(access, "matchInfoPanel")}
      />
      <SettingSwitchField
        label={t("Show line numbers in regex")}
        {...bindSwitch(access, "regexAreaLineNumbers")}
      />
      <SettingSwitchField
        label={t("Show line numbers in test string")}
        {...bindSwitch(access, "testAreaLineNumbers")}
      />
      <SettingSelectField
        label={t("Regex color scheme")}
        options={colorSchemes}
        {...bindChoice(access, "regexColorScheme")}
      />
      <SettingSelectField
        label={t("Match color scheme")}
        options={colorSchemes}
        {...bindChoice(access, "matchColorScheme")}
      />
    </SettingsSection>
  );
}

/**
 * `bindSwitch` accepts just the keys of boolean settings. The escape notation has four values and
 * therefore goes through `bindChoice`: picking "Octal only" calls
 * `updateSetting("textExplanationMode", "PLAIN_TEXT_OCTAL")`. These values are stored, so renaming
 * one here would leave settings saved earlier without a matching option.
 */
export function AssistanceSettings({ id, title, ...access }: SettingsSectionProps) {
  return (
    <SettingsSection id={id} title={title}>
      <SettingSwitchField
        label={t("Highlight regex syntax")}
        {...bindSwitch(access, "colorizeSyntax")}
      />
      <SettingSwitchField
        label={t("Show token tooltips")}
        {...bindSwitch(access, "editorTooltips")}
      />
      <SettingSwitchField
        label={t("Show autocomplete suggestions")}
        {...bindSwitch(access, "intellisenseEnabled")}
      />
      <SettingSelectField
        label={t("Text escape notation")}
        helpText={t("Choose which alternate notations to include in text explanations.")}
        options={[
          { value: "PLAIN_TEXT_BOTH", label: t("Hexadecimal and octal") },
          { value: "PLAIN_TEXT_HEX", label: t("Hexadecimal only") },
          { value: "PLAIN_TEXT_OCTAL", label: t("Octal only") },
          { value: "PLAIN_TEXT_NONE", label: t("None") },
        ]}
        {...bindChoice(access, "textExplanationMode")}
      />
    </SettingsSection>
  );
}

/**
 * The switch for copied explanations maps a boolean to a text: on writes "verbose", off writes
 * "concise", and a stored value other than "verbose" shows as off. The indentation choices keep
 * numbers as values and use `String(width)` for the label alone, so picking "4" stores the number
 * 4.
 */
export function OutputSettings({ id, title, ...access }: SettingsSectionProps) {
  // Three fields below are wired by hand and need these two directly; the rest hand the whole
  // `access` to `bindChoice`.
  const { settings, updateSetting } = access;
  // A field wired by hand must be given its `name` explicitly, since no binder supplies it. The
  // line width is stored in the unit it is shown in, so the committed number is passed on without
  // conversion, unlike the time limits in the matching settings.
  return (
    <SettingsSection id={id} title={title}>
      <SettingSegmentedField
        label={t("When switching regex flavors")}
        helpText={t("Convert your pattern after a flavor switch.")}
        items={[
          { value: "ask", label: t("Ask") },
          { value: "auto", label: t("Auto") },
          { value: "never", label: t("Never") },
        ]}
        {...bindChoice(access, "regexFlavorConversion")}
      />
      <SettingSegmentedField
        label={t("Regex conversion mode")}
        helpText={t(
          "Shorter pattern keeps compact syntax and may change what matches. Closer matching prefers equivalent rewrites, which can make patterns longer. Both modes warn about known matching differences.",
        )}
        items={[
          { value: "loose", label: t("Shorter pattern") },
          { value: "exact", label: t("Closer matching") },
        ]}
        {...bindChoice(access, "regexConversionMode")}
      />
      <SettingSwitchField
        name="copyExplanationStyle"
        label={t("Include details in copied explanations")}
        checked={settings.copyExplanationStyle === "verbose"}
        onCheckedChange={(isOn) =>
          updateSetting("copyExplanationStyle", isOn ? "verbose" : "concise")
        }
      />
      <SettingField
        name="defaultCodeGenLanguage"
        label={t("Code generator language")}
        helpText={t("Automatic uses the regular expression flavor selected in the editor.")}
        searchTerms={CODE_LANGUAGES.map(({ label }) => label)}
      >
        <SearchableSelect
          aria-label={t("Code generator language")}
          options={[{ value: "", label: t("Automatic") }, ...CODE_LANGUAGES]}
          value={settings.defaultCodeGenLanguage}
          onValueChange={(language) => updateSetting("defaultCodeGenLanguage", language)}
          searchPlaceholder={t("Search languages")}
          emptyText={t("No languages found")}
        />
      </SettingField>
      <SettingField
        name="formatRegexMaxLineWidth"
        label={t("Formatted regex line width (characters)")}
        helpText={t("Some indivisible constructs and comments can exceed this width.")}
      >
        <NumberField
          min={40}
          max={160}
          step={10}
          value={settings.formatRegexMaxLineWidth}
          onValueCommitted={(width) => updateSetting("formatRegexMaxLineWidth", width)}
          decrementLabel={t("Decrease formatted regex line width")}
          incrementLabel={t("Increase formatted regex line width")}
        />
      </SettingField>
      <SettingSegmentedField
        label={t("Formatted regex indentation (spaces)")}
        items={FORMAT_INDENTATION_WIDTHS.map((width) => ({ value: width, label: String(width) }))}
        {...bindChoice(access, "formatRegexIndentationWidth")}
      />
    </SettingsSection>
  );
}
