import { type DetailsSection, useNewFeatureIndicator } from "../../state/index.ts";

/** The sections that are to be pointed out, since the user has not seen them yet. */
export function useNewSections(): Partial<Record<DetailsSection, boolean>> {
  return {
    diagram: useNewFeatureIndicator({ id: "regex-diagram" }).isVisible,
    assistant: useNewFeatureIndicator({ id: "ai-assistant" }).isVisible,
  };
}
