export {
  COLOR_SCHEMES,
  DEFAULT_SETTINGS,
  type Settings,
  type TextExplanationMode,
} from "./settings.ts";
export {
  forwardSettingsToShell,
  publishSettings,
  receiveSettings,
} from "./settings-channel.ts";
export {
  type SettingsState,
  selectColorScheme,
  selectDefaultEditorPath,
  selectKeyboardShortcutsDisabled,
  settingsReset,
  settingsUpdated,
} from "./settings-slice.ts";
export { persistSettings } from "./settings-storage.ts";
export { hasNewOwner, syncSettings } from "./settings-sync.ts";
