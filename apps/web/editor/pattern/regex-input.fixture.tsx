/*
 * Draws the active pattern input on a page of its own and hands back the means to drive and read
 * it. The panel takes its data from the store, so settings, flavor and pattern reach the input as
 * dispatched changes after the page is drawn. The handle is returned once the editor view exists
 * and the lazily loaded modules are there.
 */
import type { EditorView } from "@codemirror/view";
import type { RegexFlavor } from "@sievelab/regex-parser";
import { drawPage } from "../../frame/page-around.fixture.tsx";
import { appEvents } from "../../page/index.ts";
import {
  regexFlavorChanged,
  regexStringChanged,
  type Settings,
  settingsUpdated,
  useAppSelector,
} from "../../store/index.ts";
import { ActiveRegexInput, CurrentRegexInfoBadge } from "./index.ts";
import { loadSourceCode } from "./regex-input.tsx";

interface InputPageOptions {
  regex?: string;
  flavor?: "pcre2" | "javascript" | "python" | "rust";
  settings?: Partial<Settings>;
}

function PatternPanel({ onCreate }: { onCreate: (view: EditorView) => void }) {
  const data = useAppSelector(({ regexEditor }) => regexEditor);
  return (
    <>
      <CurrentRegexInfoBadge />
      <ActiveRegexInput data={data} onCreate={onCreate} opensSubstitution />
    </>
  );
}

/** Shows the input of an editor route that starts with this pattern. */
export async function openInputPage({
  regex = "",
  flavor = "pcre2",
  settings = {},
}: InputPageOptions) {
  let handleCreate = (_: EditorView) => {};
  const created = new Promise<EditorView>((resolve) => {
    handleCreate = resolve;
  });
  const { store, router, close } = await drawPage({
    element: (
      <main style={{ margin: 40, padding: "8px 0", background: "var(--color-surface-field)" }}>
        <PatternPanel onCreate={handleCreate} />
      </main>
    ),
  });
  store.dispatch(settingsUpdated(settings));
  store.dispatch(regexFlavorChanged(flavor));
  store.dispatch(regexStringChanged(regex));
  const view = await created;
  // With this module loaded, a paste is taken apart within the paste handler itself; without it,
  // the text would go in as it is and be rewritten later.
  await loadSourceCode();
  // The page fetches the words of its tooltips now.
  await import("../../explanation/messages/explain-token-brief.ts");
  return {
    view,
    /** What the store holds once all that was typed is written. */
    read() {
      appEvents.emit("flush:state");
      const { regex, flags, delimiter, flavor, substString } = store.getState().regexEditor;
      return { regex, flags, delimiter, flavor, substString };
    },
    setFlavor(next: RegexFlavor) {
      // What was typed under the old flavor goes to the store first, so the change of flavor comes
      // after it.
      appEvents.emit("flush:state");
      store.dispatch(regexFlavorChanged(next));
    },
    getPath: () => router.state.location.pathname,
    hoverExplanation: (start: number, end: number) =>
      appEvents.emit("REGEX_TREEVIEW_LABEL_HOVER", { primary: { start, end } }),
    close,
  };
}

export type InputPage = Awaited<ReturnType<typeof openInputPage>>;
