import { isAnyOf } from "@reduxjs/toolkit";
import { t } from "@sievelab/translations";
import { showToast } from "../../page/index.ts";
import type { StoreListeners } from "../store-listeners.ts";
import type { Settings } from "./settings.ts";
import { settingsReset, settingsSent, settingsUpdated } from "./settings-slice.ts";

/** How long the user may go on changing settings before they are sent, in milliseconds. */
const SYNC_DELAY = 1000;

/**
 * Sends the user's changes to the account, a burst of them once. Uploads follow one another, so that
 * the last one holds the latest settings. What was not changed here may be newer there, from another
 * computer.
 */
export function syncSettingsToAccount(
  { startListening }: Pick<StoreListeners, "startListening">,
  saveSettings: (changes: Partial<Settings>) => Promise<unknown>,
): void {
  let lastUpload: Promise<unknown> = Promise.resolve();
  startListening({
    matcher: isAnyOf(settingsUpdated, settingsReset),
    effect: async (_, { cancelActiveListeners, delay, dispatch, getState }) => {
      cancelActiveListeners();
      if (!getState().user.signedIn) return;
      await delay(SYNC_DELAY);
      const upload = lastUpload.then(async () => {
        const { settings, user } = getState();
        if (!user.signedIn || !settings.unsent) return;
        await saveSettings(settings.unsent);
        dispatch(settingsSent(settings.unsent));
      });
      lastUpload = upload.catch(() => {});
      try {
        await upload;
      } catch (error) {
        console.warn("Unable to save settings", error);
        showToast(t("Could not sync settings to your account."), { type: "error" });
      }
    },
  });
}
