import type { EditorMode } from "@sievelab/shared";
import { type TextKey, t } from "@sievelab/translations";
import { useNavigate } from "react-router";
import { getEditorModeLabel, trackEvent, useNumberFormat } from "../page/index.ts";
import { type Shortcut, ShortcutHint, shortcuts, useShortcuts } from "../shortcuts/index.ts";
import { useAppSelector, useEditorModePath, useEditorRoute } from "../store/index.ts";
import { Badge, NavLink, pageIcons } from "../ui/index.ts";
import styles from "./editor-mode-links.module.css";

interface OfferedMode {
  mode: EditorMode;
  shortcut: Shortcut;
  description: TextKey;
}

/** The modes that the user can switch to. */
const offeredModes: readonly OfferedMode[] = [
  { mode: "match", shortcut: shortcuts.switchToMatch, description: "Switch to regex matching" },
  {
    mode: "substitution",
    shortcut: shortcuts.switchToSubst,
    description: "Switch to regex substitution",
  },
  {
    mode: "extraction",
    shortcut: shortcuts.switchToList,
    description: "Switch to regex extraction",
  },
  {
    mode: "unit-tests",
    shortcut: shortcuts.switchToUnitTests,
    description: "Switch to unit tests",
  },
];

/** Binds the keys that switch the mode, also while the links are hidden. */
export function useEditorModeShortcuts(): void {
  const getPath = useEditorModePath();
  const navigate = useNavigate();
  const isPipeline = useEditorRoute().editorMode === "text-pipeline";
  useShortcuts(
    () =>
      offeredModes.map(({ mode, shortcut, description }) => ({
        shortcut,
        description: t(description),
        group: "editor-views" as const,
        handler() {
          trackEvent("editor.selected", { mode });
          navigate(getPath(mode));
        },
      })),
    [getPath("match"), navigate],
    { enabled: !isPipeline },
  );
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
        onClick={() => trackEvent("editor.selected", { mode })}
      >
        {getEditorModeLabel(mode)}
        {mode === "unit-tests" && testCount > 0 && (
          <Badge className={styles.count}>{formatNumber(testCount)}</Badge>
        )}
      </NavLink>
    );
  });
}
