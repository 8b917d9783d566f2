import { Dialog } from "@base-ui/react/dialog";
import { type TextKey, t } from "@sievelab/translations";
import { CloudUpload, FileDown } from "lucide-react";
import { type Ref, useRef } from "react";
import { getUpstreamOrigin, isUpstreamLocal } from "../../page/index.ts";
import { type RootState, useAppSelector } from "../../store/index.ts";
import { BaseButton, DialogBody, DialogPopup, type IconComponent } from "../../ui/index.ts";
import { saveToCloud, saveToFile } from "./save-commands.ts";
import styles from "./save-destination-popup.module.css";
import { selectCanSave } from "./save-selectors.ts";

/** Who can see what is saved now. */
function selectVisibility({ user, settings }: RootState): TextKey {
  if (!user.signedIn || settings.saveMode === "public") return "Public workspace";
  return settings.saveMode === "private" ? "Private workspace" : "Public, read-only workspace";
}

/** What the server's entry says. The server inside this program has no name that tells anything. */
function describeServer(isCopy: boolean, visibility: TextKey): { label: string; note: string } {
  if (isUpstreamLocal()) {
    return {
      label: isCopy ? t("Create a copy with a link") : t("Save with a link"),
      note: t("On this computer, with all its versions"),
    };
  }
  const { host } = new URL(getUpstreamOrigin());
  return {
    label: isCopy ? t("Create a copy on {1}", host) : t("Save to {1}", host),
    note: t(visibility),
  };
}

interface DestinationProps {
  ref?: Ref<HTMLButtonElement>;
  icon: IconComponent;
  label: string;
  note: string;
  disabled?: boolean;
  onClick: () => void;
}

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

/** Chooses where the workspace goes. */
export function SaveDestinationPopup() {
  const isCopy = useAppSelector(({ workspace }) => workspace.saveDestination !== null);
  const canSaveToCloud = useAppSelector(selectCanSave);
  const server = describeServer(isCopy, useAppSelector(selectVisibility));
  const first = useRef<HTMLButtonElement>(null);
  return (
    <DialogPopup
      size="small"
      title={isCopy ? t("Save workspace as") : t("Save workspace")}
      initialFocus={first}
    >
      <DialogBody>
        <Destination
          ref={first}
          icon={FileDown}
          label={t("Save to file…")}
          note={t("Workspace file (.svlb)")}
          onClick={() => saveToFile({ saveAs: true })}
        />
        <Destination
          icon={CloudUpload}
          {...server}
          disabled={!canSaveToCloud}
          onClick={() => saveToCloud("save")}
        />
      </DialogBody>
    </DialogPopup>
  );
}
