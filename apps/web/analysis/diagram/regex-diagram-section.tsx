import { Dialog } from "@base-ui/react/dialog";
import { Workflow } from "lucide-react";
import { useEffect } from "react";
import { createDialogTool } from "../../frame/index.ts";
import { useNewFeatureIndicator } from "../../page/index.ts";
import { LazyPanel } from "../../ui/index.ts";

const loadDiagram = async () => (await import("./regex-diagram.tsx")).RegexDiagram;
const noProps = {};

/** The diagram within the details of the page. */
export function RegexDiagramSection() {
  const { markSeen } = useNewFeatureIndicator({ id: "regex-diagram" });
  useEffect(markSeen, [markSeen]);
  return <LazyPanel load={loadDiagram} componentProps={noProps} />;
}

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
