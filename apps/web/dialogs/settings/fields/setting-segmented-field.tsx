/*
 * Joins a segmented control to the common setting field and lets the search find the setting by
 * the label of any of its items.
 */
import { useId } from "react";
import { SegmentedControl, type SegmentedControlItem } from "../../../ui/index.ts";
import { SettingField, type SettingFieldProps } from "./setting-field.tsx";

interface SettingSegmentedFieldProps<Value extends string | number> extends SettingFieldProps {
  items: readonly (SegmentedControlItem<Value> & { label: string })[];
  value: Value;
  onValueChange: (value: Value) => void;
}

/** A setting that is one of a few, all of them in sight. */
export function SettingSegmentedField<Value extends string | number>({
  items,
  value,
  onValueChange,
  searchTerms = [],
  ...field
}: SettingSegmentedFieldProps<Value>) {
  // Shared by the help text and the control that it describes. The control refers to it only if
  // there is a help text, as the field draws no description otherwise.
  const helpId = useId();
  return (
    <SettingField
      searchTerms={[...searchTerms, ...items.map(({ label }) => label)]}
      helpId={helpId}
      {...field}
    >
      <SegmentedControl
        aria-label={field.label}
        aria-describedby={field.helpText ? helpId : undefined}
        disabled={field.disabled}
        items={items}
        value={value}
        onValueChange={onValueChange}
      />
    </SettingField>
  );
}
