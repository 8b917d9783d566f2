/*
 * Offers the diagram in two places: as a section within the page's details, and as a tool with a
 * dialog of its own. Both load the same component through one dynamic import.
 */
import { Dialog } from "@base-ui/react/dialog";
import { Workflow } from "lucide-react";
import { useEffect } from "react";
import { createDialogTool } from "../../frame/index.ts";
import { useNewFeatureIndicator } from "../../page/index.ts";
import { createLazyPanel } from "../../ui/index.ts";

const loadDiagram = async () => (await import("./regex-diagram.tsx")).RegexDiagram;
const RegexDiagram = createLazyPanel(loadDiagram);

/** The diagram within the details of the page. */
export function RegexDiagramSection() {
  const { markSeen } = useNewFeatureIndicator({ id: "regex-diagram" });
  useEffect(markSeen, [markSeen]);
  return <RegexDiagram />;
}

/**
 * Created outside any component, so that the popup's closeFullscreen can close the very dialog
 * that the tool opens.
 */
const fullscreenHandle = Dialog.createHandle<{ closeFullscreen?: () => void }>();

/** Opens the diagram over the whole window. */
export const regexDiagramTool = createDialogTool({
  capability: "regex-diagram",
  icon: Workflow,
  label: "Diagram",
  newFeature: "regex-diagram",
  handle: fullscreenHandle,
  popupProps: { closeFullscreen: () => fullscreenHandle.close() },
  loadPopup: loadDiagram,
});
