import { NumberField as NumberFieldPrimitive } from "@base-ui/react/number-field";
import { Minus, Plus } from "lucide-react";
import { useState } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./number-field.module.css";

interface NumberFieldProps {
  "aria-label"?: string;
  className?: string;
  /** Names of the two buttons. */
  decrementLabel: string;
  incrementLabel: string;
  disabled?: boolean;
  max?: number;
  min?: number;
  /** Hears a number when the user is done with it; an emptied field reports nothing. */
  onValueCommitted: (value: number) => void;
  /** Hears every number on the way there, and null of a field that is empty for now. */
  onValueEdited?: (value: number | null) => void;
  step?: number;
  unit?: "second" | "px";
  value: number;
}

/** Without groups of digits, a comma and a point both begin the fraction, in every language. */
function unifyDecimalSigns(input: HTMLInputElement): void {
  const { value, selectionStart } = input;
  const [, decimalSign = "."] = /1(.)5/.exec((1.5).toLocaleString(getLanguage())) ?? [];
  const unified = value.replace(/[.,]/g, decimalSign);
  if (unified === value) return;
  input.value = unified;
  input.setSelectionRange(selectionStart, selectionStart);
}

const getLanguage = () => document.documentElement.lang || undefined;

/** A number with a button for less and one for more. */
export function NumberField({
  "aria-label": label,
  className,
  decrementLabel,
  incrementLabel,
  disabled,
  max,
  min,
  onValueCommitted,
  onValueEdited,
  step = 1,
  unit,
  value,
}: NumberFieldProps) {
  // What the user is about to choose: a button that is held counts on from it.
  const [draft, setDraft] = useState<{ over: number; value: number | null } | null>(null);
  if (draft && draft.over !== value) setDraft(null);

  return (
    <NumberFieldPrimitive.Root
      disabled={disabled}
      max={max}
      min={min}
      step={step}
      value={draft ? draft.value : value}
      locale={getLanguage()}
      format={{
        // It reads only the separators that it writes: without them "1,000" would be 1.
        useGrouping: unit === undefined,
        ...(unit === "second" && { style: "unit", unit, unitDisplay: "narrow" }),
      }}
      onValueChange={(next) => {
        setDraft({ over: value, value: next });
        onValueEdited?.(next);
      }}
      onValueCommitted={(committed) => {
        if (committed === null) setDraft(null);
        else onValueCommitted(committed);
      }}
    >
      <NumberFieldPrimitive.Group className={joinClasses(styles.field, className)}>
        <NumberFieldPrimitive.Decrement className={styles.button} aria-label={decrementLabel}>
          <Minus />
        </NumberFieldPrimitive.Decrement>
        <NumberFieldPrimitive.Input
          className={styles.input}
          aria-label={label}
          onFocus={(event) => event.currentTarget.select()}
          onChange={({ currentTarget }) => {
            if (unit !== undefined) unifyDecimalSigns(currentTarget);
          }}
          onKeyDown={(event) => {
            if (event.key !== "Enter" && event.key !== "Escape") return;
            // A number that was typed counts once the field loses the focus, and Escape may close its dialog.
            event.currentTarget.blur();
            event.currentTarget.focus();
          }}
        />
        {unit === "px" && <span className={styles.unit}>px</span>}
        <NumberFieldPrimitive.Increment className={styles.button} aria-label={incrementLabel}>
          <Plus />
        </NumberFieldPrimitive.Increment>
      </NumberFieldPrimitive.Group>
    </NumberFieldPrimitive.Root>
  );
}
