import { Select as SelectPrimitive } from "@base-ui/react/select";
import type { ReactNode } from "react";
import type { SelectOption } from "./select-option.ts";
import { SelectOptions } from "./select-options.tsx";
import { SelectTrigger, type SelectTriggerLook } from "./select-trigger.tsx";

interface SelectProps<Value> extends SelectTriggerLook {
  disabled?: boolean;
  id?: string;
  name?: string;
  onValueChange: (value: Value) => void;
  onOpenChange?: (open: boolean) => void;
  onOpenChangeComplete?: (open: boolean) => void;
  options: readonly SelectOption<Value>[];
  placeholder?: string;
  /** Shows the chosen value in the trigger in place of its label. */
  renderValue?: (value: Value) => ReactNode;
  required?: boolean;
  value?: Value | null;
}

/** One choice out of a list that opens below. */
export function Select<Value>({
  "aria-label": label,
  className,
  color,
  variant,
  onValueChange,
  onOpenChange,
  options,
  placeholder,
  renderValue,
  value = null,
  ...rest
}: SelectProps<Value>) {
  return (
    <SelectPrimitive.Root<Value | null>
      // With other options the same list would choose by itself what it began with.
      key={options.map((option) => option.value).join()}
      {...rest}
      items={options}
      value={value}
      onValueChange={(chosen) => {
        if (chosen !== null) onValueChange(chosen);
      }}
      onOpenChange={(isOpen) => onOpenChange?.(isOpen)}
    >
      <SelectPrimitive.Trigger
        render={<SelectTrigger {...{ "aria-label": label, className, color, variant }} />}
      >
        <SelectPrimitive.Value placeholder={placeholder}>
          {renderValue &&
            ((chosen: Value | null) => (chosen === null ? placeholder : renderValue(chosen)))}
        </SelectPrimitive.Value>
      </SelectPrimitive.Trigger>
      <SelectOptions options={options} />
    </SelectPrimitive.Root>
  );
}

interface MultiSelectProps<Value> {
  "aria-label"?: string;
  className?: string;
  disabled?: boolean;
  id?: string;
  name?: string;
  onValueChange: (values: Value[]) => void;
  options: readonly SelectOption<Value>[];
  /** Shows the chosen values in the trigger in place of their labels. */
  renderValue?: (values: Value[]) => ReactNode;
  required?: boolean;
  value: Value[];
}

/** Any number of choices out of a list, which stays open for the next one. */
export function MultiSelect<Value>({
  "aria-label": label,
  className,
  onValueChange,
  options,
  renderValue,
  ...rest
}: MultiSelectProps<Value>) {
  return (
    <SelectPrimitive.Root<Value, true>
      {...rest}
      multiple
      items={options}
      onValueChange={(values) => onValueChange(values)}
    >
      <SelectPrimitive.Trigger render={<SelectTrigger aria-label={label} className={className} />}>
        <SelectPrimitive.Value>{renderValue}</SelectPrimitive.Value>
      </SelectPrimitive.Trigger>
      <SelectOptions options={options} />
    </SelectPrimitive.Root>
  );
}
