/*
 * Draws a pattern editor within the suggestions provider, waits until it is ready and puts the
 * caret at the mark. The caller gets the view, a reader for text and selection, and a function to
 * close it all. The button gives tests a place outside the editor to move the focus to.
 */
import type { EditorView } from "@codemirror/view";
import { type ParserOptions, parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { drawPage } from "../../frame/page-around.fixture.tsx";
import { RegexPatternEditor } from "../pattern/index.ts";
import { PatternSuggestionsProvider } from "./index.ts";

/** Shows a pattern editor with suggestions; "¦" in the pattern is the cursor. */
export async function openPatternEditor(marked: string, flavor: RegexFlavor = "pcre2") {
  const parserOptions: ParserOptions = { flavor, flags: "", invalidFlagsBehavior: "sanitize" };
  // A promise runs its callback at once, so the resolver has replaced this placeholder before the
  // element below reads it.
  let handleCreate = (_: EditorView) => {};
  const created = new Promise<EditorView>((resolve) => {
    handleCreate = resolve;
  });
  // Counted with the mark still in, the offset also fits the text without it: "(?¦)" gives 2.
  const cursor = marked.indexOf("¦");
  const { close } = await drawPage({
    element: (
      <main style={{ margin: 40, background: "var(--color-surface-field)" }}>
        <PatternSuggestionsProvider>
          <RegexPatternEditor
            value={marked.replace("¦", "")}
            parser={parseRegex}
            parserOptions={parserOptions}
            onCreate={handleCreate}
          />
          <button type="button">Elsewhere</button>
        </PatternSuggestionsProvider>
      </main>
    ),
  });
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
      // With "b" selected in "abc", this reads "a¦b¦c".
      const mark = from === to ? "¦" : `¦${text.slice(from, to)}¦`;
      return text.slice(0, from) + mark + text.slice(to);
    },
    close,
  };
}

export type PatternEditorPage = Awaited<ReturnType<typeof openPatternEditor>>;
