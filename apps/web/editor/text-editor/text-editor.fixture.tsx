/*
 * Puts a text editor into a page together with an owner that holds its text in React state, and
 * gives tests a handle to both. A change goes from the editor to the owner's state and back
 * through replaceEditorText. The handle is ready once the editor has reported its view.
 */
import type { EditorView } from "@codemirror/view";
import { type ReactNode, useEffect, useLayoutEffect, useState } from "react";
import { drawPage } from "../../frame/page-around.fixture.tsx";
import { type Settings, settingsUpdated } from "../../store/index.ts";
import { getDocumentText } from "./document-text.ts";
import { replaceEditorText } from "./replace-editor-text.ts";
import { TextEditor, type TextEditorProps } from "./text-editor.tsx";

interface OwnerProps {
  text?: string;
  props?: TextEditorProps;
  /** How long the owner takes to draw itself, in milliseconds. */
  slowness?: number;
  /** Stands beside the editor. */
  renderBeside?: (view: EditorView) => ReactNode;
}

interface OwnedEditor {
  view: EditorView;
  /** Every text that the editor has reported. */
  changes: string[];
  setText: (text: string) => void;
  /**
   * Replaces the whole record: what is left out falls back to the editor's defaults, even if it
   * was given at the start.
   */
  setProps: (props: TextEditorProps) => void;
}

/** Owns the text of an editor and passes every change back to it. */
function Owner({
  text: firstText = "",
  props: firstProps = {},
  slowness = 0,
  renderBeside,
  onReady,
}: OwnerProps & { onReady: (editor: OwnedEditor) => void }) {
  const [view, setView] = useState<EditorView | null>(null);
  const [text, setText] = useState(firstText);
  const [props, setProps] = useState(firstProps);
  const [changes] = useState<string[]>([]);
  // Kept in state because a new onChange at each render would set all options of the editor anew.
  const [handleChange] = useState(() => (changed: string) => {
    changes.push(changed);
    setText(changed);
  });
  const drawnAt = performance.now() + slowness;
  // Blocks the page on purpose, again at each render of the owner.
  while (performance.now() < drawnAt);

  useLayoutEffect(() => replaceEditorText(view, text), [view, text]);
  useEffect(() => {
    if (view) onReady({ view, changes, setText, setProps });
  }, [view, changes, onReady]);
  return (
    <>
      <TextEditor defaultValue={firstText} onCreate={setView} onChange={handleChange} {...props} />
      {view && renderBeside?.(view)}
    </>
  );
}

export type EditorPage = Awaited<ReturnType<typeof openEditorPage>>;

/** Shows one editor in the page. */
export async function openEditorPage({
  settings = {},
  ...owner
}: OwnerProps & { settings?: Partial<Settings> } = {}) {
  // Only a placeholder: the promise below runs its function at once, so the real one is in place
  // before the page is drawn.
  let handleReady = (_: OwnedEditor) => {};
  const ready = new Promise<OwnedEditor>((resolve) => {
    handleReady = resolve;
  });
  const { store, close } = await drawPage({
    element: (
      <div style={{ display: "grid", height: 300, width: 420 }}>
        <Owner {...owner} onReady={handleReady} />
      </div>
    ),
    change: (state) => ({ settings: { ...state.settings, ...settings } }),
  });
  const editor = await ready;
  return {
    ...editor,
    // Reads the editor itself, not the owner's copy, which can lag behind.
    getText: () => getDocumentText(editor.view.state),
    changeSettings: (next: Partial<Settings>) => store.dispatch(settingsUpdated(next)),
    close,
  };
}
