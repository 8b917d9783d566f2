import { Tooltip as TooltipPrimitive } from "@base-ui/react/tooltip";
import {
  createContext,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useContext,
  useId,
  useRef,
} from "react";
import { joinClasses } from "../class-names.ts";
import type { ShortcutChords } from "./key-names.ts";
import { ShortcutKeys } from "./shortcut-keys.tsx";
import styles from "./tooltip.module.css";

/** Closes or removes one tooltip from outside. */
export type TooltipActions = RefObject<TooltipPrimitive.Root.Actions | null>;

/**
 * Lets a part of the page draw its tooltips elsewhere, such as in a window of their own: the element
 * that the function returns gets the popup's properties and children. Null draws them in the page.
 */
export const TooltipPortalContext = createContext<
  ((actions: TooltipActions) => ReactElement) | null
>(null);

/** Everything within shares one delay: while one tooltip shows, its neighbours open at once. */
export function TooltipProvider({ children }: { children: ReactNode }) {
  return <TooltipPrimitive.Provider delay={200}>{children}</TooltipPrimitive.Provider>;
}

export interface TooltipProps {
  /** The trigger; it must pass its properties and its reference on to an element. */
  children: ReactElement<{ children?: ReactNode; "aria-label"?: string }>;
  /** What the tooltip says; the trigger's own children when left out. */
  text?: ReactNode;
  direction?: "top" | "right" | "bottom" | "left";
  shortcut?: ShortcutChords;
  /** For the text inside the popup. */
  className?: string;
  disabled?: boolean;
  /** Takes opening and closing over from the tooltip. */
  open?: boolean;
  /** Keeps line breaks and wraps; otherwise the text is cut at the end of its one line. */
  multiline?: boolean;
  textAlign?: "left";
  /** Opens only while the trigger, or the element referred to, cuts off its content. */
  onlyOnOverflow?: true | RefObject<HTMLElement | null>;
}

function isOverflowing(element: Element | null | undefined): boolean {
  if (!element) return false;
  return element.scrollWidth > element.clientWidth || element.scrollHeight > element.clientHeight;
}

/** Names or explains its trigger while that is hovered or has the focus. */
export function Tooltip({
  children,
  text = children.props.children,
  direction = "top",
  shortcut,
  className,
  disabled,
  open,
  multiline = false,
  textAlign,
  onlyOnOverflow,
}: TooltipProps) {
  const actions: TooltipActions = useRef(null);
  const renderPopup = useContext(TooltipPortalContext);
  const textId = useId();
  // What only repeats the trigger's name would be read out twice.
  const isName = text === children.props["aria-label"] || text === children.props.children;

  function handleOpenChange(isOpen: boolean, details: TooltipPrimitive.Root.ChangeEventDetails) {
    // The same press still closes the dialog behind, or reaches the editor.
    if (details.reason === "escape-key") details.allowPropagation();
    if (isOpen && onlyOnOverflow) {
      const element = onlyOnOverflow === true ? details.trigger : onlyOnOverflow.current;
      if (!isOverflowing(element)) details.cancel();
    }
  }

  return (
    <TooltipPrimitive.Root
      actionsRef={actions}
      disabled={disabled}
      open={open}
      disableHoverablePopup
      onOpenChange={handleOpenChange}
    >
      <TooltipPrimitive.Trigger
        render={children}
        aria-describedby={isName || onlyOnOverflow ? undefined : textId}
      />
      <TooltipPrimitive.Portal>
        <TooltipPrimitive.Positioner
          className={styles.positioner}
          side={direction}
          sideOffset={8}
          collisionPadding={8}
          arrowPadding={8}
        >
          <TooltipPrimitive.Popup
            className={styles.popup}
            data-theme="dark"
            data-multiline={multiline || undefined}
            data-align={textAlign}
            render={renderPopup?.(actions)}
          >
            {!renderPopup && <TooltipPrimitive.Arrow className={styles.arrow} />}
            <span id={textId} className={joinClasses(styles.text, className)}>
              {text}
            </span>
            {shortcut && (
              <kbd className={styles.shortcut}>
                <ShortcutKeys shortcut={shortcut} />
              </kbd>
            )}
          </TooltipPrimitive.Popup>
        </TooltipPrimitive.Positioner>
      </TooltipPrimitive.Portal>
    </TooltipPrimitive.Root>
  );
}
