/*
 * Renders the dialog section on how text enters the editors: line endings, the Tab key and the
 * loading of files. Each field is tied to one setting by a binder, which supplies its value and
 * sends changes to `updateSetting`.
 */
import { t } from "@sievelab/translations";
import { getLineEndingOptions } from "../../../editor/text-editor/index.ts";
import { SettingSelectField } from "../fields/setting-select-field.tsx";
import { SettingSwitchField } from "../fields/setting-switch-field.tsx";
import { SettingsSection } from "../fields/settings-section.tsx";
import { bindChoice, bindSwitch } from "../settings-access.ts";
import type { SettingsSectionProps } from "./settings-section-props.ts";

/**
 * The Tab setting is true when Tab moves the focus and false when it indents, so it needs no
 * inversion. The options for line endings come ready from the text editor and are used as they
 * are, without a call to `t` here.
 */
export function InputSettings({ id, title, ...access }: SettingsSectionProps) {
  return (
    <SettingsSection id={id} title={title}>
      <SettingSelectField
        label={t("Line endings")}
        helpText={t(
          "Sets the default format for input normalization. Auto preserves the original line endings.",
        )}
        options={getLineEndingOptions()}
        {...bindChoice(access, "lineEnding")}
      />
      <SettingSwitchField
        label={t("Use Tab to move between fields")}
        helpText={t(
          "When disabled, Tab inserts indentation in regex, substitution, and test inputs.",
        )}
        {...bindSwitch(access, "defaultTabBehavior")}
      />
      <SettingSelectField
        label={t("File loading")}
        options={[
          { value: "ask", label: t("Ask every time") },
          { value: "automatic", label: t("Extract text automatically") },
          { value: "binary", label: t("Always load as binary") },
        ]}
        {...bindChoice(access, "fileLoadingMode")}
      />
    </SettingsSection>
  );
}
