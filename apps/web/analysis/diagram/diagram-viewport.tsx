/*
 * Shows a finished drawing in a focusable area, with a toolbar beside it. The camera hook moves
 * and scales the drawing and supplies the pointer handler, while the selected token lives in the
 * store, shared with the explanation. A click turns a node's data-diagram-id into a selected
 * token; the token's bounds then come back from drawing.targets and go to both the camera and the
 * canvas. The keys act only while the drawing area itself has the focus.
 */
import { t } from "@sievelab/translations";
import { Expand, Maximize, ZoomIn, ZoomOut } from "lucide-react";
import { type MouseEvent, type RefObject, useRef, useState } from "react";
import { shortcuts, useShortcuts } from "../../shortcuts/index.ts";
import { useSelectedRegexToken } from "../../store/index.ts";
import { IconButton } from "../../ui/index.ts";
import styles from "./diagram.module.css";
import { DiagramCanvas } from "./diagram-canvas.tsx";
import { DiagramSaveMenu } from "./diagram-export.tsx";
import type { DiagramDrawing } from "./node-geometry.ts";
import { type DiagramCamera, useDiagramCamera } from "./use-diagram-camera.ts";

/** How far an arrow key moves the drawing, in px. */
const PAN_STEP = 48;

interface DiagramViewportProps {
  drawing: DiagramDrawing;
  /**
   * Belongs to the caller, so it outlives this component, which goes away while the pattern has an
   * error.
   */
  camera: RefObject<DiagramCamera | null>;
  /**
   * Without it the toolbar has no fullscreen button.
   */
  onFullscreen?: () => void;
  /** Brings the explanation into view, whose entry the selected node shares. */
  onRevealExplanation: () => void;
}

/** The drawing, to be moved, scaled and selected in. */
export function DiagramViewport({
  drawing,
  camera,
  onFullscreen,
  onRevealExplanation,
}: DiagramViewportProps) {
  // Shared by the canvas, which receives it, and the save menu, which reads the drawing through
  // it.
  const drawingRef = useRef<SVGGElement>(null);
  const [hasFocus, setHasFocus] = useState(false);
  const { selectedTokenId, selectToken } = useSelectedRegexToken();
  // Null both without a selection and when the selected token has no place in the drawing. The id
  // is compared with null because 0 would count as false.
  const bounds = (selectedTokenId !== null && drawing.targets.get(selectedTokenId)) || null;
  const view = useDiagramCamera(camera, drawing, { tokenId: selectedTokenId, bounds });

  // The click may land on a shape or text inside a node, so the nearest ancestor with an id
  // counts. A click beside all nodes clears the selection.
  function handleClick({ target }: MouseEvent) {
    const node = target instanceof Element ? target.closest("[data-diagram-id]") : null;
    const id = node ? Number(node.getAttribute("data-diagram-id")) : null;
    // Several tokens can have one place, such as the letters of a word.
    if (id === null || (bounds && drawing.targets.get(id) === bounds)) {
      selectToken?.(null);
      return;
    }
    selectToken?.(id);
    // Runs only when something is selected, not when the selection is cleared.
    onRevealExplanation();
  }

  // The shortcuts below are built once, with no dependencies. They read the view through this ref
  // when a key is pressed; using view directly would keep them on the first render's camera.
  const latestView = useRef(view);
  latestView.current = view;
  useShortcuts(
    () => {
      const bind = (
        shortcut: keyof typeof shortcuts,
        description: string,
        handler: () => void,
      ) => ({
        shortcut: shortcuts[shortcut],
        description,
        group: "graph" as const,
        handler,
      });
      // The offsets move the drawing, not the window: the left arrow shifts it 48 to the right and
      // so uncovers what lies to the left.
      const pan = (x: number, y: number) => () => latestView.current.pan(x, y);
      const zoomIn = () => latestView.current.zoomIn();
      return [
        bind("diagramZoomIn", t("Zoom in the diagram"), zoomIn),
        bind("diagramZoomInEqual", t("Zoom in the diagram"), zoomIn),
        bind("diagramZoomOut", t("Zoom out the diagram"), () => latestView.current.zoomOut()),
        bind("diagramFit", t("Fit the diagram"), () => latestView.current.fit()),
        bind("leftArrow", t("Pan the diagram left"), pan(PAN_STEP, 0)),
        bind("rightArrow", t("Pan the diagram right"), pan(-PAN_STEP, 0)),
        bind("upArrow", t("Pan the diagram up"), pan(0, PAN_STEP)),
        bind("downArrow", t("Pan the diagram down"), pan(0, -PAN_STEP)),
      ];
    },
    [],
    { enabled: hasFocus },
  );
  // Registered apart from the other keys, because it is enabled only while there is a selection to
  // clear. Without one, Escape is left to other handlers.
  useShortcuts(
    () => [
      {
        shortcut: shortcuts.escape,
        description: t("Clear diagram selection"),
        group: "graph",
        handler: () => selectToken?.(null),
        allowDuplicateShortcut: true,
      },
    ],
    [selectToken],
    { enabled: hasFocus && selectedTokenId !== null },
  );

  // The toolbar lies outside the focusable area, so moving the focus to one of its buttons turns
  // the shortcuts off.
  return (
    <div className={styles.view}>
      {/* biome-ignore lint/a11y/useSemanticElements: a section cannot take the focus */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: by keyboard one selects in the explanation */}
      <div
        ref={view.viewport}
        className={styles.viewport}
        role="region"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys move the drawing
        tabIndex={0}
        aria-label={t(
          "Regex diagram. Drag to pan, scroll to zoom. Use arrow keys to pan, plus and minus to zoom, and zero to fit.",
        )}
        onFocus={() => setHasFocus(true)}
        onBlur={() => setHasFocus(false)}
        onPointerDown={view.onPointerDown}
        onClick={handleClick}
      >
        <DiagramCanvas drawing={drawing} selection={bounds} drawingRef={drawingRef} />
      </div>
      <div className={styles.controls} role="toolbar" aria-label={t("Diagram controls")}>
        <IconButton variant="ghost" icon={ZoomOut} tooltip={t("Zoom out")} onClick={view.zoomOut} />
        <button type="button" aria-label={t("Reset zoom")} onClick={view.reset}>
          <span ref={view.zoomLabel}>100%</span>
        </button>
        <IconButton variant="ghost" icon={ZoomIn} tooltip={t("Zoom in")} onClick={view.zoomIn} />
        <IconButton variant="ghost" icon={Maximize} tooltip={t("Fit diagram")} onClick={view.fit} />
        <DiagramSaveMenu drawing={drawingRef} />
        {onFullscreen && (
          <IconButton
            variant="ghost"
            icon={Expand}
            tooltip={t("Fullscreen")}
            onClick={onFullscreen}
          />
        )}
      </div>
    </div>
  );
}
