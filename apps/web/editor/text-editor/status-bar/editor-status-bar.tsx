import { openSearchPanel, searchPanelOpen } from "@codemirror/search";
import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { Search } from "lucide-react";
import { memo } from "react";
import { useNumberFormat } from "../../../page/index.ts";
import { shortcuts } from "../../../shortcuts/index.ts";
import { IconButton, MetaList, MetaListItem } from "../../../ui/index.ts";
import { lineEndingCompartment, lineEndingFacet } from "../line-endings/line-ending-state.ts";
import { LineSeparatorMenu } from "../line-endings/line-separator-menu.tsx";
import styles from "./editor-status-bar.module.css";
import { getSelectionFacts } from "./selection-facts.ts";

/** Where the cursor is, what is selected, and which line breaks the text has. */
export function EditorStatusBar({ view, searchable }: { view: EditorView; searchable: boolean }) {
  const formatNumber = useNumberFormat();
  const { state } = view;
  const hasLineEnding = lineEndingCompartment.get(state) !== undefined;
  return (
    <div className={styles.bar} data-read-only={state.readOnly || undefined}>
      {searchable && !searchPanelOpen(state) && <FindButton view={view} />}
      <MetaList wrap={false} className={styles.facts}>
        {getSelectionFacts(state, formatNumber).map((fact, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the next fact takes the place of the last
          <MetaListItem key={index} truncate>
            {fact}
          </MetaListItem>
        ))}
        {hasLineEnding && (
          <MetaListItem className={styles.lineEnding}>
            <LineSeparatorMenu
              view={view}
              current={state.facet(lineEndingFacet)}
              readOnly={state.readOnly}
            />
          </MetaListItem>
        )}
      </MetaList>
    </div>
  );
}

// Not drawn again with every step of the cursor: a tooltip costs more than all the facts.
const FindButton = memo(function FindButton({ view }: { view: EditorView }) {
  return (
    <IconButton
      variant="ghost"
      padding="none"
      icon={Search}
      tooltip={t("Find")}
      shortcut={shortcuts.findInText}
      onClick={() => openSearchPanel(view)}
    />
  );
});
