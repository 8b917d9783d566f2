/*
 * Shows a tooltip for whatever the pointer hovers in an editor. Once mounted, the component
 * installs the state field of its store and the caller's extension in the editor; the extension
 * writes hovers into the store, and the component reads the active one back and renders its token
 * into the body of the page. A layout effect then measures the box and writes its place straight
 * to the element's style, so that following the pointer needs no new render.
 */
import { Compartment, type Extension, StateEffect } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { getCssVariable } from "../../../page/index.ts";
import { useEditorSelector } from "../use-editor-selector.ts";
import { BodyPortal } from "./body-portal.tsx";
import styles from "./editor-hover-tooltip.module.css";
import { createHoverStore, type HoverStore, isSameHoverToken } from "./hover-store.ts";
import { placeTooltip } from "./place-tooltip.ts";

interface EditorHoverTooltipProps<Token extends object> {
  cmInstance: EditorView;
  /** Gives content with a ground of its own, such as a `TooltipCard`. */
  renderTooltip: (token: Token) => ReactNode;
  /** Makes the tracker that fills the store, and what outlines the hovered thing; must be stable. */
  hoverExtension: (store: HoverStore<Token>) => Extension;
}

/** An editor has one hover tooltip: a new one takes the place of the one before. */
const hoverCompartment = new Compartment();

/** Explains what the pointer hovers in an editor. */
export function EditorHoverTooltip<Token extends object>({
  cmInstance: view,
  renderTooltip,
  hoverExtension,
}: EditorHoverTooltipProps<Token>) {
  // Kept for the life of the component: another store would bring another field and effect, and
  // the current hover would be lost.
  const [store] = useState(createHoverStore<Token>);
  useEffect(() => {
    const extension = [store.tooltipField, hoverExtension(store)];
    // The cleanup empties the compartment but leaves it in the configuration, and an empty array
    // still counts as present here. So the compartment is appended once and only reconfigured
    // after that.
    view.dispatch({
      effects: hoverCompartment.get(view.state)
        ? hoverCompartment.reconfigure(extension)
        : StateEffect.appendConfig.of(hoverCompartment.of(extension)),
    });
    return () => view.dispatch({ effects: hoverCompartment.reconfigure([]) });
  }, [view, store, hoverExtension]);

  const active = useEditorSelector(view, store.getActiveHoverToken, isSameHoverToken);
  const tooltip = useRef<HTMLDivElement>(null);
  const arrow = useRef<HTMLDivElement>(null);
  // Null until the pointer first moves; the arrow then aims at the middle of the target, at 400
  // for one from 390 to 410.
  const pointerX = useRef<number | null>(null);

  // A layout effect, so that the box is measured and placed before the browser paints it.
  useLayoutEffect(() => {
    const box = tooltip.current;
    if (!active || !box) return;
    // Its size stays the same while it follows the pointer.
    const { width, height } = box.getBoundingClientRect();
    const target = active.rect;

    function place() {
      const { side, left, top, arrowX } = placeTooltip({
        target,
        pointerX: pointerX.current ?? (target.left + target.right) / 2,
        width,
        height,
        windowWidth: window.innerWidth,
        windowHeight: window.innerHeight,
        sideMargin: Number(getCssVariable("--padding-medium")),
        footMargin: Number(getCssVariable("--padding-small")),
      });
      if (!box || !arrow.current) return;
      arrow.current.dataset.side = side;
      arrow.current.style.translate = `${arrowX}px`;
      box.style.translate = `${left}px ${top}px`;
      box.style.visibility = "visible";
    }

    place();
    let frame = 0;
    // Several moves within one frame lead to one placement, as each cancels the frame asked for
    // before.
    function followPointer() {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(place);
    }
    view.dom.addEventListener("mousemove", followPointer);
    return () => {
      view.dom.removeEventListener("mousemove", followPointer);
      cancelAnimationFrame(frame);
    };
  }, [active, view]);

  // Listens even while there is no tooltip, so that a new one can start out at the pointer.
  useEffect(() => {
    const remember = ({ clientX }: MouseEvent) => {
      pointerX.current = clientX;
    };
    view.dom.addEventListener("mousemove", remember);
    return () => view.dom.removeEventListener("mousemove", remember);
  }, [view]);

  if (!active) return null;
  return (
    <BodyPortal>
      <div ref={tooltip} className={styles.tooltip} role="tooltip" data-theme="dark">
        {renderTooltip(active.token)}
        <div ref={arrow} className={styles.arrow} />
      </div>
    </BodyPortal>
  );
}
