/*
 * Offers the actions for the whole pipeline in one menu: copy the final output, run or cancel, ask
 * the assistant, clear, and go to settings or help. The hook that runs the pipeline is used here,
 * so the entries for running and cancelling act on the same runner. Clearing goes through a dialog
 * first, and then flushes, cancels and resets in that order.
 */
import { Menu } from "@base-ui/react/menu";
import { t } from "@sievelab/translations";
import { BookOpenText, Ellipsis, Play, Settings, Sparkles, Square, Trash2 } from "lucide-react";
import { useContext, useState } from "react";
import { AssistantLauncherContext, settingsDialogHandle } from "../../connections/index.ts";
import { OutsideLink } from "../../frame/index.ts";
import { appEvents, FEATURE_HELP_LINKS } from "../../page/index.ts";
import { ShortcutHint, shortcuts } from "../../shortcuts/index.ts";
import { useAppDispatch } from "../../store/index.ts";
import { pipelineReset } from "../../store/pipeline/index.ts";
import {
  AlertDialogRoot,
  IconButton,
  MenuItem,
  MenuPopup,
  MenuSeparator,
  PortalConfirmDialogPopup,
} from "../../ui/index.ts";
import { CopyFinalOutput } from "../output/layer-copy-menu.tsx";
import { usePipelineRunner } from "./use-pipeline-runner.ts";

/** What can be done with the whole pipeline, which runs while the button is in the page. */
export function PipelineActionsMenu() {
  const dispatch = useAppDispatch();
  // The hook belongs to this component, and so does the runner's life: if the menu button is taken
  // out of the page, the pipeline no longer runs by itself.
  const { isRunning, runPipeline, cancelPipeline } = usePipelineRunner();
  const [isClearing, setIsClearing] = useState(false);
  // The entry under the pointer stays what it was when the run ends.
  const [canCancel, setCanCancel] = useState(false);
  // Set while drawing, so that React draws again with the new value at once; the check of
  // `canCancel` keeps this from repeating. It only ever turns the entry to "Cancel". The way back
  // is the next opening of the menu, which takes over the state of that moment.
  if (isRunning && !canCancel) setCanCancel(true);
  // Without a launcher in the context the entry for the assistant is left out.
  const launcher = useContext(AssistantLauncherContext);

  function clear() {
    // Typing that is still on its way would come after.
    appEvents.emit("flush:state");
    // Comes after the flush, because an edit that arrives with it can start a run of its own,
    // which has to be ended as well.
    cancelPipeline();
    dispatch(pipelineReset());
  }

  // The dialog stands beside the menu and not in it, so it can stay open when a click on the entry
  // has closed the menu.
  return (
    <>
      <Menu.Root onOpenChange={(isOpen) => isOpen && setCanCancel(isRunning)}>
        <Menu.Trigger
          render={<IconButton variant="ghost" icon={Ellipsis} tooltip={t("Pipeline actions")} />}
        />
        <MenuPopup align="end">
          <CopyFinalOutput />
          {canCancel ? (
            <MenuItem icon={Square} variant="danger" onClick={cancelPipeline}>
              {t("Cancel pipeline")}
            </MenuItem>
          ) : (
            <MenuItem
              icon={Play}
              endAdornment={<ShortcutHint shortcut={shortcuts.runTextPipeline} />}
              onClick={runPipeline}
            >
              {t("Run pipeline")}
            </MenuItem>
          )}
          {launcher && (
            <MenuItem
              icon={Sparkles}
              onClick={() => launcher.startConversation({}, "pipeline-menu")}
            >
              {t("Refine with AI")}
            </MenuItem>
          )}
          <MenuItem icon={Trash2} variant="danger" onClick={() => setIsClearing(true)}>
            {t("Clear pipeline")}
          </MenuItem>
          <MenuSeparator />
          <MenuItem
            icon={Settings}
            onClick={() => settingsDialogHandle.openWithPayload("autoRunTextPipeline")}
          >
            {t("Edit Settings")}
          </MenuItem>
          <OutsideLink
            icon={BookOpenText}
            to={FEATURE_HELP_LINKS.pipeline.docs}
            topic="text-pipeline"
          >
            {t("Documentation")}
          </OutsideLink>
        </MenuPopup>
      </Menu.Root>
      <AlertDialogRoot open={isClearing} onOpenChange={setIsClearing}>
        <PortalConfirmDialogPopup
          title={t("Clear pipeline?")}
          confirmText={t("Clear pipeline")}
          isDanger
          closeOnConfirm
          onConfirmClick={clear}
        >
          {t("This removes all layers and their contents. This cannot be undone.")}
        </PortalConfirmDialogPopup>
      </AlertDialogRoot>
    </>
  );
}
