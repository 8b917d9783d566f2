import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import { createEditorPath, type EditorMode, isRecord } from "@sievelab/shared";
import type { RootState } from "../root-state.ts";
import { type ColorScheme, DEFAULT_SETTINGS, readSettings, type Settings } from "./settings.ts";

/** The settings with what the pages need to know of where they come from. */
export interface SettingsState extends Settings {
  /** The stored copy has been read; until then the defaults may still be replaced. */
  isRestored: boolean;
  /**
   * What the account speaks while the window is drawn in another language, which it keeps until its pages
   * are loaded again.
   */
  nextLanguage?: Settings["language"] | null;
}

const initialState: SettingsState = { ...DEFAULT_SETTINGS, updatedAt: 0, isRestored: false };

const settingsSlice = createSlice({
  name: "settings",
  initialState,
  reducers: {
    /** The user changed some settings. In an editor page this goes to the shell page instead. */
    settingsUpdated(state, { payload }: PayloadAction<Partial<Settings>>) {
      Object.assign(state, payload, { updatedAt: Date.now() });
      if (payload.language) state.nextLanguage = null;
    },

    /** Like `settingsUpdated`, with every default. */
    settingsReset(state) {
      Object.assign(state, DEFAULT_SETTINGS, { updatedAt: Date.now(), nextLanguage: null });
    },

    /** Takes what the shell page published, or what came from the account, with its time. */
    settingsReceived(state, { payload }: PayloadAction<Partial<SettingsState>>) {
      Object.assign(state, payload);
    },

    /** Takes the copy that was stored, unless the present settings are as new. */
    settingsRestored(state, { payload: stored }: PayloadAction<unknown>) {
      if (isRecord(stored) && isNewer(stored.updatedAt, state.updatedAt)) {
        Object.assign(state, readSettings(stored, state), { updatedAt: stored.updatedAt });
      }
      state.isRestored = true;
    },
  },
});

/** The time itself when it can be one, else null. */
function normalizeUpdatedAt(value: unknown): number | null {
  return typeof value === "number" && Number.isFinite(value) && value >= 0 ? value : null;
}

function isNewer(candidate: unknown, present: unknown): boolean {
  const time = normalizeUpdatedAt(candidate);
  return time !== null && time > (normalizeUpdatedAt(present) ?? -1);
}

export const settingsReducer = settingsSlice.reducer;
export const { settingsUpdated, settingsReset, settingsReceived, settingsRestored } =
  settingsSlice.actions;

/** Shortcuts are off by the user's choice, or because the page stands inside another one. */
export function selectKeyboardShortcutsDisabled({ settings, config }: RootState): boolean {
  return settings.disableKeyboardShortcuts || config.isEmbedded;
}

/** The colours that the user has chosen for patterns or for matches. */
export function selectColorScheme(
  { settings }: RootState,
  key: "regexColorScheme" | "matchColorScheme",
): ColorScheme {
  return settings[key];
}

/** The setting has names of its own, which stored settings hold. */
const defaultModes: Record<Settings["defaultFunction"], EditorMode> = {
  MATCH: "match",
  SUBSTITUTION: "substitution",
  EXTRACTION: "extraction",
  UNIT_TESTS: "unit-tests",
};

/** The path at which a new tab opens. */
export function selectDefaultEditorPath({ settings }: RootState): string {
  return createEditorPath({ editorMode: defaultModes[settings.defaultFunction] });
}
