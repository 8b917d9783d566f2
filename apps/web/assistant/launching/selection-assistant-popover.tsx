/*
 * Waits until a selection has rested, then shows the assistant's actions in a popover beside it.
 * Each new target restarts the wait. The popover stays tied to the target it was shown for, so it
 * closes as soon as the selection becomes another one. Its position is measured once, when it
 * appears.
 */
import { Popover } from "@base-ui/react/popover";
import type { EditorView } from "@codemirror/view";
import { useContext, useEffect, useState } from "react";
import { AssistantLauncherContext } from "../../connections/index.ts";
import type { SelectionTarget } from "../../editor/text-editor/index.ts";
import { SelectionAssistantActions } from "./selection-assistant-actions.tsx";
import styles from "./selection-assistant-popover.module.css";

/** How long a selection rests before something is offered, in milliseconds. */
const RESTING_TIME = 400;

/** The place on the screen where a selection begins, or where it comes into view. */
function getSelectionAnchor({ view, range }: SelectionTarget): DOMRect | null {
  const scroller = view.scrollDOM.getBoundingClientRect();
  // On a zoomed or shifted page the visible part may begin below the top of the editor, so the
  // lower of the two edges counts.
  const top = Math.max(scroller.top, window.visualViewport?.offsetTop ?? 0);
  // Slightly inside the left edge and half a line down, so that the point falls within the first
  // visible line.
  const corner = { x: scroller.left + 2, y: top + view.defaultLineHeight / 2 };
  const firstVisible = view.posAtCoords(corner) ?? range.from;
  // Keeps the place within the selection. For a selection of 100–500, a first visible position of
  // 50 gives 100, 300 gives 300 and 700 gives 500.
  const place = view.coordsAtPos(Math.min(Math.max(firstVisible, range.from), range.to));
  return place && new DOMRect(place.left, place.top, 0, place.bottom - place.top);
}

/** Offers beside a selected text to ask the assistant about it. */
export function SelectionAssistantPopover({ target }: { target: SelectionTarget | null }) {
  const launcher = useContext(AssistantLauncherContext);
  const [shown, setShown] = useState<{ target: SelectionTarget; anchor: DOMRect } | null>(null);
  useEffect(() => {
    if (!target || !launcher) return;
    const timer = setTimeout(() => {
      // Focus is checked after the wait, as it may have left the editor meanwhile.
      const anchor = target.view.hasFocus ? getSelectionAnchor(target) : null;
      if (anchor) setShown({ target, anchor });
    }, RESTING_TIME);
    const close = () => setShown(null);
    window.addEventListener("blur", close);
    return () => {
      clearTimeout(timer);
      window.removeEventListener("blur", close);
    };
  }, [target, launcher]);

  // `shown` may still hold an earlier target. The popover is then closed through `open` below and
  // not by this return.
  if (!launcher || !shown) return null;
  const view: EditorView = shown.target.view;
  const { anchor } = shown;
  return (
    <Popover.Root
      open={shown.target === target}
      onOpenChange={(isOpen) => {
        if (!isOpen) setShown(null);
      }}
    >
      <Popover.Portal>
        <Popover.Positioner
          className={styles.positioner}
          anchor={{ getBoundingClientRect: () => anchor }}
          side="top"
          align="start"
          sideOffset={8}
          collisionPadding={8}
        >
          <Popover.Popup className={styles.popup} initialFocus={false} finalFocus={false}>
            <SelectionAssistantActions
              view={view}
              launcher={launcher}
              onDone={() => setShown(null)}
            />
          </Popover.Popup>
        </Popover.Positioner>
      </Popover.Portal>
    </Popover.Root>
  );
}
