/*
 * Sets up a page with one analysis tool on it, for tests. The options become the state of the
 * store before the page is drawn, except for the unit tests, which are dispatched afterwards. The
 * returned functions then open the tool or change the pattern in that same store.
 */
import type { RegexData } from "@sievelab/schemas";
import { benchmarkDialogHandle, regexDebuggerDialogHandle } from "../connections/index.ts";
import { PanelLayoutProvider } from "../frame/index.ts";
import { drawPage } from "../frame/page-around.fixture.tsx";
import { createRegexEditorState, regexStringChanged } from "../store/index.ts";
import { unitTestsAdded } from "../store/unit-tests/index.ts";
import { benchmarkTool, debuggerTool, regexDiagramTool } from "./index.ts";

const tools = { benchmark: benchmarkTool, debugger: debuggerTool, diagram: regexDiagramTool };
/**
 * The diagram has no handle here, which is why openForTest does nothing for it.
 */
const handles = { benchmark: benchmarkDialogHandle, debugger: regexDebuggerDialogHandle };

interface AnalysisPageOptions extends Partial<RegexData> {
  /** Null for one that is switched off. */
  testStrings?: (string | null)[];
  unitTests?: string[];
  /** In milliseconds. */
  benchmarkDuration?: number;
}

/** Opens a tool on a pattern and its texts, as the editor does. */
export async function openAnalysisPage(
  tool: keyof typeof tools,
  { testStrings = [], unitTests = [], benchmarkDuration = 300, ...regexData }: AnalysisPageOptions,
) {
  const element = (
    <PanelLayoutProvider sectionContents={{}} fullscreenLayerOpen={false}>
      {tools[tool].dialog}
    </PanelLayoutProvider>
  );
  const { store } = await drawPage({
    element,
    // The given pattern data is spread last, so it wins over the defaults of the editor state.
    // Test strings get their index as key, and a null one is marked as disabled.
    change: ({ settings }) => ({
      settings: { ...settings, benchmarkDuration },
      regexEditor: {
        ...createRegexEditorState({
          testStrings: testStrings.map((value, index) => ({
            key: `${index}`,
            name: null,
            value,
            disabled: value === null,
          })),
        }),
        ...regexData,
      },
    }),
  });
  // Shared by all unit tests added here, which differ in their text alone.
  const fields = {
    description: "",
    compareString: "",
    target: "regex",
    criteria: "DOES_MATCH",
  } as const;
  store.dispatch(unitTestsAdded(unitTests.map((testString) => ({ ...fields, testString }))));
  return {
    open: tools[tool].open,
    openForTest(testId: number) {
      if (tool !== "diagram") handles[tool].openWithPayload({ testId });
    },
    setRegex: (regex: string) => store.dispatch(regexStringChanged(regex)),
  };
}
