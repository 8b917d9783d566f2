import type { ReactNode } from "react";

/** One option of any select. */
export interface SelectOption<Value = string> {
  /** No object: the trigger would show it in place of the label. */
  value: Value;
  /** Shown in the trigger, and what typing and searching go by. */
  label: string;
  /** Shown in the list in place of the label. */
  content?: ReactNode;
  disabled?: boolean;
  /** Draws a line above the option. */
  separatorBefore?: boolean;
}
