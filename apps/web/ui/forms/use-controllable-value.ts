import { useState } from "react";

interface ControllableValue {
  /** The caller's value; null or missing leaves the value to the control itself. */
  value?: string | null;
  defaultValue?: string;
  onValueChange?: (value: string) => void;
}

/** The text of an input that either its caller keeps or the input itself, and its setter. */
export function useControllableValue({
  defaultValue = "",
  onValueChange,
  value,
}: ControllableValue): [value: string, setValue: (value: string) => void] {
  const [ownValue, setOwnValue] = useState(defaultValue);
  function setValue(next: string) {
    if (value === null || value === undefined) setOwnValue(next);
    onValueChange?.(next);
  }
  return [value ?? ownValue, setValue];
}
