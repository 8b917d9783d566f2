import type { Settings } from "../../store/index.ts";

/** The key of a setting that the user can change. */
export type SettingName = Exclude<keyof Settings, "updatedAt">;

/** What the fields of the dialog read and write. A written value shows once the store has it. */
export interface SettingsAccess {
  settings: Settings;
  updateSetting: <Name extends SettingName>(name: Name, value: Settings[Name]) => void;
}

type SwitchName = {
  [Name in SettingName]: Settings[Name] extends boolean ? Name : never;
}[SettingName];

/** The properties of a switch that turns a setting on and off. */
export function bindSwitch({ settings, updateSetting }: SettingsAccess, name: SwitchName) {
  return {
    name,
    checked: settings[name],
    onCheckedChange: (isOn: boolean) => updateSetting(name, isOn),
  };
}

/** The properties of a control that chooses the value of a setting. */
export function bindChoice<Name extends SettingName>(
  { settings, updateSetting }: SettingsAccess,
  name: Name,
) {
  return {
    name,
    value: settings[name],
    onValueChange: (value: Settings[Name]) => updateSetting(name, value),
  };
}
