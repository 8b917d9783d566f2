import { Popover } from "@base-ui/react/popover";
import { t } from "@sievelab/translations";
import { X } from "lucide-react";
import { type ReactElement, type ReactNode, useRef } from "react";
import { IconButton } from "../buttons/icon-button.tsx";
import { joinClasses } from "../class-names.ts";
import styles from "./info-popover.module.css";
import { PopoverSurface } from "./popover-surface.tsx";
import { Tooltip } from "./tooltip.tsx";

interface InfoPopoverProps {
  title: string;
  /** Opens the popover when it is pressed. */
  trigger: ReactElement;
  /** Explains the trigger. */
  tooltip?: string;
  align?: "start" | "center" | "end";
  side?: "top" | "right" | "bottom" | "left";
  /** Where in the window it may begin, in pixels: what stands above stays in sight. */
  top?: number;
  className?: string;
  /** False for a trigger that is no button. */
  nativeButton?: boolean;
  onOpenChange?: (open: boolean) => void;
  children: ReactNode;
}

/** To the edges of the window, in pixels. */
const MARGIN = 12;
/** To the trigger. */
const GAP = 4;

const escapeKey = { osx: { key: "Escape" }, fallback: { key: "Escape" } };

const controls =
  ":is(a[href], button, input, textarea, [tabindex]):not(:disabled, [tabindex='-1'], [aria-disabled='true'])";

/** What the user has opened it for: its first control, or all of it where it begins with a text. */
function findStart(popup: HTMLElement | null): HTMLElement | null {
  const content = popup?.children[1];
  if (!content || content.matches("p")) return popup;
  return content.querySelector<HTMLElement>(controls) ?? popup;
}

/** More to read or to choose, under a heading of its own beside what it belongs to. */
export function InfoPopover({
  title,
  trigger,
  tooltip,
  align = "start",
  side = "top",
  top = 0,
  className,
  nativeButton,
  onOpenChange,
  children,
}: InfoPopoverProps) {
  const popup = useRef<HTMLDivElement>(null);
  const anchor = useRef<HTMLButtonElement>(null);
  const popoverTrigger = (
    <Popover.Trigger ref={anchor} nativeButton={nativeButton} render={trigger} />
  );
  return (
    <Popover.Root onOpenChange={(isOpen) => onOpenChange?.(isOpen)}>
      {tooltip ? (
        <Tooltip text={tooltip} multiline textAlign="left">
          {popoverTrigger}
        </Tooltip>
      ) : (
        popoverTrigger
      )}
      <Popover.Portal>
        <Popover.Positioner
          className={styles.positioner}
          align={align}
          side={side}
          sideOffset={({ side: shownSide }) =>
            shownSide === "bottom"
              ? Math.max(GAP, top - anchor.current!.getBoundingClientRect().bottom)
              : GAP
          }
          collisionPadding={{
            top: Math.max(top, MARGIN),
            right: MARGIN,
            bottom: MARGIN,
            left: MARGIN,
          }}
          // Rather slides along its trigger than to move over it.
          collisionAvoidance={{ align: "shift" }}
        >
          <Popover.Popup
            ref={popup}
            initialFocus={() => findStart(popup.current)}
            className={joinClasses(styles.popup, className)}
            render={<PopoverSurface />}
          >
            <header className={styles.header}>
              <Popover.Title className={styles.title}>{title}</Popover.Title>
              <Popover.Close
                render={
                  <IconButton variant="ghost" icon={X} tooltip={t("Close")} shortcut={escapeKey} />
                }
              />
            </header>
            {children}
          </Popover.Popup>
        </Popover.Positioner>
      </Popover.Portal>
    </Popover.Root>
  );
}
