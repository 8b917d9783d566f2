import type { RegexData } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { type RefObject, useDeferredValue, useMemo } from "react";
import { getRegexParserOptions } from "../../engines/index.ts";
import { usePanelLayout } from "../../frame/index.ts";
import { Button, EmptyState, TranslatedText } from "../../ui/index.ts";
import { layoutDiagram } from "./diagram-layout.ts";
import { useDiagramMetrics } from "./diagram-metrics.ts";
import { buildDiagramModel } from "./diagram-model.ts";
import { DiagramViewport } from "./diagram-viewport.tsx";
import type { DiagramCamera } from "./use-diagram-camera.ts";

interface DiagramViewProps {
  data: RegexData | null;
  camera: RefObject<DiagramCamera | null>;
  /** Given where the diagram does not fill the window yet. */
  onFullscreen?: () => void;
}

/** The pattern as tracks that lead from its start to its end. */
export function DiagramView({ data, camera, onFullscreen }: DiagramViewProps) {
  // A large diagram is drawn between two key presses, not during one.
  const shown = useDeferredValue(data);
  const metrics = useDiagramMetrics();
  const { right } = usePanelLayout();
  const model = useMemo(
    () => shown && buildDiagramModel(shown.regex, getRegexParserOptions(shown)),
    [shown],
  );
  const drawing = useMemo(
    () => (model && metrics ? layoutDiagram(model, metrics) : null),
    [model, metrics],
  );

  function revealExplanation(): void {
    if (!onFullscreen) return;
    // A drawer would hide the diagram; the whole window has room for both.
    if (right.compact) onFullscreen();
    else right.openSection("explanation");
  }

  if (!model) return <EmptyState>{t("Enter a regular expression")}</EmptyState>;
  if (!model.root) {
    return (
      <EmptyState isError>
        <TranslatedText
          text="Pattern has errors, please check the {1}."
          ph1={
            // Over the whole window it stands beside the diagram already.
            onFullscreen ? (
              <Button variant="text" text={t("explanation panel")} onClick={revealExplanation} />
            ) : (
              t("explanation panel")
            )
          }
        />
      </EmptyState>
    );
  }
  return (
    drawing && (
      <DiagramViewport
        drawing={drawing}
        camera={camera}
        onFullscreen={onFullscreen}
        onRevealExplanation={revealExplanation}
      />
    )
  );
}
