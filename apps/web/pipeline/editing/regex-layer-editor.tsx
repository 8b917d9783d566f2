/*
 * Shows the pattern of a layer with its status and, unless the layer filters lines, the text for
 * its replacement or extraction. Parsing starts in the pattern input, which reports through
 * setParserResult. From there the result goes to the info badge and to LayerReplacement, whose own
 * parser works with it. So an edit of the pattern also reaches the second field.
 */
import type { EditorView } from "@codemirror/view";
import { t } from "@sievelab/translations";
import { useState } from "react";
import { RedosAnalysisIndicator } from "../../analysis/index.ts";
import { ActiveRegexInput, RegexInfoBadge } from "../../editor/pattern/index.ts";
import { ReplacementErrorBadge } from "../../match-information/index.ts";
import { isKeyboardHeld } from "../../shortcuts/index.ts";
import {
  type RegexParseSummary,
  useRegexParseSummary,
  useReplacementInputParser,
} from "../../store/index.ts";
import type { PipelineLayerResult, RegexLayer } from "../../store/pipeline/index.ts";
import { SubstitutionInput } from "../../substitution/index.ts";
import { MetaList, PanelHeading } from "../../ui/index.ts";
import { LayerStatusBadge } from "./layer-status-badge.tsx";
import styles from "./regex-layer-editor.module.css";

interface RegexLayerEditorProps {
  layer: RegexLayer;
  result: PipelineLayerResult;
}

/** The pattern of the selected layer, and what it puts in the place of its matches. */
export function RegexLayerEditor({ layer, result }: RegexLayerEditorProps) {
  const [parserResult, setParserResult] = useRegexParseSummary(layer);
  // Null until the pattern input has created its editor. It is state and not a ref, so that the
  // analysis indicator is rendered again once the view is there.
  const [view, setView] = useState<EditorView | null>(null);
  // Both document keys start with the layer's key and differ in their ending: a key of "a1" gives
  // "a1-pattern" and "a1-replacement". Thus the two fields of a layer never share a key. For
  // filter-lines the second field is left out and no substitution is read.
  return (
    <div className={styles.editor}>
      <section className={styles.pattern} aria-labelledby="layer-regex-heading">
        <PanelHeading id="layer-regex-heading" text={t("Regular Expression")}>
          <MetaList wrap={false} error={result.status === "error"}>
            <LayerStatusBadge result={result} />
            <RegexInfoBadge parserResult={parserResult} />
            <RedosAnalysisIndicator view={view} />
          </MetaList>
        </PanelHeading>
        <ActiveRegexInput
          className={styles.input}
          // Its tab has just been chosen, or added.
          autoFocus={isKeyboardHeld()}
          data={layer}
          onParse={setParserResult}
          documentKey={`${layer.key}-pattern`}
          onCreate={setView}
        />
      </section>
      {layer.operation !== "filter-lines" && (
        <LayerReplacement
          documentKey={`${layer.key}-replacement`}
          regex={parserResult}
          substitution={layer.substitution}
          isExtraction={layer.operation === "extract"}
        />
      )}
    </div>
  );
}

interface LayerReplacementProps {
  documentKey: string;
  /**
   * What came of parsing the pattern, not its text. Its patternError also decides whether errors
   * of the replacement are shown.
   */
  regex: RegexParseSummary;
  substitution: string;
  /**
   * Changes the heading and the mode of the input; the text comes from layer.substitution either
   * way.
   */
  isExtraction: boolean;
}

function LayerReplacement({
  documentKey,
  regex,
  substitution,
  isExtraction,
}: LayerReplacementProps) {
  // A layer has one text for both: the parser is told of no extraction.
  const { result, parserOptions, onChange } = useReplacementInputParser(regex);
  // An error in the replacement gets its badge only while the pattern itself has none. With a
  // broken pattern the reader is thus not sent to the second field before the first one is mended.
  return (
    <section className={styles.replacement} aria-labelledby="layer-replacement-heading">
      <PanelHeading
        id="layer-replacement-heading"
        text={isExtraction ? t("Extraction") : t("Substitution")}
      >
        {!regex.patternError && result?.patternError && (
          <MetaList error wrap={false}>
            <ReplacementErrorBadge tokens={result.tokens} />
          </MetaList>
        )}
      </PanelHeading>
      <SubstitutionInput
        className={styles.input}
        defaultValue={substitution}
        documentKey={documentKey}
        parserOptions={parserOptions}
        extractionMode={isExtraction}
        onChange={onChange}
      />
    </section>
  );
}
