/*
 * Shows the comparison table, the findings and the preview of one flavour, and can load that
 * flavour's conversion into the editor. Editor and source are taken once at opening, and the hook
 * turns the source into rows that are replaced as work proceeds. The selected flavour picks the
 * row that findings, preview and load button share. The priority control writes to the settings,
 * from which the hook reads the mode and starts over.
 */
import { Dialog } from "@base-ui/react/dialog";
import { t } from "@sievelab/translations";
import { useId, useState } from "react";
import { getFlavorInfo } from "../../../engines/index.ts";
import {
  getFlushedState,
  settingsUpdated,
  textsConverted,
  useActiveRegexEditor,
  useAppDispatch,
  useAppSelector,
  useAppStore,
  useEditorRoute,
} from "../../../store/index.ts";
import { Button, FullscreenDialogLayout, SegmentedControl } from "../../../ui/index.ts";
import { toConvertedTexts, toConverterSource } from "../converter-source.ts";
import type { ConverterOpening } from "../converter-tool.ts";
import { loadRegexConverter } from "../load-regex-converter.ts";
import { ComparisonTable } from "./comparison-table.tsx";
import { ConversionFindings } from "./conversion-findings.tsx";
import { ConversionPreview } from "./conversion-preview.tsx";
import type { ConverterConversion } from "./converter-conversion.ts";
import styles from "./regex-converter-dialog-popup.module.css";
import { useConverterComparison } from "./use-converter-comparison.ts";

/** Shows side by side what becomes of the pattern in every flavour, and one of them from near. */
export function RegexConverterDialogPopup(opening: ConverterOpening) {
  const store = useAppStore();
  const dispatch = useAppDispatch();
  const { editorMode } = useEditorRoute();
  const { canEditRegex } = useActiveRegexEditor();
  const mode = useAppSelector(({ settings }) => settings.regexConversionMode);
  // Held for the life of the dialog, so edits made elsewhere do not change what is compared. The
  // load step converts the replacements of this same editor, which keeps them in line with the
  // pattern.
  const [editor] = useState(() => opening.editor ?? store.getState().regexEditor);
  // Has to keep its identity: the comparison runs in an effect that depends on the source. An
  // object made on every render would restart it with each reported row, and it would never
  // finish.
  const [source] = useState(() => toConverterSource(editor, editorMode));
  // Without a requested target the dialog opens on the flavour that the pattern is already written
  // in.
  const [selectedFlavor, setSelectedFlavor] = useState(opening.targetFlavor ?? source.sourceFlavor);
  // Kept here and not in the preview, which is mounted anew for each flavour: the chosen test
  // string survives a change of flavour. Undefined if there are no test strings.
  const [selectedKey, setSelectedKey] = useState(source.testStrings[0]?.key);
  const rows = useConverterComparison(source);
  // There is one row for every listed flavour from the first render on, before any work has begun,
  // so the lookup finds a listed flavour at once.
  const selectedRow = rows.find(({ flavor }) => flavor === selectedFlavor)!;
  // Null until the conversion is made, and also if it failed. The load button stays disabled for
  // that time.
  const { conversion } = selectedRow;
  const previewId = useId();

  async function load({ pattern }: ConverterConversion) {
    // Awaited first, so that no await separates the flush from the dispatch below.
    const converter = await loadRegexConverter();
    getFlushedState(store);
    dispatch(textsConverted(toConvertedTexts(pattern, editor, converter)));
  }

  return (
    <FullscreenDialogLayout
      title={t("Regex Converter")}
      footerLeading={
        <div className={styles.priority}>
          {t("Prioritize:")}
          <SegmentedControl
            aria-label={t("Prioritize")}
            sizing="content"
            value={mode}
            onValueChange={(regexConversionMode) =>
              dispatch(settingsUpdated({ regexConversionMode }))
            }
            items={[
              { value: "loose", label: t("Shorter pattern") },
              { value: "exact", label: t("Closer matching") },
            ]}
          />
        </div>
      }
      footerActions={
        <Dialog.Close
          disabled={!canEditRegex || !conversion}
          onClick={() => conversion && load(conversion)}
          render={
            <Button
              color="primary"
              text={t("Load {1} into editor", getFlavorInfo(selectedFlavor).label)}
            />
          }
        />
      }
    >
      <div className={styles.panes}>
        <div className={styles.comparison}>
          <ComparisonTable
            rows={rows}
            source={source}
            selectedFlavor={selectedFlavor}
            onSelect={setSelectedFlavor}
            previewId={previewId}
          />
          <ConversionFindings conversion={conversion} error={selectedRow.error} />
        </div>
        <ConversionPreview
          key={selectedFlavor}
          id={previewId}
          row={selectedRow}
          source={source}
          selectedKey={selectedKey}
          onSelectKey={setSelectedKey}
        />
      </div>
    </FullscreenDialogLayout>
  );
}
