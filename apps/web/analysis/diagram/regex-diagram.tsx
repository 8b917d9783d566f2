import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import { useRef, useState } from "react";
import { FlavorSwitcher } from "../../editor/pattern/index.ts";
import { RegexExplanation } from "../../explanation/index.ts";
import { appEvents } from "../../page/index.ts";
import { useActiveRegex } from "../../store/index.ts";
import { DialogRoot, FullscreenDialogLayout } from "../../ui/index.ts";
import { DiagramRegexInput } from "./diagram-regex-input.tsx";
import { DiagramView } from "./diagram-view.tsx";
import { DiagramWorkspaceLayout } from "./diagram-workspace-layout.tsx";
import type { DiagramCamera } from "./use-diagram-camera.ts";

/** The diagram of the active pattern: within a panel, or over the whole window with all that goes with it. */
export function RegexDiagram({ fullscreen = false }: { fullscreen?: boolean }) {
  const data = useActiveRegex();
  const camera = useRef<DiagramCamera | null>(null);
  const [isOpen, setIsOpen] = useState(false);

  const workspace = (
    <FullscreenDialogLayout title={t("Regex Diagram")}>
      <DiagramWorkspaceLayout
        editor={data && <DiagramRegexInput data={data} />}
        explanation={
          <RegexExplanation
            data={data}
            flavorName={data && <FlavorSwitcher flavor={data.flavor} />}
          />
        }
      >
        <DiagramView data={data} camera={camera} />
      </DiagramWorkspaceLayout>
    </FullscreenDialogLayout>
  );
  if (fullscreen) return workspace;

  function handleOpenChange(open: boolean): void {
    appEvents.emit("flush:state");
    setIsOpen(open);
  }
  return (
    <DialogRoot open={isOpen} onOpenChange={handleOpenChange}>
      {/* One view at a time moves the camera. */}
      {!isOpen && (
        <DiagramView data={data} camera={camera} onFullscreen={() => handleOpenChange(true)} />
      )}
      <Dialog.Portal>{workspace}</Dialog.Portal>
    </DialogRoot>
  );
}
