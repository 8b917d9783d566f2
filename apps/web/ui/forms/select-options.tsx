/*
 * Draws the popup of a select from a list of options, in a portal and thus outside the place where
 * the select itself stands. It keeps no state of its own: what is open and what is chosen belong
 * to the primitive's Root, so it has to be rendered inside one.
 */
import { Select as SelectPrimitive } from "@base-ui/react/select";
import { Check } from "lucide-react";
import { Fragment } from "react";
import menuStyles from "../menus/menu.module.css";
import styles from "./select.module.css";
import type { SelectOption } from "./select-option.ts";

/** The list that a select opens; its options look like the entries of a menu. */
export function SelectOptions<Value>({ options }: { options: readonly SelectOption<Value>[] }) {
  // Labels serve as keys, so two options of one list must not share a label. An option with its
  // own `content` still hands `label` to the item, so typing finds it by that text and not by what
  // is drawn.
  return (
    <SelectPrimitive.Portal>
      <SelectPrimitive.Positioner
        className={menuStyles.positioner}
        align="start"
        alignItemWithTrigger={false}
        sideOffset={4}
        collisionPadding={12}
      >
        <SelectPrimitive.Popup className={menuStyles.popup}>
          <SelectPrimitive.List>
            {options.map(({ value, label, content = label, disabled, separatorBefore }) => (
              <Fragment key={label}>
                {separatorBefore && <SelectPrimitive.Separator className={menuStyles.separator} />}
                <SelectPrimitive.Item
                  className={menuStyles.item}
                  disabled={disabled}
                  label={label}
                  value={value}
                >
                  <SelectPrimitive.ItemText className={menuStyles.label}>
                    {content}
                  </SelectPrimitive.ItemText>
                  <SelectPrimitive.ItemIndicator className={styles.mark}>
                    <Check />
                  </SelectPrimitive.ItemIndicator>
                </SelectPrimitive.Item>
              </Fragment>
            ))}
          </SelectPrimitive.List>
        </SelectPrimitive.Popup>
      </SelectPrimitive.Positioner>
    </SelectPrimitive.Portal>
  );
}
