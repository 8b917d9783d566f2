/*
 * Puts a toggle switch into the common setting field.
 */
import { ToggleSwitch } from "../../../ui/index.ts";
import { SettingField, type SettingFieldProps } from "./setting-field.tsx";

interface SettingSwitchFieldProps extends SettingFieldProps {
  checked: boolean;
  onCheckedChange: (checked: boolean) => void;
}

/** A setting that is on or off. */
export function SettingSwitchField({
  checked,
  onCheckedChange,
  ...field
}: SettingSwitchFieldProps) {
  // With nativeLabel, a press on the label reaches the switch; a field passes false unless told
  // otherwise.
  return (
    <SettingField nativeLabel {...field}>
      <ToggleSwitch checked={checked} disabled={field.disabled} onCheckedChange={onCheckedChange} />
    </SettingField>
  );
}
