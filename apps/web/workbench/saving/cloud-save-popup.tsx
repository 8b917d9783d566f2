/*
 * Follows one save to the server in a dialog, from the wait to its end. CloudSavePopup listens to
 * the outcome: a saved workspace moves the page to its address and shows its links, and a failure
 * shows its reason with ways to go on. A conflict closes the dialog and asks where to save
 * instead. Until a workspace is saved, navigation to another page closes the dialog, and a result
 * that comes after that is ignored.
 */
import { Dialog } from "@base-ui/react/dialog";
import { type TextKey, t } from "@sievelab/translations";
import { Lock } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { PersonalDetailsFields, usePersonalDetails } from "../../account/index.ts";
import { getDesktopEditor } from "../../bridge/index.ts";
import { SettingsDialogTrigger } from "../../connections/index.ts";
import { isUpstreamLocal, showToast } from "../../page/index.ts";
import {
  getErrorStatus,
  getSaveErrorMessage,
  getWorkspaceTitle,
  useAppSelector,
  useAppStore,
  useSessionActions,
} from "../../store/index.ts";
import {
  Button,
  DialogBody,
  DialogFooter,
  DialogHeader,
  DialogPopup,
  EmptyState,
  FormFieldGroup,
  Spinner,
  useBusyDialog,
} from "../../ui/index.ts";
import { ClaimWorkspaceSection } from "./claim-workspace-section.tsx";
import styles from "./cloud-save-popup.module.css";
import {
  agreeToReaders,
  askWhereToSave,
  type CloudSaveProgress,
  cloudSaveDialogHandle,
} from "./save-commands.ts";
import { SaveResultLinks } from "./save-result-links.tsx";
import { findNewerVersion, type SavedWorkspaceResult } from "./send-workspace.ts";

const close = () => cloudSaveDialogHandle.close();

/**
 * An explicit undefined also gives the default text, which SavedWorkspace relies on when there is
 * nothing to cancel.
 */
function CloseButton({ text = t("Close"), disabled }: { text?: string; disabled?: boolean }) {
  return <Dialog.Close disabled={disabled} render={<Button text={text} />} />;
}

/** Where the saved workspace is found, and what its owner can note about it. */
function SavedWorkspace({ title, result }: { title: string; result: SavedWorkspaceResult }) {
  const workspace = useAppSelector((state) => state.workspace);
  const signedIn = useAppSelector(({ user }) => user.signedIn);
  const details = usePersonalDetails(result.permalinkFragment, {
    title: getWorkspaceTitle(workspace) ?? "",
    tags: workspace.permalinkDetails.tags,
  });
  const { fields, isChanged, isSaving } = details;
  useBusyDialog(isSaving);
  // Starts with what the save reported and turns true after a claim, which replaces the offer with
  // the fields for title and tags without a new save.
  const [isInAccount, setIsInAccount] = useState(result.savedToAccount);
  // What the store knows of the owner changes several times while an account takes the workspace in.
  const hasFields = signedIn && isInAccount && result.permalinkVersionDeleteCode !== null;

  async function save(): Promise<void> {
    // The fields can call this as well as the button, and the button's disabled state does not
    // cover them.
    if (!isChanged) return;
    // A failure leaves the dialog open, so what was typed can be sent again.
    if (await details.save()) close();
    else showToast(t("Unable to save changes, please try again"), { type: "error" });
  }

  return (
    <>
      <DialogHeader isLoading={isSaving}>{title}</DialogHeader>
      <DialogBody>
        <FormFieldGroup>
          <SaveResultLinks result={result} />
          {hasFields && <PersonalDetailsFields {...fields} disabled={isSaving} onSave={save} />}
        </FormFieldGroup>
        {!isInAccount && (
          <ClaimWorkspaceSection result={result} onClaimed={() => setIsInAccount(true)} />
        )}
      </DialogBody>
      <DialogFooter
        leading={
          signedIn &&
          !isUpstreamLocal() && (
            <SettingsDialogTrigger
              payload="saveMode"
              disabled={isSaving}
              render={<Button variant="text" icon={Lock} text={t("Change save mode")} />}
            />
          )
        }
      >
        {hasFields && (
          <Button
            color="primary"
            text={t("Save title and tags")}
            disabled={!isChanged}
            loading={isSaving}
            onClick={save}
          />
        )}
        <CloseButton text={hasFields && isChanged ? t("Cancel") : undefined} disabled={isSaving} />
      </DialogFooter>
    </>
  );
}

/** Why a new version was refused, by the status of the answer: the same save would fail again. */
const REFUSALS: Partial<Record<number, TextKey>> = {
  403: "This workspace belongs to an account you are not signed in to. Sign in to that account, or save a copy.",
  404: "This workspace was deleted. Save a copy to keep your work.",
  426: "A newer version of SieveLab made your saved workspaces. Update SieveLab to see them again, together with what you save until then.",
};

/** The dialog while there is no result: still at work, or failed. */
function UnsavedWorkspace({ title, error }: { title: string; error: ReactNode }) {
  // Null stands for a save still at work. The caller passes it on for as long as it has no result.
  const isSaving = error === null;
  const signedIn = useAppSelector(({ user }) => user.signedIn);
  const { signIn } = useSessionActions();
  useBusyDialog(isSaving);
  // Another dialog that opens above this one has no backdrop.
  const goOn = (open: () => unknown) => () => {
    close();
    // Called without arguments, so the click event does not end up as the options of
    // askWhereToSave.
    void open();
  };
  return (
    <>
      <DialogHeader isLoading={isSaving}>{title}</DialogHeader>
      <DialogBody>
        {error ?? (
          <p className={styles.progress}>
            <Spinner size="small" aria-hidden />
            {t("Please wait while your request is being processed...")}
          </p>
        )}
      </DialogBody>
      <DialogFooter>
        {!isSaving && !signedIn && <Button text={t("Sign in")} onClick={goOn(signIn)} />}
        {!isSaving && <Button text={t("Save As…")} onClick={goOn(askWhereToSave)} />}
        <CloseButton disabled={isSaving} />
      </DialogFooter>
    </>
  );
}

/** Says why nothing was saved, and what one can do. */
function Failure({ mode, error }: Pick<CloudSaveProgress, "mode"> & { error: unknown }) {
  // Only an update looks for a refusal. An update answered with 404 says that the workspace was
  // deleted, while a first save with 404, or an update with 500, gets the general sentence.
  const refusal = mode === "update" && REFUSALS[getErrorStatus(error)];
  const reason = getSaveErrorMessage(error);
  return (
    <EmptyState isError>
      <p>
        {t(refusal || "Unable to save your workspace. Close this dialog and try saving again.")}
      </p>
      {reason && <p className={styles.reason}>{reason}</p>}
    </EmptyState>
  );
}

/** Tells how a save to the server goes, then where the workspace is. */
export function CloudSavePopup({ mode, outcome }: CloudSaveProgress) {
  const store = useAppStore();
  // Null while waiting, then either the saved workspace or an object with an error; the dialog
  // chooses its content by that.
  const [result, setResult] = useState<Awaited<typeof outcome>>(null);
  useEffect(() => {
    // A promise cannot be cancelled, so the cleanup clears this flag and the steps after each wait
    // check it.
    let isOpen = true;
    const { router } = getDesktopEditor();
    // Another page must not get this one's address. The router itself is asked: what is drawn lags behind
    // it, and would take the end of the last save's way for a new one.
    const { key } = router.state.location;
    const forgetRouter = router.subscribe(({ navigation, location }) => {
      // Closes as soon as a navigation starts, or when one has ended without a state in between
      // being seen.
      if (navigation.state !== "idle" || location.key !== key) close();
    });
    void outcome.then(async (ended) => {
      if (!isOpen) return;
      // Null is neither a result nor an error, so there is nothing to tell.
      if (!ended) return close();
      if (!("error" in ended)) {
        agreeToReaders();
        setResult(ended);
        // Has to come before navigate, or the dialog would take its own navigation for the user
        // leaving and close before showing the links. Replacing the history entry keeps Back from
        // returning to the address before the save.
        forgetRouter();
        await router.navigate(ended.path, { replace: true });
      } else if (getErrorStatus(ended.error) !== 409) {
        // Errors other than a conflict stay in this dialog, which then shows the reason and lets
        // the user close it.
        setResult(ended);
      } else {
        // Status 409 means a conflict with what the server has. If the newer version cannot be
        // found out, the question is asked all the same, only without it.
        const newerVersion = await findNewerVersion(store).catch(() => undefined);
        // Checked again because the dialog may have been closed during this second request.
        if (!isOpen) return;
        close();
        askWhereToSave({ newerVersion });
      }
    });
    // Runs on closing and also when another outcome is passed in, so an earlier save cannot write
    // its result into the dialog of a later one.
    return () => {
      isOpen = false;
      forgetRouter();
    };
  }, [outcome, store]);

  const title = mode === "update" ? t("Update Workspace") : t("Save Workspace");
  return (
    <DialogPopup size="medium">
      {result === null || "error" in result ? (
        <UnsavedWorkspace
          title={title}
          error={result && <Failure mode={mode} error={result.error} />}
        />
      ) : (
        <SavedWorkspace title={title} result={result} />
      )}
    </DialogPopup>
  );
}
