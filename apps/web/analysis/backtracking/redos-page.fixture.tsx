import { drawPage } from "../../frame/page-around.fixture.tsx";
import { api, redosApi, settingsUpdated } from "../../store/index.ts";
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
    /** Asks what the page does not, as late as the page would. */
    async analyze(pattern: string) {
      const parserOptions = { flavor: "pcre2", flags: "", delimiter: "/" } as const;
      const redosOptions = { minimumSeverity: "low" } as const;
      const question = { pattern, parserOptions, redosOptions };
      await store.dispatch(redosApi.endpoints.analyzeRegexRedos.initiate(question));
    },
    switchAnalysis: (analyzeRedos: boolean) => store.dispatch(settingsUpdated({ analyzeRedos })),
  };
}
