import { t } from "@sievelab/translations";
import { useMemo } from "react";
import { getDesktopRuntime, showToast, toastManager } from "../page/index.ts";
import type { AppStore } from "./root-state.ts";
import { useAppStore } from "./store-hooks.ts";

/** What a user wanted to do when they were asked for an account. */
type Continuation = () => unknown;

const NOTICE = "sign-in";

/** Signs in, if need be, and then does what needed the account. A user who gives up hears nothing. */
async function signIn({ getState }: AppStore, onSignedIn: Continuation = () => {}): Promise<void> {
  toastManager.close(NOTICE);
  try {
    if (getState().user.signedIn || (await getDesktopRuntime().signIn())) await onSignedIn();
  } catch (error) {
    const isKnown = error instanceof Error;
    if (!isKnown) console.warn("Unable to continue account action", error);
    const message = isKnown ? error.message : t("Unable to continue. Please try again.");
    // It can name what has to be installed, so it stays until it is closed.
    showToast(message, { id: NOTICE, type: "error", timeout: 0 });
  }
}

interface SessionActions {
  signIn: (onSignedIn?: Continuation) => Promise<void>;
  /** The shell page asks the user first. */
  signOut: () => void;
}

export function useSessionActions(): SessionActions {
  const store = useAppStore();
  return useMemo(
    () => ({
      signIn: (onSignedIn) => signIn(store, onSignedIn),
      signOut: () => getDesktopRuntime().requestSignOut(),
    }),
    [store],
  );
}
