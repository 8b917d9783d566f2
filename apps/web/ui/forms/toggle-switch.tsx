/*
 * Draws a switch whose state the caller keeps: a press goes to `onCheckedChange`, and the switch
 * turns when `checked` comes back changed. The callback gets the new state alone, without the
 * primitive's further arguments.
 */
import { Switch } from "@base-ui/react/switch";
import { joinClasses } from "../class-names.ts";
import styles from "./toggle-switch.module.css";

interface ToggleSwitchProps {
  "aria-label"?: string;
  checked: boolean;
  className?: string;
  disabled?: boolean;
  onCheckedChange: (checked: boolean) => void;
}

/** On or off, with effect at once. */
export function ToggleSwitch({ className, onCheckedChange, ...rest }: ToggleSwitchProps) {
  return (
    <Switch.Root
      {...rest}
      className={joinClasses(styles.switch, className)}
      onCheckedChange={(isChecked) => onCheckedChange(isChecked)}
    >
      <Switch.Thumb className={styles.thumb} />
    </Switch.Root>
  );
}
