/*
 * Renders the dialog sections for general behavior, the look of the site and the mode of saving.
 * Values come in through the props and changes leave through `updateSetting`, mostly by way of the
 * binders. The list of languages is built once when the module loads, while texts passed through
 * `t` are looked up at each rendering. Saving also reads from the store whether the user is signed
 * in.
 */
import { LANGUAGES, t } from "@sievelab/translations";
import { Monitor, Moon, Sun } from "lucide-react";
import { OFFERED_LANGUAGES } from "../../../page/index.ts";
import { useAppSelector } from "../../../store/index.ts";
import { SearchableSelect } from "../../../ui/index.ts";
import { SettingField } from "../fields/setting-field.tsx";
import { SettingSegmentedField } from "../fields/setting-segmented-field.tsx";
import { SettingSwitchField } from "../fields/setting-switch-field.tsx";
import { SettingsSection } from "../fields/settings-section.tsx";
import { bindChoice, bindSwitch } from "../settings-access.ts";
import type { SettingsSectionProps } from "./settings-section-props.ts";

/** The languages with their names in English and in themselves. */
const languageOptions = OFFERED_LANGUAGES.map((key) => {
  const { text, nativeName } = LANGUAGES[key];
  // Both names go into the label so that a search can match either one, as in "German / Deutsch".
  // When the two are equal the name appears once, as in "English".
  return { value: key as string, label: text === nativeName ? text : `${text} / ${nativeName}` };
});

/**
 * The shortcut setting is stored as a negative but shown as a positive, so it is inverted in both
 * directions: a stored `true` shows the switch off, and turning it on writes `false`. `bindSwitch`
 * would show it the wrong way round.
 */
export function BehaviorSettings({ id, title, ...access }: SettingsSectionProps) {
  const { settings, updateSetting } = access;
  // Bound here instead of being spread, because the parts go to different places: the value and
  // the handler to the inner select, the name to the field around it.
  const language = bindChoice(access, "language");
  return (
    <SettingsSection id={id} title={title}>
      <SettingSwitchField
        label={t("Warn before leaving with unsaved changes")}
        {...bindSwitch(access, "showWarningUnsavedProgress")}
      />
      <SettingSwitchField
        label={t("Confirm before deleting test strings or pipeline layers")}
        {...bindSwitch(access, "confirmTabDeletion")}
      />
      <SettingSwitchField
        name="disableKeyboardShortcuts"
        label={t("Enable application shortcuts")}
        checked={!settings.disableKeyboardShortcuts}
        onCheckedChange={(isOn) => updateSetting("disableKeyboardShortcuts", !isOn)}
      />
      <SettingField
        name="language"
        label={t("Language")}
        helpText={t("Language changes apply when you close this modal.")}
        searchTerms={languageOptions.map(({ label }) => label)}
      >
        <SearchableSelect
          aria-label={t("Language")}
          options={languageOptions}
          value={language.value}
          onValueChange={language.onValueChange}
          searchPlaceholder={t("Search languages")}
          emptyText={t("No languages found")}
        />
      </SettingField>
    </SettingsSection>
  );
}

/**
 * The theme "auto" is stored as such and not resolved to light or dark here; its label is
 * "System".
 */
export function AppearanceSettings({ id, title, ...access }: SettingsSectionProps) {
  return (
    <SettingsSection id={id} title={title}>
      <SettingSegmentedField
        label={t("Site theme")}
        items={[
          { value: "auto", label: t("System"), icon: Monitor },
          { value: "light", label: t("Light"), icon: Sun },
          { value: "dark", label: t("Dark"), icon: Moon },
        ]}
        {...bindChoice(access, "theme")}
      />
      <SettingSegmentedField
        label={t("Text scale")}
        helpText={t("Changes text throughout the sievelab interface.")}
        items={[
          { value: "small", label: t("Small") },
          { value: "medium", label: t("Medium") },
          { value: "large", label: t("Large") },
        ]}
        {...bindChoice(access, "textSize")}
      />
    </SettingsSection>
  );
}

/**
 * Signed-out users still see the stored mode, but cannot change it.
 */
export function SavingSettings({ id, title, ...access }: SettingsSectionProps) {
  // Selects just the boolean, so other changes to the user do not by themselves render this
  // section again.
  const signedIn = useAppSelector(({ user }) => user.signedIn);
  return (
    <SettingsSection id={id} title={title}>
      <SettingSegmentedField
        label={t("Save Mode")}
        helpText={t(
          "When signed in, this sets the mode for new workspaces, including “Save as new.” Existing workspace permissions stay unchanged.",
        )}
        disabled={!signedIn}
        items={[
          { value: "public", label: t("Public") },
          { value: "locked", label: t("Locked") },
          { value: "private", label: t("Private") },
        ]}
        {...bindChoice(access, "saveMode")}
      />
    </SettingsSection>
  );
}
