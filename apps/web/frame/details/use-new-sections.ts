import { useNewFeatureIndicator } from "../../page/index.ts";
import type { DetailsSection } from "../../store/index.ts";

/** The sections that are to be pointed out, since the user has not seen them yet. */
export function useNewSections(): Partial<Record<DetailsSection, boolean>> {
  return {
    diagram: useNewFeatureIndicator({ id: "regex-diagram" }).isVisible,
    assistant: useNewFeatureIndicator({ id: "ai-assistant" }).isVisible,
  };
}
