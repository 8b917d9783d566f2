import { Dialog } from "@base-ui/react/dialog";
import type { EditorView } from "@codemirror/view";
import type { RegexData } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { type RefObject, useContext, useId, useRef, useState } from "react";
import { type AssistantLauncher, AssistantLauncherContext } from "../../connections/index.ts";
import { ActiveRegexInput, FlavorSwitcher } from "../../editor/pattern/index.ts";
import { RegexExplanation } from "../../explanation/index.ts";
import { appEvents } from "../../page/index.ts";
import { useActiveRegex } from "../../store/index.ts";
import { DialogRoot, FullscreenDialogLayout, PanelHeading } from "../../ui/index.ts";
import { DiagramView } from "./diagram-view.tsx";
import { DiagramWorkspaceLayout } from "./diagram-workspace-layout.tsx";
import type { DiagramCamera } from "./use-diagram-camera.ts";
import styles from "./workspace.module.css";

/** The diagram of the active pattern: within a panel, or over the whole window with all that goes with it. */
export function RegexDiagram({ closeFullscreen }: { closeFullscreen?: () => void }) {
  const data = useActiveRegex();
  const camera = useRef<DiagramCamera | null>(null);
  const editor = useRef<EditorView>(null);
  const [isOpen, setIsOpen] = useState(false);
  const launcher = useContext(AssistantLauncherContext);

  // The assistant answers in the page beneath.
  const leavingLauncher: AssistantLauncher | null = launcher && {
    ...launcher,
    startConversation(start, origin) {
      if (closeFullscreen) closeFullscreen();
      else handleOpenChange(false);
      launcher.startConversation(start, origin);
    },
  };

  /** The first control is the delimiter, whose tooltip would cover the edge of the dialog. */
  function focusPattern(): boolean {
    // The notice that the dialog is loading gives its own focus back before.
    requestAnimationFrame(() => editor.current?.focus());
    return editor.current === null;
  }

  const workspace = (
    <FullscreenDialogLayout title={t("Regex Diagram")} initialFocus={focusPattern}>
      <DiagramWorkspaceLayout
        editor={data && <PatternPanel data={data} editor={editor} />}
        explanation={
          <AssistantLauncherContext value={leavingLauncher}>
            <RegexExplanation
              data={data}
              flavorName={data && <FlavorSwitcher flavor={data.flavor} />}
            />
          </AssistantLauncherContext>
        }
      >
        <DiagramView data={data} camera={camera} />
      </DiagramWorkspaceLayout>
    </FullscreenDialogLayout>
  );
  if (closeFullscreen) return workspace;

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

interface PatternPanelProps {
  data: RegexData;
  /** Gets the editor of the pattern. */
  editor: RefObject<EditorView | null>;
}

function PatternPanel({ data, editor }: PatternPanelProps) {
  const headingId = useId();
  return (
    <section className={styles.editor} aria-labelledby={headingId}>
      <PanelHeading id={headingId} text={t("Regular Expression")} />
      <ActiveRegexInput
        className={styles.input}
        data={data}
        onCreate={(view) => {
          editor.current = view;
        }}
      />
    </section>
  );
}
