/*
 * Builds a claim from the result of a save and offers a button that takes the workspace into an
 * account. The click hands the claim function to signIn, and once the server has accepted the
 * claim, the caller hears of it through onClaimed. Codes for the whole workspace are preferred to
 * the code of a single version.
 */
import type { SaveWorkspaceResult, WorkspaceClaim } from "@sievelab/schemas";
import { hasRealHost } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { ArrowRight } from "lucide-react";
import { useEffect } from "react";
import {
  getDeleteCodeEntry,
  showToast,
  trackEvent,
  WORKSPACES_DOCS_URL,
} from "../../page/index.ts";
import { useAppDispatch, useSessionActions, workspaceApi } from "../../store/index.ts";
import { Button, Link, TranslatedText } from "../../ui/index.ts";
import styles from "./cloud-save-popup.module.css";

/** Names what proves the right to a workspace: the code of all of it, else that of the version. */
export function createWorkspaceClaim({
  permalinkFragment,
  version,
  permalinkDeleteCode,
  permalinkVersionDeleteCode,
}: SaveWorkspaceResult): WorkspaceClaim {
  // A later save may bring only the code of its own version. The entry kept for the fragment then
  // still lets the whole workspace be claimed.
  const deleteCode = permalinkDeleteCode ?? getDeleteCodeEntry(permalinkFragment)?.deleteCode;
  // Leaves the version out, since this code covers all of them.
  if (deleteCode) return { action: "add", permalinkFragment, deleteCode };
  const versionDeleteCode = permalinkVersionDeleteCode ?? "";
  return { action: "add", permalinkFragment, version, versionDeleteCode };
}

interface ClaimWorkspaceSectionProps {
  result: SaveWorkspaceResult;
  /** The workspace is in the user's account. */
  onClaimed: () => void;
}

/** Offers to take what was saved without an account into one. */
export function ClaimWorkspaceSection({ result, onClaimed }: ClaimWorkspaceSectionProps) {
  const dispatch = useAppDispatch();
  const { signIn } = useSessionActions();
  // The empty list ties the event to the section's appearance, not to each render.
  useEffect(() => trackEvent("workspace.account_prompt_shown"), []);

  async function claim(): Promise<void> {
    const { claimWorkspaces } = workspaceApi.endpoints;
    const body = [createWorkspaceClaim(result)];
    // unwrap throws when the claim is refused, so the event, the toast and onClaimed below are all
    // skipped. Nothing here reads the mutation's state from the store, hence no tracking.
    await dispatch(claimWorkspaces.initiate({ body }, { track: false })).unwrap();
    trackEvent("workspace.claim_completed");
    showToast(t("Workspace added to your account."), { type: "success" });
    onClaimed();
  }

  return (
    <section className={styles.claim}>
      <TranslatedText
        tag="p"
        text="Save to your free account to find this workspace later, organize it with tags, and manage access. {1}"
        ph1={
          hasRealHost(WORKSPACES_DOCS_URL) && (
            <Link
              absolute
              withExternalIcon
              target="_blank"
              to={WORKSPACES_DOCS_URL}
              aria-label={t("Read more about managing saved workspaces")}
            >
              {t("Read more")}
            </Link>
          )
        }
      />
      <Button
        variant="text"
        text={t("Save to account")}
        endAdornment={<ArrowRight />}
        onClick={() => {
          // Counted before the sign-in, so it includes those who give up there; the completed
          // event counts the rest.
          trackEvent("workspace.claim_requested");
          void signIn(claim);
        }}
      />
    </section>
  );
}
