import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import { Fragment, useRef } from "react";
import { settingsDialogHandle } from "../../connections/index.ts";
import { SyntaxKeyword } from "../../explanation/index.ts";
import type { ShortcutGroup } from "../../shortcuts/index.ts";
import { selectKeyboardShortcutsDisabled, useAppSelector } from "../../store/index.ts";
import {
  Button,
  DialogBody,
  DialogFooter,
  DialogHeader,
  DialogPopup,
  SectionHeading,
  ShortcutKeys,
  TranslatedText,
} from "../../ui/index.ts";
import styles from "./keyboard-shortcuts-popup.module.css";
import type { ShortcutHelpEntry } from "./shortcut-help-entries.ts";

const groupTitles: Record<ShortcutGroup, () => string> = {
  graph: () => t("Inspect the graph"),
  trace: () => t("Navigate trace events"),
  summaries: () => t("Navigate regex operations"),
  "text-editing": () => t("Text editing"),
  "regex-input": () => t("Regex input"),
  "editor-views": () => t("Editor views"),
  workspace: () => t("Workspace"),
  tabs: () => t("Tabs"),
  "unit-tests": () => t("Unit tests"),
  pipeline: () => t("Pipeline"),
  tools: () => t("Tools"),
  general: () => t("General"),
};

/** Lists shortcuts under the titles of their groups. */
export function KeyboardShortcutsPopup({ entries }: { entries: readonly ShortcutHelpEntry[] }) {
  const groups = [...new Set(entries.map(({ group }) => group))];
  const title = useRef<HTMLHeadingElement>(null);
  return (
    <DialogPopup size="medium" initialFocus={title}>
      <DialogHeader titleRef={title}>{t("Keyboard Shortcuts")}</DialogHeader>
      <DialogBody tabIndex={0}>
        {groups.length === 0 && t("There are no keyboard shortcuts available")}
        {groups.map((group) => (
          <section key={group} aria-label={groupTitles[group]()} className={styles.group}>
            <SectionHeading aria-level={3} text={groupTitles[group]()} />
            <dl>
              {entries
                .filter((entry) => entry.group === group)
                .map((entry) => (
                  <ShortcutHelpRow key={entry.description} {...entry} />
                ))}
            </dl>
          </section>
        ))}
      </DialogBody>
      <KeyboardShortcutsFooter />
    </DialogPopup>
  );
}

function ShortcutHelpRow({ description, shortcuts }: ShortcutHelpEntry) {
  return (
    <div className={styles.row}>
      <dt>
        {shortcuts.map((shortcut, index) => (
          <Fragment key={shortcut.name}>
            {index > 0 && <span>{t("or")}</span>}
            <ShortcutKeys shortcut={shortcut} keycaps />
          </Fragment>
        ))}
      </dt>
      <dd>{description}</dd>
    </div>
  );
}

function KeyboardShortcutsFooter() {
  const isDisabled = useAppSelector(selectKeyboardShortcutsDisabled);
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);
  if (!isDisabled) {
    return (
      <DialogFooter
        showCloseButton
        leading={
          <TranslatedText
            text="Outside a text field, press {1} to open shortcut help."
            ph1={<SyntaxKeyword>?</SyntaxKeyword>}
          />
        }
      />
    );
  }
  return (
    <DialogFooter
      showCloseButton
      leading={t(
        "Application shortcuts are disabled. Editor shortcuts and standard commands such as Save still work.",
      )}
    >
      {/* The settings may be open behind this dialog. */}
      {!isEmbedded && (
        <Dialog.Close
          onClick={() => settingsDialogHandle.openWithPayload("disableKeyboardShortcuts")}
          render={<Button text={t("Edit Settings")} />}
        />
      )}
    </DialogFooter>
  );
}
