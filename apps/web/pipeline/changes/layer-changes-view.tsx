/*
 * Turns the state of a comparison into what the layer's frame shows: a loading text, an error, a
 * note that nothing has changed, or the two texts side by side. The texts go to useComparison, and
 * the state it gives back picks both the message and the content.
 */
import { t } from "@sievelab/translations";
import type { ReactNode } from "react";
import { LayerViewFrame } from "../output/layer-view-frame.tsx";
import { TextComparisonView } from "./text-comparison-view.tsx";
import { useComparison } from "./use-comparison.ts";

interface LayerChangesViewProps {
  input: string;
  output: string;
  controls: ReactNode;
}

/** What a layer has changed. */
export function LayerChangesView({ input, output, controls }: LayerChangesViewProps) {
  const state = useComparison(input, output);
  const comparison = state.status === "ready" ? state.comparison : null;
  const hasChanges = comparison?.parts.some(({ type }) => type === "changed");
  // All three are built on each render, but only the one for the current status is read. While
  // loading, hasChanges is undefined and the ready entry already says "No changes", unseen.
  const messages = {
    loading: null,
    error: t("Unable to compare this layer. Use Output, or reopen Changes to retry."),
    ready: hasChanges ? null : t("No changes"),
  };
  return (
    <LayerViewFrame
      label={t("Changes")}
      controls={controls}
      isLoading={state.status === "loading"}
      loadingText={t("Comparing layer…")}
      message={messages[state.status]}
    >
      {comparison && hasChanges && <TextComparisonView comparison={comparison} output={output} />}
    </LayerViewFrame>
  );
}
