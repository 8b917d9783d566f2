import type { Panel, ViewUpdate } from "@codemirror/view";
import type { ReactNode } from "react";
import { createPortal } from "react-dom";

/** Takes what a panel of an editor shows, or null when the panel is gone. */
export type PanelOutlet = (content: ReactNode) => void;

interface PanelContent {
  className?: string;
  render: () => ReactNode;
  /** Whether an update of the editor changes what is rendered. */
  needsRender: (update: ViewUpdate) => boolean;
  destroy?: () => void;
}

/** A panel of the editor whose content React draws, wherever the outlet puts the portal. */
export function createPortalPanel(
  outlet: PanelOutlet,
  { className = "", render, needsRender, destroy }: PanelContent,
): Panel {
  const dom = document.createElement("div");
  dom.className = className;
  const draw = () => outlet(createPortal(render(), dom));
  return {
    dom,
    mount: draw,
    update: (update) => {
      if (needsRender(update)) draw();
    },
    destroy() {
      outlet(null);
      destroy?.();
    },
  };
}
