import { isAnyOf } from "@reduxjs/toolkit";
import { t } from "@sievelab/translations";
import { showToast } from "../../page/index.ts";
import type { StoreListeners } from "../store-listeners.ts";
import type { Settings } from "./settings.ts";
import { settingsReset, settingsUpdated } from "./settings-slice.ts";

/** How long the user may go on changing settings before they are sent, in milliseconds. */
const SYNC_DELAY = 1000;

/** The settings as the account keeps them; the backend adds the time itself. */
export type AccountSettings = Omit<Settings, "updatedAt">;

/**
 * Sends the user's changes to the account, a burst of them once. Uploads follow one another, so that
 * the last one holds the latest settings.
 */
export function syncSettingsToAccount(
  { startListening }: Pick<StoreListeners, "startListening">,
  saveSettings: (settings: AccountSettings) => Promise<unknown>,
): void {
  let lastUpload: Promise<unknown> = Promise.resolve();
  startListening({
    matcher: isAnyOf(settingsUpdated, settingsReset),
    effect: async (_, { cancelActiveListeners, delay, getState }) => {
      cancelActiveListeners();
      if (!getState().user.signedIn) return;
      await delay(SYNC_DELAY);
      const upload = lastUpload.then(async () => {
        const { settings, user } = getState();
        const { updatedAt: _, isRestored: __, ...account } = settings;
        if (user.signedIn) await saveSettings(account);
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
