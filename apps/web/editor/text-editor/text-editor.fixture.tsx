import "../../ui/styles/index.css";
import type { EditorView } from "@codemirror/view";
import { configureStore } from "@reduxjs/toolkit";
import { type ReactNode, useLayoutEffect, useState } from "react";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import {
  appReducer,
  createPageValue,
  type PageValue,
  type Settings,
  settingsUpdated,
  usePageValue,
} from "../../state/index.ts";
import { TooltipProvider } from "../../ui/index.ts";
import { getDocumentText } from "./document-text.ts";
import { replaceEditorText } from "./replace-editor-text.ts";
import { TextEditor, type TextEditorProps } from "./text-editor.tsx";

interface EditorPageOptions {
  text?: string;
  props?: TextEditorProps;
  settings?: Partial<Settings>;
  /** Stands beside the editor. */
  renderBeside?: (view: EditorView) => ReactNode;
}

interface OwnerProps extends Pick<EditorPageOptions, "renderBeside"> {
  text: string;
  owned: PageValue<string>;
  shownProps: PageValue<TextEditorProps>;
  handleChange: (text: string) => void;
  onReady: (view: EditorView) => void;
}

function Owner({ text, owned, shownProps, handleChange, renderBeside, onReady }: OwnerProps) {
  const [view, setView] = useState<EditorView | null>(null);
  const value = usePageValue(owned);
  const props = usePageValue(shownProps);
  useLayoutEffect(() => {
    replaceEditorText(view, value);
    if (view) onReady(view);
  }, [view, value, onReady]);
  return (
    <>
      <TextEditor defaultValue={text} onCreate={setView} onChange={handleChange} {...props} />
      {view && renderBeside?.(view)}
    </>
  );
}

/** Shows one editor in a page, whose owner passes every text back to it. */
export async function openEditorPage({
  text = "",
  props = {},
  settings = {},
  renderBeside,
}: EditorPageOptions = {}) {
  const store = configureStore({ reducer: appReducer });
  store.dispatch(settingsUpdated(settings));
  const owned = createPageValue(text);
  const shownProps = createPageValue(props);
  const changes: string[] = [];

  function handleChange(changed: string) {
    changes.push(changed);
    owned.set(changed);
  }

  const root = document.getElementById("root") ?? document.body;
  root.style.cssText = "display: grid; height: 300px; width: 420px";
  const view = await new Promise<EditorView>((resolve) =>
    createRoot(root).render(
      <Provider store={store}>
        <TooltipProvider>
          <Owner {...{ text, owned, shownProps, handleChange, renderBeside, onReady: resolve }} />
        </TooltipProvider>
      </Provider>,
    ),
  );
  await document.fonts.ready;
  return {
    view,
    changes,
    getText: () => getDocumentText(view.state),
    /** What the owner holds, and passes down. */
    getOwnedText: owned.get,
    setOwnedText: owned.set,
    setProps: (next: TextEditorProps) => shownProps.set(next),
    changeSettings: (next: Partial<Settings>) => store.dispatch(settingsUpdated(next)),
  };
}
