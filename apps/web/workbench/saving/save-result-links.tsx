/*
 * Shows the addresses that result from a save to the server, each in a read-only field with a copy
 * button. The paths come from the save result, while the store tells whether the workspace is
 * private and whether the user is signed in or owns it. The origin is put in front in `LinkField`,
 * so callers pass paths alone.
 */
import { Field } from "@base-ui/react/field";
import { t } from "@sievelab/translations";
import { getUpstreamOrigin, isUpstreamLocal } from "../../page/index.ts";
import { useAppSelector } from "../../store/index.ts";
import { FormField, TextInput } from "../../ui/index.ts";
import styles from "./cloud-save-popup.module.css";
import type { SavedWorkspaceResult } from "./send-workspace.ts";

interface LinkFieldProps {
  header: string;
  name: string;
  path: string;
  autoFocus?: boolean;
  /**
   * `false` is allowed so that a caller can write a condition followed by `&&` and the text; no
   * description is rendered then.
   */
  note?: string | false;
}

/** An address to copy: the focus selects it. */
function LinkField({ header, name, path, autoFocus, note }: LinkFieldProps) {
  return (
    <FormField header={header} name={name}>
      <TextInput
        readOnly
        copyButton
        selectOnFocus
        size="small"
        autoFocus={autoFocus}
        value={getUpstreamOrigin() + path}
      />
      {note && <Field.Description className={styles.note}>{note}</Field.Description>}
    </FormField>
  );
}

/** The links to a workspace that was just saved; without an account also those that delete it. */
export function SaveResultLinks({ result }: { result: SavedWorkspaceResult }) {
  // Signed-in users get no delete links here, even if the result carries codes.
  const signedIn = useAppSelector(({ user }) => user.signedIn);
  const isOwner = useAppSelector(({ workspace }) => workspace.userDetails.isOwner);
  const isPrivate = useAppSelector(({ workspace }) => workspace.permalinkDetails.isPrivate);
  // With version 1 and the codes "all" and "one", the paths are `/delete/all` for the workspace
  // and `/delete/1/one` for this version. The first also requires ownership; whoever added a
  // version to another's workspace can get the second alone.
  const { path, version, permalinkDeleteCode, permalinkVersionDeleteCode } = result;
  return (
    <>
      <LinkField
        header={isPrivate ? t("Private Link") : t("Access Link")}
        name="accessLink"
        path={path}
        autoFocus
        note={
          isUpstreamLocal() &&
          t(
            "Opens on this computer only, while SieveLab is running. To send your work to somebody, save it to a file.",
          )
        }
      />
      {!signedIn && (
        <div className={styles.pair}>
          {isOwner && permalinkDeleteCode && (
            <LinkField
              header={t("Delete Link")}
              name="deleteLink"
              path={`/delete/${permalinkDeleteCode}`}
            />
          )}
          {permalinkVersionDeleteCode && (
            <LinkField
              header={t("Delete Version Link")}
              name="deleteVersionLink"
              path={`/delete/${version}/${permalinkVersionDeleteCode}`}
            />
          )}
        </div>
      )}
    </>
  );
}
