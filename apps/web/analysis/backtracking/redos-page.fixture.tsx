import { drawPage } from "../../frame/page-around.fixture.tsx";
import { api, settingsUpdated } from "../../store/index.ts";
import { RegexPanel } from "../../workbench/regex-panel.tsx";
import { RedosAnalysisToolbarItem } from "./redos-analysis-toolbar-item.tsx";

const panels = (
  <>
    <RegexPanel showMatches={false} />
    <RedosAnalysisToolbarItem />
  </>
);

/** Shows a pattern's input beside the entry of its analysis. */
export async function openRedosPage() {
  const { store } = await drawPage({ element: panels });
  return {
    /** As a page does when another user signs in. */
    forgetAnswers: () => store.dispatch(api.util.resetApiState()),
    switchAnalysis: (analyzeRedos: boolean) => store.dispatch(settingsUpdated({ analyzeRedos })),
  };
}
