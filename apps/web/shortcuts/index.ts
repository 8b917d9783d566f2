export {
  endHold,
  holdKeyboard,
  holdKeyboardForPage,
  isKeyboardHeld,
  KeyboardOwner,
  passKeyboardOn,
  releaseKeyboard,
  releaseKeyboardUnlessFor,
  useKeyboardAtStart,
} from "./keyboard-owner.ts";
export {
  isModalLayerOpen,
  ModalLayer,
  subscribeModalLayers,
  useModalLayerOpen,
} from "./modal-layers.tsx";
export { PLATFORM } from "./platform.ts";
export { getShortcutChord, type KeyChord, type Shortcut } from "./shortcut.ts";
export { ShortcutBoundary } from "./shortcut-boundary.tsx";
export { ShortcutHint } from "./shortcut-hint.tsx";
export { GlobalShortcutListener, useShortcutKeyHandler } from "./shortcut-keys.ts";
export {
  getActiveShortcutBindings,
  hasExclusiveShortcutScope,
  isCommandAvailable,
  runCommand,
  subscribeShortcuts,
} from "./shortcut-registry.ts";
export { SHORTCUT_GROUPS, type ShortcutGroup, shortcuts } from "./shortcuts.ts";
export { useShortcuts } from "./use-shortcuts.ts";
