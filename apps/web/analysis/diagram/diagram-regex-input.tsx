/*
 * Shows the pattern input under a heading. Changes to the text go through the parser hook's
 * onChange, while delimiter and flags go straight to the active editor's update.
 */
import type { RegexData } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { useId } from "react";
import {
  RegexInput,
  treeviewHoverPlugin,
  useRegexPasteHandler,
} from "../../editor/pattern/index.ts";
import { useActiveRegexEditor, useRegexInputParser } from "../../store/index.ts";
import { PanelHeading } from "../../ui/index.ts";
import styles from "./workspace.module.css";

/** The active pattern, to be edited beside its diagram. */
export function DiagramRegexInput({ data }: { data: RegexData }) {
  // Ties the section to its heading for screen readers, with an id that stays unique if the panel
  // appears twice.
  const headingId = useId();
  const { parserOptions, onChange } = useRegexInputParser(data);
  // canEditRegex only sets readOnly; the handlers are passed either way.
  const { canEditRegex, update } = useActiveRegexEditor();
  const handlePaste = useRegexPasteHandler({ allowLocationChange: false });
  return (
    <section className={styles.editor} aria-labelledby={headingId}>
      <PanelHeading id={headingId} text={t("Regular Expression")} />
      <RegexInput
        className={styles.input}
        regex={data.regex}
        parserOptions={parserOptions}
        extensions={treeviewHoverPlugin}
        readOnly={!canEditRegex}
        onRegexChange={onChange}
        onRegexPaste={handlePaste}
        onDelimiterChange={(delimiter) => update({ delimiter })}
        onFlagsChange={(flags) => update({ flags })}
      />
    </section>
  );
}
