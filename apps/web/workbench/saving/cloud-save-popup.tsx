import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import { Lock } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { useNavigation } from "react-router";
import { PersonalDetailsFields, usePersonalDetails } from "../../account/index.ts";
import { getDesktopEditor } from "../../bridge/index.ts";
import { showToast } from "../../page/index.ts";
import {
  getSaveErrorMessage,
  getWorkspaceTitle,
  useAppSelector,
  useAppStore,
} from "../../store/index.ts";
import {
  Button,
  DialogBody,
  DialogFooter,
  DialogHeader,
  DialogPopup,
  EmptyState,
  FormFieldGroup,
  SettingsDialogTrigger,
  Spinner,
  useBusyDialog,
} from "../../ui/index.ts";
import { ClaimWorkspaceSection } from "./claim-workspace-section.tsx";
import styles from "./cloud-save-popup.module.css";
import { type CloudSave, cloudSaveDialogHandle } from "./save-commands.ts";
import { SaveResultLinks } from "./save-result-links.tsx";
import { type SavedWorkspaceResult, sendWorkspace } from "./send-workspace.ts";

const close = () => cloudSaveDialogHandle.close();

function CloseButton({ text = t("Close"), disabled }: { text?: string; disabled?: boolean }) {
  return <Dialog.Close disabled={disabled} render={<Button text={text} />} />;
}

/** Where the saved workspace is found, and what its owner can note about it. */
function SavedWorkspace({ title, result }: { title: string; result: SavedWorkspaceResult }) {
  const { workspace, user } = useAppSelector((state) => state);
  const details = usePersonalDetails(result.permalinkFragment, {
    title: getWorkspaceTitle(workspace) ?? "",
    tags: workspace.permalinkDetails.tags,
  });
  const { fields, isChanged, isSaving } = details;
  useBusyDialog(isSaving);
  const hasFields = user.signedIn && workspace.permalinkDetails.permalinkVersionDeleteCode !== null;

  async function save(): Promise<void> {
    if (await details.save()) close();
    else showToast(t("Unable to save changes, please try again"), { type: "error" });
  }

  return (
    <>
      <DialogHeader isLoading={isSaving}>{title}</DialogHeader>
      <DialogBody>
        <FormFieldGroup>
          <SaveResultLinks result={result} />
          {hasFields && <PersonalDetailsFields {...fields} disabled={isSaving} />}
        </FormFieldGroup>
        {!result.savedToAccount && <ClaimWorkspaceSection result={result} />}
      </DialogBody>
      <DialogFooter
        leading={
          user.signedIn && (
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

/** The dialog while there is no result: still at work, or failed. */
function UnsavedWorkspace({ title, error }: { title: string; error: ReactNode }) {
  const isSaving = error === null;
  // Another page must not get this one's address.
  const isLeaving = useNavigation().state !== "idle";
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

/** Saves the workspace on the server, then tells where it is. */
export function CloudSavePopup({ mode, state }: CloudSave) {
  const store = useAppStore();
  const [result, setResult] = useState<SavedWorkspaceResult | "error" | null>(null);
  useEffect(() => {
    let isOpen = true;
    sendWorkspace(store, { mode, state }, () => isOpen).then(
      async (saved) => {
        if (!saved) return close();
        setResult(saved);
        await getDesktopEditor().router.navigate(saved.path, { replace: true });
      },
      (error) => {
        const message = getSaveErrorMessage(error);
        if (isOpen && message) showToast(message, { type: "error" });
        setResult("error");
      },
    );
    return () => {
      isOpen = false;
    };
  }, [store, mode, state]);

  const title = mode === "update" ? t("Update Workspace") : t("Save Workspace");
  return (
    <DialogPopup size="medium">
      {result === null || result === "error" ? (
        <UnsavedWorkspace
          title={title}
          error={
            result && (
              <EmptyState isError>
                {t("Unable to save your workspace. Close this dialog and try saving again.")}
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
