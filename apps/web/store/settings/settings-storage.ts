import type { Store } from "@reduxjs/toolkit";
import { localStore } from "../../page/index.ts";
import type { RootState } from "../root-state.ts";
import { watchState } from "../watch-state.ts";
import { settingsRestored } from "./settings-slice.ts";

const STORAGE_KEY = "settings";

/**
 * Reads the stored settings into the store and from then on writes every change at once, so that
 * there is never anything left to write. For the shell page, the only one that stores settings.
 */
export function persistSettings(store: Store<RootState>): void {
  store.dispatch(settingsRestored(localStore.get(STORAGE_KEY)));
  watchState(
    store,
    ({ settings }) => settings,
    ({ isRestored: _, nextLanguage, language, ...record }) =>
      localStore.save(STORAGE_KEY, { ...record, language: nextLanguage ?? language }),
  );
}
