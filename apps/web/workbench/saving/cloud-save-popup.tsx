import { Dialog } from "@base-ui/react/dialog";
import { type TextKey, t } from "@sievelab/translations";
import { Lock } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { useLocation, useNavigation } from "react-router";
import { PersonalDetailsFields, usePersonalDetails } from "../../account/index.ts";
import { getDesktopEditor } from "../../bridge/index.ts";
import { SettingsDialogTrigger } from "../../connections/index.ts";
import { showToast } from "../../page/index.ts";
import { getWorkspaceTitle, useAppSelector } from "../../store/index.ts";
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
  type CloudSaveOutcome,
  type CloudSaveProgress,
  cloudSaveDialogHandle,
} from "./save-commands.ts";
import { SaveResultLinks } from "./save-result-links.tsx";
import type { SavedWorkspaceResult } from "./send-workspace.ts";

const close = () => cloudSaveDialogHandle.close();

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
  const [isInAccount, setIsInAccount] = useState(result.savedToAccount);
  // What the store knows of the owner changes several times while an account takes the workspace in.
  const hasFields = signedIn && isInAccount && result.permalinkVersionDeleteCode !== null;

  async function save(): Promise<void> {
    if (!isChanged) return;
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
          signedIn && (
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
};

/** The dialog while there is no result: still at work, or failed. */
function UnsavedWorkspace({ title, error }: { title: string; error: ReactNode }) {
  const isSaving = error === null;
  // Another page must not get this one's address. A short way there is over before it is drawn.
  const location = useLocation();
  const [openedAt] = useState(location.key);
  const isLeaving = useNavigation().state !== "idle" || location.key !== openedAt;
  useEffect(() => {
    if (isLeaving) close();
  }, [isLeaving]);
  useBusyDialog(isSaving);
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
        <CloseButton disabled={isSaving} />
      </DialogFooter>
    </>
  );
}

/** Tells how a save to the server goes, then where the workspace is. */
export function CloudSavePopup({ mode, outcome }: CloudSaveProgress) {
  const [result, setResult] = useState<CloudSaveOutcome | null>(null);
  useEffect(() => {
    let isOpen = true;
    void outcome.then(async (ended) => {
      if (!isOpen) return;
      if (!ended) return close();
      setResult(ended);
      if ("errorStatus" in ended) return;
      await getDesktopEditor().router.navigate(ended.path, { replace: true });
    });
    return () => {
      isOpen = false;
    };
  }, [outcome]);

  const title = mode === "update" ? t("Update Workspace") : t("Save Workspace");
  return (
    <DialogPopup size="medium">
      {result === null || "errorStatus" in result ? (
        <UnsavedWorkspace
          title={title}
          error={
            result && (
              <EmptyState isError>
                {t(
                  (mode === "update" && REFUSALS[result.errorStatus]) ||
                    "Unable to save your workspace. Close this dialog and try saving again.",
                )}
              </EmptyState>
            )
          }
        />
      ) : (
        <SavedWorkspace title={title} result={result} />
      )}
    </DialogPopup>
  );
}
