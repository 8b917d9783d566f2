/*
 * Offers to publish the workspace to the library or, when it is there already, to view and perhaps
 * edit its entry. Publishing and editing share openDialog, which asks for a sign-in and then opens
 * the same dialog. The obstacle from usePublishingObstacle both disables the publish button and
 * explains in its tooltip why.
 */
import { type TextKey, t } from "@sievelab/translations";
import { Pencil, Upload } from "lucide-react";
import { usePanelLayout } from "../../frame/index.ts";
import { publishDialogHandle } from "../../library/index.ts";
import { appEvents, trackEvent } from "../../page/index.ts";
import {
  getRegexRequiredMessage,
  refetchWorkspace,
  useActiveRegexDetails,
  useAppDispatch,
  useAppSelector,
  useSessionActions,
} from "../../store/index.ts";
import { selectPipelineRunnable } from "../../store/pipeline/index.ts";
import { NavButton, NavLink, pageIcons } from "../../ui/index.ts";

/** Why the workspace cannot be published as it is; "" when it can. */
function usePublishingObstacle(): string {
  const isPipeline = useAppSelector(({ workspace }) => workspace.editorMode === "text-pipeline");
  // Asked for in regex modes too, because hooks must run in the same order on each render. The
  // mode only picks which of the two answers counts.
  const isRunnable = useAppSelector(selectPipelineRunnable);
  const details = useActiveRegexDetails();
  const pipelineObstacle: TextKey | null = isRunnable
    ? null
    : "Add at least one layer and complete each enabled layer before publishing.";
  const obstacle = isPipeline ? pipelineObstacle : getRegexRequiredMessage(details);
  return obstacle === null ? "" : t(obstacle);
}

/** Brings the workspace into the library, or leads to its entry there. */
export function LibraryEntries() {
  const obstacle = usePublishingObstacle();
  const dispatch = useAppDispatch();
  const { isLibraryEntry, isEditable, fragment, version } = useAppSelector(
    ({ workspace }) => workspace.permalinkDetails,
  );
  const signedIn = useAppSelector(({ user }) => user.signedIn);
  const { signIn } = useSessionActions();
  const { closeDrawer } = usePanelLayout().left;

  function openDialog(): void {
    // Goes out first, so that listeners can hand in their state before the dialog opens.
    appEvents.emit("flush:state");
    closeDrawer();
    // The callback waits for signIn, so neither the event nor the dialog comes before that. The
    // drawer is closed in either case.
    void signIn(() => {
      // Its texts may have been changed in another tab, or by somebody else: the dialog takes them in.
      if (isLibraryEntry) refetchWorkspace(dispatch, { fragment, version }).catch(() => {});
      // The refetch is not awaited and its failure is dropped, so the dialog opens at once with
      // what the store holds and takes in newer texts if they arrive.
      const operation = isLibraryEntry ? "update" : "submit";
      trackEvent("library.submission_opened", { operation });
      publishDialogHandle.open(null);
    });
  }

  // The obstacle plays no part for an existing entry. Editing needs a sign-in and the right to
  // edit, while the link to the entry is there for everyone.
  if (isLibraryEntry) {
    return (
      <>
        {signedIn && isEditable && (
          <NavButton icon={<Pencil />} aria-haspopup="dialog" onClick={openDialog}>
            {t("Edit Library Entry")}
          </NavButton>
        )}
        <NavLink to={`/library/${fragment}`} icon={<pageIcons.library />}>
          {t("View Library Entry")}
        </NavLink>
      </>
    );
  }
  return (
    <NavButton
      icon={<Upload />}
      aria-haspopup="dialog"
      disabled={obstacle !== ""}
      disabledTooltip={obstacle}
      onClick={openDialog}
    >
      {t("Publish to Library")}
    </NavButton>
  );
}
