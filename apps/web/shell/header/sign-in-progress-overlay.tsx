/*
 * Shows how far a sign-in has come, as a fullscreen dialog that follows the phase pushed by the
 * runtime. Cancelling only asks the runtime; the dialog stays until the phase becomes null.
 */
import { t } from "@sievelab/translations";
import { useRef } from "react";
import { getDesktopRuntime, showToast, usePushedValue } from "../../page/index.ts";
import { Button, DialogRoot, PortalDialogPopup } from "../../ui/index.ts";
import styles from "./sign-in-progress-overlay.module.css";

function cancelSignIn(): void {
  getDesktopRuntime()
    .cancelSignIn()
    .catch((error) => showToast(String(error.message), { type: "error" }));
}

/** Covers the window while the user signs in elsewhere. */
export function SignInProgressOverlay() {
  const { onSignInPhase, bootstrap } = getDesktopRuntime();
  const phase = usePushedValue(onSignInPhase, bootstrap.signInPhase);
  // The paragraph can take the first focus only because of its tabIndex of -1, which also keeps it
  // out of the Tab order.
  const message = useRef<HTMLParagraphElement>(null);
  if (phase === null) return null;
  // Any phase but "browser" reads as signing in, and then there is no "Cancel" to press.
  const text = phase === "browser" ? t("Continue in your browser") : t("Signing in…");
  return (
    <DialogRoot open disablePointerDismissal>
      {/* A key that was meant for the window must not press "Cancel". */}
      <PortalDialogPopup
        presentation="fullscreen"
        aria-label={text}
        className={styles.overlay}
        initialFocus={message}
      >
        <p ref={message} role="status" tabIndex={-1}>
          {text}
        </p>
        {phase === "browser" && (
          <Button variant="ghost" text={t("Cancel")} onClick={cancelSignIn} />
        )}
      </PortalDialogPopup>
    </DialogRoot>
  );
}
