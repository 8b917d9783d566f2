import type { TestString } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { type ReactNode, useMemo } from "react";
import { EditorTabStrip } from "./editor-tab-strip.tsx";
import type { RunStatus } from "./run-status-icon.tsx";

/** What the user may do with the test strings; each function gets the key of the one meant. */
interface TestStringEditing {
  canEdit: boolean;
  onReorder: (keys: string[]) => void;
  onRenameTab: (key: string, name: string) => void;
  onDelete: (key: string) => void;
  onLoadFiles?: (key: string) => void;
  onDisabledChange: (key: string, isDisabled: boolean) => void;
}

interface TestStringTabsProps {
  /** The editor of the selected test string. */
  children: ReactNode;
  testStrings: readonly TestString[];
  selectedKey: string;
  /** How the run over a test string stands. */
  getStatus: (key: string) => RunStatus;
  onSelect: (key: string) => void;
  onFind?: (key: string) => void;
  actions?: ReactNode;
  /** Without it the test strings can only be looked at. */
  editing?: TestStringEditing;
  className?: string;
  panelClassName?: string;
}

/** The test strings as tabs over the editor of the selected one. */
export function TestStringTabs({
  testStrings,
  getStatus,
  onFind,
  editing,
  ...strip
}: TestStringTabsProps) {
  const { onLoadFiles, onDisabledChange } = editing ?? {};
  // Kept, so that a new status draws only the tabs whose it is.
  const commandsByKey = useMemo(
    () =>
      new Map(
        testStrings.map(({ key }) => [
          key,
          {
            onFind: onFind && (() => onFind(key)),
            onLoadFiles: onLoadFiles && (() => onLoadFiles(key)),
            onDisabledChange:
              onDisabledChange && ((isDisabled: boolean) => onDisabledChange(key, isDisabled)),
          },
        ]),
      ),
    [testStrings, onFind, onLoadFiles, onDisabledChange],
  );
  const items = testStrings.map(({ key, name, value, disabled }, index) => ({
    key,
    name: name || t("Input {1}", index + 1),
    customName: name,
    status: disabled ? ("disabled" as const) : getStatus(key),
    requiresDeleteConfirmation: Boolean(value),
    ...commandsByKey.get(key),
  }));
  return (
    <EditorTabStrip
      {...strip}
      label={t("Test Strings")}
      items={items}
      readOnly={!editing}
      canEdit={editing?.canEdit}
      onReorder={editing?.onReorder}
      onRenameTab={editing?.onRenameTab}
      deletion={
        editing && {
          confirmText: t("Delete test string"),
          description: t("Are you sure you want to delete this test string?"),
          onDelete: editing.onDelete,
        }
      }
    />
  );
}
