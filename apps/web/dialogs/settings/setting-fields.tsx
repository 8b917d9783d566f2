import { type TextKey, t } from "@sievelab/translations";
import type { ReactNode } from "react";
import type { Settings } from "../../store/index.ts";
import {
  type IconComponent,
  NumberField,
  SearchableSelect,
  SegmentedControl,
  Select,
  type SelectOption,
  ToggleSwitch,
} from "../../ui/index.ts";

/** The key of a setting that the user can change. */
export type SettingName = Exclude<keyof Settings, "updatedAt">;

/** What the fields of the dialog read and write. A written value shows once the store has it. */
export interface SettingsAccess {
  settings: Settings;
  updateSetting: <Name extends SettingName>(name: Name, value: Settings[Name]) => void;
}

/** What a control needs to know of its field. */
export interface ControlProps extends SettingsAccess {
  label: string;
  disabled: boolean;
  /** The id of the help text, if there is one. */
  helpId: string | undefined;
}

interface FieldDetails {
  /** Says more beneath the control. */
  helpText?: TextKey;
  /** A translated text that takes the place of the help text while it has something to say. */
  getWarning?: (settings: Settings) => string | null;
  /** Can be changed only by who is signed in. */
  needsAccount?: true;
}

/** A setting as the dialog shows it. Texts are in English, and translated where they are shown. */
export interface SettingField extends FieldDetails {
  name: SettingName;
  label: TextKey;
  /** A press on the label reaches the control; not for one that would open a list. */
  hasNativeLabel?: true;
  /** Words by which the search finds the field, beside its label and help text. */
  getSearchTerms?: (settings: Settings) => readonly string[];
  renderControl: (props: ControlProps) => ReactNode;
}

/** The names of the settings that hold such a value. */
type SettingOf<Value> = {
  [Name in SettingName]: Settings[Name] extends Value ? Name : never;
}[SettingName];

interface Choice<Value> extends SelectOption<Value> {
  icon?: IconComponent;
}

/** The values of a setting; what is made is translated. */
type GetChoices<Name extends SettingName> = () => readonly Choice<Settings[Name]>[];

/** Makes choices of pairs of a value and its name in English. */
export function choices<const Value extends string>(
  ...pairs: readonly (readonly [value: Value, name: TextKey, icon?: IconComponent])[]
): () => Choice<Value>[] {
  return () => pairs.map(([value, name, icon]) => ({ value, label: t(name), icon }));
}

/** A setting that is on or off; `values` are those of the two, for one that is no plain yes or no. */
export function switchBetween<Name extends SettingName>(
  name: Name,
  label: TextKey,
  values: { on: Settings[Name]; off: Settings[Name] },
  details?: FieldDetails,
): SettingField {
  return {
    name,
    label,
    ...details,
    hasNativeLabel: true,
    renderControl: ({ settings, updateSetting, disabled }) => (
      <ToggleSwitch
        checked={settings[name] === values.on}
        disabled={disabled}
        onCheckedChange={(isOn) => updateSetting(name, isOn ? values.on : values.off)}
      />
    ),
  };
}

export function toggle(
  name: SettingOf<boolean>,
  label: TextKey,
  details?: FieldDetails,
): SettingField {
  return switchBetween(name, label, { on: true, off: false }, details);
}

interface ChoiceProps<Value> {
  options: readonly Choice<Value>[];
  value: Value;
  onValueChange: (value: Value) => void;
}

function choiceField<Name extends SettingName>(
  name: Name,
  label: TextKey,
  getChoices: GetChoices<Name>,
  details: FieldDetails | undefined,
  renderChoice: (choice: ChoiceProps<Settings[Name]>, field: ControlProps) => ReactNode,
): SettingField {
  return {
    name,
    label,
    ...details,
    getSearchTerms: () => getChoices().map((choice) => choice.label),
    renderControl: (field) =>
      renderChoice(
        {
          options: getChoices(),
          value: field.settings[name],
          onValueChange: (value) => field.updateSetting(name, value),
        },
        field,
      ),
  };
}

/** A setting that is one of a few, all of them in sight. */
export function segments<Name extends SettingOf<string | number>>(
  name: Name,
  label: TextKey,
  getChoices: GetChoices<Name>,
  details?: FieldDetails,
): SettingField {
  return choiceField(
    name,
    label,
    getChoices,
    details,
    ({ options, ...choice }, { label, helpId, disabled }) => (
      <SegmentedControl
        aria-label={label}
        aria-describedby={helpId}
        disabled={disabled}
        items={options}
        {...choice}
      />
    ),
  );
}

/** A setting that is one of several in a list. */
export function list<Name extends SettingName>(
  name: Name,
  label: TextKey,
  getChoices: GetChoices<Name>,
  details?: FieldDetails,
): SettingField {
  return choiceField(name, label, getChoices, details, (choice, { label }) => (
    <Select aria-label={label} {...choice} />
  ));
}

/** A setting that is one of so many languages that one searches for it. */
export function languageList<Name extends SettingName>(
  name: Name,
  label: TextKey,
  getChoices: GetChoices<Name>,
  details?: FieldDetails,
): SettingField {
  return choiceField(name, label, getChoices, details, (choice, { label }) => (
    <SearchableSelect
      aria-label={label}
      searchPlaceholder={t("Search languages")}
      emptyText={t("No languages found")}
      {...choice}
    />
  ));
}

interface NumberRange {
  min: number;
  max: number;
  step: number;
  /** The bounds are in seconds, and the setting is in milliseconds. */
  inSeconds?: true;
  /** The names of the two buttons. */
  decrease: TextKey;
  increase: TextKey;
}

export function number(
  name: SettingOf<number>,
  label: TextKey,
  { decrease, increase, inSeconds, ...range }: NumberRange,
  details?: FieldDetails,
): SettingField {
  const scale = inSeconds ? 1000 : 1;
  return {
    name,
    label,
    ...details,
    renderControl: ({ settings, updateSetting, label }) => (
      <NumberField
        {...range}
        aria-label={label}
        unit={inSeconds && "second"}
        decrementLabel={t(decrease)}
        incrementLabel={t(increase)}
        value={settings[name] / scale}
        onValueCommitted={(value) => updateSetting(name, Math.round(value * scale))}
      />
    ),
  };
}
