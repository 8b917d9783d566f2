import { Toggle } from "@base-ui/react/toggle";
import { ToggleGroup } from "@base-ui/react/toggle-group";
import { type CSSProperties, useState } from "react";
import { joinClasses } from "../class-names.ts";
import type { IconComponent } from "../icons/icon.ts";
import styles from "./segmented-control.module.css";

interface SegmentedControlItem<Value extends string | number> {
  value: Value;
  label?: string;
  icon?: IconComponent;
  ariaLabel?: string;
  /** For the style sheet of whoever shows the control. */
  tone?: string;
}

interface SegmentedControlProps<Value extends string | number> {
  "aria-describedby"?: string;
  "aria-label"?: string;
  className?: string;
  disabled?: boolean;
  items: readonly SegmentedControlItem<Value>[];
  onValueChange: (value: Value) => void;
  size?: "medium" | "small";
  /** Segments of one width, or each as wide as its label. */
  sizing?: "equal" | "content";
  value?: Value | null;
}

/** One of a few, all of them in sight. */
export function SegmentedControl<Value extends string | number>({
  className,
  disabled,
  items,
  onValueChange,
  size = "medium",
  sizing = "equal",
  value,
  ...rest
}: SegmentedControlProps<Value>) {
  // Only what the user does is animated, not the first drawing nor a change from outside.
  const [hasInteracted, setHasInteracted] = useState(false);

  function handleChange([chosen]: string[]) {
    // Nothing is left when the chosen segment was pressed again; a choice cannot be taken back.
    const item = items.find((candidate) => String(candidate.value) === chosen);
    if (!item) return;
    setHasInteracted(true);
    onValueChange(item.value);
  }

  const style = { "--toggle-count": items.length } as CSSProperties;
  return (
    <ToggleGroup
      {...rest}
      className={joinClasses(styles.control, className)}
      style={style}
      data-size={size}
      data-sizing={sizing}
      data-interacted={hasInteracted}
      disabled={disabled}
      value={value === null || value === undefined ? [] : [String(value)]}
      onValueChange={handleChange}
    >
      {items.map(({ value: itemValue, label, icon: Icon, ariaLabel, tone }) => (
        <Toggle
          key={itemValue}
          className={styles.segment}
          value={String(itemValue)}
          aria-label={ariaLabel}
          data-tone={tone}
        >
          {Icon && <Icon aria-hidden />}
          {label && <span className={styles.label}>{label}</span>}
        </Toggle>
      ))}
    </ToggleGroup>
  );
}
