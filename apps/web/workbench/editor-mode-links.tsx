/*
 * Offers the modes of the editor as links and as keys, both built from the one list offeredModes.
 * Either way startSwitch runs first: it records the choice and holds the keyboard until the new
 * mode can take what is typed. The effect in useEditorModeShortcuts lets go of it once the route
 * shows a mode without a field of its own. So EditorModeLinks relies on that hook being mounted
 * too.
 */
import type { EditorMode } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import { useEffect } from "react";
import { useNavigate } from "react-router";
import { getEditorModeLabel, trackEvent, useNumberFormat } from "../page/index.ts";
import {
  holdKeyboard,
  releaseKeyboard,
  type Shortcut,
  ShortcutHint,
  shortcuts,
  useShortcuts,
} from "../shortcuts/index.ts";
import { useAppSelector, useEditorModePath, useEditorRoute } from "../store/index.ts";
import { Badge, NavLink, pageIcons } from "../ui/index.ts";
import styles from "./editor-mode-links.module.css";

interface OfferedMode {
  mode: EditorMode;
  shortcut: Shortcut;
  description: TextKey;
  /** It brings a field that takes the focus. */
  hasOwnField?: boolean;
}

/** The modes that the user can switch to. */
const offeredModes: readonly OfferedMode[] = [
  { mode: "match", shortcut: shortcuts.switchToMatch, description: "Switch to regex matching" },
  {
    mode: "substitution",
    shortcut: shortcuts.switchToSubst,
    description: "Switch to regex substitution",
    hasOwnField: true,
  },
  {
    mode: "extraction",
    shortcut: shortcuts.switchToList,
    description: "Switch to regex extraction",
    hasOwnField: true,
  },
  {
    mode: "unit-tests",
    shortcut: shortcuts.switchToUnitTests,
    description: "Switch to unit tests",
  },
];

/**
 * Choosing the current mode holds nothing: editorMode would not change, the effect that releases
 * the keyboard would not run, and the keys would stay held.
 */
function startSwitch(mode: EditorMode, currentMode: EditorMode): void {
  trackEvent("editor.selected", { mode });
  if (mode !== currentMode) holdKeyboard();
}

/** Binds the keys that switch the mode, also while the links are hidden. */
export function useEditorModeShortcuts(): void {
  const getPath = useEditorModePath();
  const navigate = useNavigate();
  const { editorMode } = useEditorRoute();
  const isPipeline = editorMode === "text-pipeline";
  // The list of dependencies has the path for "match" in place of getPath, so the keys are bound
  // anew when the address of the workspace changes, even if the function itself is the same or a
  // new one.
  useShortcuts(
    () =>
      offeredModes.map(({ mode, shortcut, description }) => ({
        shortcut,
        description: t(description),
        group: "editor-views" as const,
        // The hold has to begin before navigate, so that no key pressed during the change goes
        // astray.
        handler() {
          startSwitch(mode, editorMode);
          navigate(getPath(mode));
        },
      })),
    [getPath("match"), navigate, editorMode],
    { enabled: !isPipeline },
  );
  // Substitution and extraction keep the hold here, as their field has yet to take the focus. A
  // mode that is not in the list, such as the text pipeline, counts as one without a field and
  // releases it.
  useEffect(() => {
    if (!offeredModes.find(({ mode }) => mode === editorMode)?.hasOwnField) releaseKeyboard();
  }, [editorMode]);
}

/** Lead to the open workspace in its other modes. */
export function EditorModeLinks() {
  const getPath = useEditorModePath();
  const { editorMode } = useEditorRoute();
  const formatNumber = useNumberFormat();
  const testCount = useAppSelector(({ unitTests }) => unitTests.tests.length);
  return offeredModes.map(({ mode, shortcut }) => {
    const Icon = pageIcons[mode];
    return (
      <NavLink
        key={mode}
        to={getPath(mode)}
        current={mode === editorMode}
        icon={<Icon />}
        endAdornment={<ShortcutHint shortcut={shortcut} reveal="modifier" />}
        onClick={({ ctrlKey, metaKey, shiftKey }) => {
          // With one of these, another tab or window gets the mode.
          if (!(ctrlKey || metaKey || shiftKey)) startSwitch(mode, editorMode);
        }}
      >
        {getEditorModeLabel(mode)}
        {mode === "unit-tests" && testCount > 0 && (
          <Badge className={styles.count}>{formatNumber(testCount)}</Badge>
        )}
      </NavLink>
    );
  });
}
