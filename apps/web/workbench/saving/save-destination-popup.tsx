/*
 * Asks where the workspace goes and shows beside each choice who will read it there. A file and
 * the server are offered in every case, and a new version of the open workspace when the dialog
 * was opened with an `update` question. `useOpenWorkspace` supplies the readers of such a version,
 * `useSaveMode` the mode of a newly saved workspace. The choices then run the commands of
 * `save-commands.ts`, while the dialog closes itself.
 */
import { Dialog } from "@base-ui/react/dialog";
import { createEditorPath } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import { CloudUpload, FileDown, Save } from "lucide-react";
import { type Ref, useRef } from "react";
import {
  getDeleteCodeEntry,
  getUpstreamOrigin,
  isUpstreamLocal,
  useNumberFormat,
} from "../../page/index.ts";
import {
  accountApi,
  chooseSaveMode,
  describeSharedContent,
  findReaders,
  isReadByOthers,
  type Readers,
  type SaveMode,
  toAccess,
  useAppSelector,
  useAppStore,
} from "../../store/index.ts";
import {
  BaseButton,
  Callout,
  DialogBody,
  DialogPopup,
  type IconComponent,
  Link,
  TranslatedText,
} from "../../ui/index.ts";
import { rememberNewest } from "./known-versions.ts";
import { agreeToReaders, saveToCloud, saveToFile, type UpdateQuestion } from "./save-commands.ts";
import styles from "./save-destination-popup.module.css";
import { selectCanSave } from "./save-selectors.ts";

/** What is said of a save, by who will read it. */
const notes: Record<Readers, TextKey> = {
  computer: "On this computer, with all its versions",
  account: "Private workspace",
  link: "Public, read-only workspace",
  editors: "Public workspace",
  everybody: "Everybody can read it at once. Earlier versions stay readable.",
};

/** The server inside this program has no name that tells anything. */
function getServerLabel(isCopy: boolean): string {
  if (isUpstreamLocal()) return isCopy ? t("Create a copy with a link") : t("Save with a link");
  // `host` includes a port that is not the default one, so two servers on the same machine get
  // different labels.
  const { host } = new URL(getUpstreamOrigin());
  return isCopy ? t("Create a copy on {1}", host) : t("Save to {1}", host);
}

/** How a new workspace is saved; `isKnown` once the account has said what another computer chose. */
function useSaveMode(): { saveMode: SaveMode | undefined; isKnown: boolean } {
  // The account is asked only if its answer could matter: a private setting here already stands,
  // and a local server or a visitor without an account has nothing to look up.
  const asksAccount = useAppSelector(
    ({ user, settings }) => user.signedIn && settings.saveMode !== "private" && !isUpstreamLocal(),
  );
  // Fetches on each mount even if an answer is cached, because the setting may have been changed
  // elsewhere since.
  const { data, isSuccess, isFetching } = accountApi.useGetSettingsQuery(undefined, {
    skip: !asksAccount,
    refetchOnMountOrArgChange: true,
  });
  // An account that answers without a mode counts as "public". While there is no successful
  // answer, `chooseSaveMode` gets undefined instead, so a failed request is not mistaken for that
  // default.
  const saveMode = useAppSelector((state) => {
    if (!asksAccount) return chooseSaveMode(state, state.settings.saveMode);
    return chooseSaveMode(state, isSuccess ? (data.saveMode ?? "public") : undefined);
  });
  // `isFetching` is also true while a cached answer is being renewed, which `isSuccess` would not
  // reveal. It is false for a skipped or failed query, so a failure does not block the server
  // button for good.
  return { saveMode, isKnown: !isFetching };
}

interface DestinationProps {
  ref?: Ref<HTMLButtonElement>;
  icon: IconComponent;
  label: string;
  note: string;
  disabled?: boolean;
  onClick: () => void;
}

/**
 * Being a `Dialog.Close`, each choice closes this dialog as well as running `onClick`; the
 * handlers need not close it themselves.
 */
function Destination({ ref, icon: Icon, label, note, disabled, onClick }: DestinationProps) {
  return (
    <Dialog.Close
      ref={ref}
      disabled={disabled}
      onClick={onClick}
      render={<BaseButton className={styles.destination} />}
    >
      <Icon />
      <span>{label}</span>
      <small>{note}</small>
    </Dialog.Close>
  );
}

/** Who will read a new version of the open workspace, and whether it is somebody else's. */
function useOpenWorkspace() {
  const { permalinkDetails, userDetails } = useAppSelector(({ workspace }) => workspace);
  const { fragment, isLibraryEntry } = permalinkDetails;
  const readers = findReaders(permalinkDetails, isUpstreamLocal());
  // Without an account its code is what makes a workspace one's own.
  const isOwn =
    userDetails.isOwner || Boolean(fragment && getDeleteCodeEntry(fragment)?.deleteCode);
  // A workspace counts as foreign here only if its readers are "editors". With other readers the
  // dialog keeps the usual note, even when the user does not own it.
  return { fragment, readers, isLibraryEntry, isForeign: readers === "editors" && !isOwn };
}

/** Leads to what somebody has saved since the open version. */
function NewerVersionNotice({ version }: { version: number }) {
  // Keeps the present editor mode, so that the newer version opens in the same view as the changed
  // one. The link opens a new tab, which leaves the unsaved changes in this one.
  const path = useAppSelector(({ workspace: { editorMode, permalinkDetails } }) =>
    createEditorPath({ editorMode, permalinkFragment: permalinkDetails.fragment, version }),
  );
  const link = (
    <Link to={path} target="_blank">
      {t("Version {1}", version)}
    </Link>
  );
  return (
    <Callout tone="warning" className={styles.notice}>
      <TranslatedText text="{1} is newer than the one that you have changed." ph1={link} />
    </Callout>
  );
}

/** Chooses where the workspace goes, and says who will read it there. */
export function SaveDestinationPopup({ update }: { update?: UpdateQuestion }) {
  const isCopy = useAppSelector(({ workspace }) => workspace.saveDestination !== null);
  const canSaveToCloud = useAppSelector(selectCanSave);
  const { isKnown, saveMode } = useSaveMode();
  // These are the readers of a workspace saved anew; those of the open one are in `open.readers`.
  // The two can differ, for example when the open workspace is public and the user's own mode is
  // private.
  const readers = findReaders(toAccess(saveMode), isUpstreamLocal());
  const open = useOpenWorkspace();
  const isOpenToOthers = isReadByOthers(open.readers);
  // With an update on offer, its readers count too: the summary of the content then appears even
  // if a new workspace would be private.
  const isShared = isReadByOthers(readers) || (update && isOpenToOthers);
  // Reads the state without subscribing to it: the summary is worked out when the popup renders,
  // and a later edit alone does not refresh it.
  const content = describeSharedContent(useAppStore().getState(), useNumberFormat());
  // Whoever presses Enter without reading must not change what is others', or the library, nor show others
  // what they would save in private.
  const isExpected =
    update &&
    !update.newerVersion &&
    !open.isForeign &&
    open.readers !== "everybody" &&
    (!isOpenToOthers || isReadByOthers(readers));
  // Exactly one button takes this ref and with it the initial focus: the update if it is expected,
  // otherwise the file. An update of a workspace that others read, while the user's new ones would
  // be private, therefore starts on the file.
  const first = useRef<HTMLButtonElement>(null);
  return (
    <DialogPopup
      size="small"
      title={isCopy && !update ? t("Save workspace as") : t("Save workspace")}
      initialFocus={first}
    >
      <DialogBody>
        {update?.newerVersion && <NewerVersionNotice version={update.newerVersion} />}
        {update && (
          <Destination
            ref={isExpected ? first : undefined}
            icon={Save}
            label={
              open.isLibraryEntry ? t("Update Community Library Entry") : t("Update Workspace")
            }
            note={t(
              open.isForeign
                ? "This workspace is not yours. Whoever has its link can read your version."
                : notes[open.readers],
            )}
            onClick={() => {
              // Must come before `saveToCloud`, which looks for this agreement and would otherwise
              // open the dialog again instead of saving.
              agreeToReaders();
              if (open.fragment && update.newerVersion) {
                // Notes the version that the user was told about before the save starts. If
                // version 1 is open and 2 has come since, the save is then based on 2 and not
                // refused again for the same reason.
                rememberNewest(open.fragment, update.newerVersion);
              }
              saveToCloud({ mode: "update" });
            }}
          />
        )}
        <Destination
          ref={isExpected ? undefined : first}
          icon={FileDown}
          label={t("Save to file…")}
          note={t("Workspace file (.svlb)")}
          onClick={() => saveToFile({ saveAs: true })}
        />
        <Destination
          icon={CloudUpload}
          label={getServerLabel(isCopy)}
          note={t(notes[readers])}
          disabled={!canSaveToCloud || !isKnown}
          onClick={() => saveToCloud({ mode: "save", saveMode })}
        />
        {isShared && content && <p className={styles.content}>{content}</p>}
      </DialogBody>
    </DialogPopup>
  );
}
