import { isAnyOf, type Middleware, type Store } from "@reduxjs/toolkit";
import type { DesktopRuntime } from "@sievelab/schemas";
import type { RootState } from "../root-state.ts";
import { watchState } from "../watch-state.ts";
import {
  selectDefaultEditorPath,
  settingsReceived,
  settingsReset,
  settingsUpdated,
} from "./settings-slice.ts";

/** A change that the user made to the settings, in whichever page. */
export type SettingsAction = ReturnType<typeof settingsUpdated | typeof settingsReset>;

const isSettingsAction = isAnyOf(settingsUpdated, settingsReset);

/**
 * Sends the user's changes to the shell page. For editor pages: neither their reducers nor the
 * middleware after this one see the change, which comes back with `receiveSettings`.
 */
export function forwardSettingsToShell(
  runtime: Pick<DesktopRuntime, "changePreference">,
): Middleware {
  return () => (next) => (action) => {
    if (!isSettingsAction(action)) return next(action);
    runtime.changePreference(action);
    return action;
  };
}

/** Takes every record that the shell page publishes. For editor pages. */
export function receiveSettings(
  store: Pick<Store<RootState>, "dispatch">,
  runtime: Pick<DesktopRuntime, "onPreferences">,
): void {
  runtime.onPreferences((settings) => {
    store.dispatch(settingsReceived(settings));
  });
}

/**
 * Applies what editor pages changed, and publishes the settings whenever they are others. For the
 * shell page. The first publication comes as soon as the stored copy has been read, also when there
 * was none: no tab opens before it.
 */
export function publishSettings(
  store: Store<RootState>,
  runtime: Pick<DesktopRuntime, "onPreferenceChange" | "publishPreferences">,
): void {
  runtime.onPreferenceChange((action) => {
    if (isSettingsAction(action)) store.dispatch(action);
  });

  const publish = () => {
    const state = store.getState();
    if (!state.settings.isRestored) return;
    runtime.publishPreferences(state.settings, selectDefaultEditorPath(state));
  };
  watchState(store, ({ settings }) => settings, publish);
  publish();
}
