import type { Extension } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { showToast } from "../../page/index.ts";

/** Lets nobody copy a text, or drag it away, while `findObstacle` says why it is not what they want. */
export function createCopyGuard(findObstacle: () => string | null): Extension {
  const refuse = () => {
    const obstacle = findObstacle();
    if (obstacle !== null) showToast(obstacle, { type: "warning" });
    return obstacle !== null;
  };
  return EditorView.domEventHandlers({ copy: refuse, cut: refuse, dragstart: refuse });
}
