/*
 * Renders a box inside its own label, within a field that ties the two together, and reports each
 * tick as a plain boolean.
 */
import { Checkbox as CheckboxPrimitive } from "@base-ui/react/checkbox";
import { Field } from "@base-ui/react/field";
import { Check } from "lucide-react";
import type { ReactNode } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./checkbox.module.css";

interface CheckboxProps {
  /**
   * Makes the box controlled: the caller must store what `onCheckedChange` reports and pass it
   * back, or the tick does not move. Left out, the box keeps its own state.
   */
  checked?: boolean;
  /** The label, which can be pressed too. */
  children: ReactNode;
  className?: string;
  /**
   * Goes to the field, from which the box takes it.
   */
  disabled?: boolean;
  onCheckedChange?: (checked: boolean) => void;
  value?: string;
}

/** A box to tick, and what it means. */
export function Checkbox({
  checked,
  children,
  className,
  disabled,
  onCheckedChange,
  value,
}: CheckboxProps) {
  return (
    <Field.Root disabled={disabled} className={joinClasses(styles.field, className)}>
      <Field.Label className={styles.label}>
        <CheckboxPrimitive.Root
          className={styles.box}
          checked={checked}
          value={value}
          onCheckedChange={(isChecked) => onCheckedChange?.(isChecked)}
        >
          <CheckboxPrimitive.Indicator className={styles.mark}>
            <Check />
          </CheckboxPrimitive.Indicator>
        </CheckboxPrimitive.Root>
        {children}
      </Field.Label>
    </Field.Root>
  );
}
