export { COLOR_SCHEMES, type ColorScheme, DEFAULT_SETTINGS, type Settings } from "./settings.ts";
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
  settingsRestored,
  settingsUpdated,
} from "./settings-slice.ts";
