/*
 * Draws a chip with its text and, on request, a button to remove it. With a preview, the text
 * becomes the trigger of a popover that is drawn in a portal above the chip; without one, it is a
 * plain span that does not react to the pointer.
 */
import { Popover } from "@base-ui/react/popover";
import { t } from "@sievelab/translations";
import { X } from "lucide-react";
import type { ReactNode } from "react";
import { BaseButton } from "../buttons/base-button.ts";
import { PopoverSurface } from "../tooltips/popover-surface.tsx";
import styles from "./chip.module.css";

interface PreviewChipProps {
  /**
   * Names the preview's popup for screen readers as well.
   */
  text: string;
  /** Shows while the chip is hovered. */
  preview?: ReactNode;
  /**
   * Left out, there is no remove button. The chip stays until the caller stops rendering it.
   */
  onRemove?: () => void;
  /**
   * Stops both the preview from opening and the remove button from being pressed.
   */
  disabled?: boolean;
}

/** A small thing that was added to something, with a look at what it holds. */
export function PreviewChip({ text, preview, onRemove, disabled }: PreviewChipProps) {
  return (
    <span className={styles.chip}>
      {preview ? (
        <Popover.Root>
          <Popover.Trigger openOnHover disabled={disabled} className={styles.text}>
            {text}
          </Popover.Trigger>
          <Popover.Portal>
            <Popover.Positioner
              className={styles.preview}
              side="top"
              align="start"
              sideOffset={8}
              collisionPadding={8}
            >
              <Popover.Popup aria-label={text} data-theme="dark" render={<PopoverSurface />}>
                {preview}
              </Popover.Popup>
            </Popover.Positioner>
          </Popover.Portal>
        </Popover.Root>
      ) : (
        <span className={styles.text}>{text}</span>
      )}
      {onRemove && (
        <BaseButton
          className={styles.remove}
          aria-label={t("Remove")}
          disabled={disabled}
          onClick={onRemove}
        >
          <X />
        </BaseButton>
      )}
    </span>
  );
}
