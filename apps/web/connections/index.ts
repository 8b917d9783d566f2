/*
 * Where features meet: what opens one from anywhere, or tells another of it, without knowing it.
 */
export {
  type AssistantLauncher,
  AssistantLauncherContext,
  type ConversationStart,
} from "./assistant-launcher-context.ts";
export { DebuggerButton } from "./debugger-button.tsx";
export {
  FlavorConversionContext,
  type FlavorConversionOffer,
} from "./flavor-conversion-context.ts";
export {
  benchmarkDialogHandle,
  changelogDialogHandle,
  deleteWorkspaceDialogHandle,
  keyboardShortcutsDialogHandle,
  licensesDialogHandle,
  personalDetailsDialogHandle,
  regexDebuggerDialogHandle,
  settingsDialogHandle,
  unitTestCodeGeneratorDialogHandle,
} from "./page-dialogs.ts";
export { SettingsDialogTrigger } from "./settings-dialog-trigger.tsx";
