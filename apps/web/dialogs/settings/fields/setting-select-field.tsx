import { Select, type SelectOption } from "../../../ui/index.ts";
import { SettingField, type SettingFieldProps } from "./setting-field.tsx";

interface SettingSelectFieldProps<Value> extends SettingFieldProps {
  options: readonly SelectOption<Value>[];
  value: Value;
  onValueChange: (value: Value) => void;
}

/** A setting that is one of several in a list; the search finds it by any of them. */
export function SettingSelectField<Value>({
  options,
  value,
  onValueChange,
  ...field
}: SettingSelectFieldProps<Value>) {
  return (
    <SettingField searchTerms={options.map(({ label }) => label)} {...field}>
      <Select
        aria-label={field.label}
        disabled={field.disabled}
        options={options}
        value={value}
        onValueChange={onValueChange}
      />
    </SettingField>
  );
}
