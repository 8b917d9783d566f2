export {
  COLOR_SCHEMES,
  type ColorScheme,
  DEFAULT_SETTINGS,
  type Settings,
  type TextExplanationMode,
} from "./settings.ts";
export {
  forwardSettingsToShell,
  publishSettings,
  receiveSettings,
  type SettingsAction,
} from "./settings-channel.ts";
export {
  normalizeUpdatedAt,
  type SettingsState,
  selectColorScheme,
  selectDefaultEditorPath,
  selectKeyboardShortcutsDisabled,
  settingsReceived,
  settingsReset,
  settingsUpdated,
} from "./settings-slice.ts";
export { persistSettings } from "./settings-storage.ts";
export { type AccountSettings, syncSettingsToAccount } from "./settings-sync.ts";
