import { useState } from "react";

interface ControllableValue {
  /** The caller's value; without one it is left to the control itself. */
  value?: string;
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
    if (value === undefined) setOwnValue(next);
    onValueChange?.(next);
  }
  return [value ?? ownValue, setValue];
}
