/*
 * Shows the notice of a new version as a toast without a time limit, and marks it seen when it is
 * closed. The effect has to tell a closing by the user from its own cleanup, for which it keeps a
 * flag.
 */
import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import { useEffect } from "react";
import { changelogDialogHandle } from "../../connections/index.ts";
import { useNewFeatureIndicator, useToast, VERSION_TEXT } from "../../page/index.ts";
import { useAppSelector } from "../../store/index.ts";
import { Button, ToastActions } from "../../ui/index.ts";

/** Tells of a new version until the user has closed the notice or read what is new. */
export function WhatsNewToast() {
  const { isVisible, markSeen } = useNewFeatureIndicator({ id: "whats-new", ttl: 30 });
  // A quiet window marks nothing as seen, so the notice can still appear once neither setting
  // holds.
  const isQuiet = useAppSelector(({ config }) => config.isEmbedded || config.minimalInterface);
  const { toast, dismissToast } = useToast();

  useEffect(() => {
    if (!isVisible || isQuiet) return;
    let isRemoved = false;
    const id = toast(t("Explore the latest changes and improvements."), {
      title: t("sievelab {1} is here!", VERSION_TEXT),
      actions: (
        <ToastActions>
          <Dialog.Trigger
            handle={changelogDialogHandle}
            onClick={() => dismissToast(id)}
            render={<Button variant="text" text={t("View changelog")} />}
          />
        </ToastActions>
      ),
      timeout: 0,
      onClose: () => {
        if (!isRemoved) markSeen();
      },
    });
    return () => {
      // Must come before dismissToast, whose onClose would otherwise count the removal as seen.
      // "View changelog" leaves the flag false, so that closing does count.
      isRemoved = true;
      dismissToast(id);
    };
  }, [isVisible, isQuiet, markSeen, toast, dismissToast]);

  return null;
}
