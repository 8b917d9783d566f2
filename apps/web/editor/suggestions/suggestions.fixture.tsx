import "../../ui/styles/index.css";
import type { EditorView } from "@codemirror/view";
import { configureStore } from "@reduxjs/toolkit";
import { type ParserOptions, parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { toastManager } from "../../page/index.ts";
import { appReducer } from "../../store/index.ts";
import { ToastProvider, TooltipProvider } from "../../ui/index.ts";
import { RegexPatternEditor } from "../pattern/index.ts";
import { PatternSuggestionsProvider } from "./index.ts";

/** Shows a pattern editor with suggestions; "¦" in the pattern is the cursor. */
export async function openPatternEditor(marked: string, flavor: RegexFlavor = "pcre2") {
  const store = configureStore({ reducer: appReducer });
  const parserOptions: ParserOptions = { flavor, flags: "", invalidFlagsBehavior: "sanitize" };
  const element = document.createElement("main");
  element.style.cssText = "margin: 40px; background: var(--color-surface-field)";
  const root = createRoot(document.body.appendChild(element));
  let handleCreate = (_: EditorView) => {};
  const created = new Promise<EditorView>((resolve) => {
    handleCreate = resolve;
  });
  const cursor = marked.indexOf("¦");
  root.render(
    <Provider store={store}>
      <ToastProvider manager={toastManager}>
        <TooltipProvider>
          <PatternSuggestionsProvider>
            <RegexPatternEditor
              value={marked.replace("¦", "")}
              parser={parseRegex}
              parserOptions={parserOptions}
              onCreate={handleCreate}
            />
            <button type="button">Elsewhere</button>
          </PatternSuggestionsProvider>
        </TooltipProvider>
      </ToastProvider>
    </Provider>,
  );
  const view = await created;
  while (!view.contentDOM.getAttribute("aria-autocomplete")) {
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  view.focus();
  view.dispatch({ selection: { anchor: cursor } });
  return {
    view,
    /** The pattern, with "¦" at the caret or around what is selected. */
    read() {
      const { from, to } = view.state.selection.main;
      const text = view.state.doc.toString();
      const mark = from === to ? "¦" : `¦${text.slice(from, to)}¦`;
      return text.slice(0, from) + mark + text.slice(to);
    },
    close() {
      root.unmount();
      element.remove();
    },
  };
}

export type PatternEditorPage = Awaited<ReturnType<typeof openPatternEditor>>;
