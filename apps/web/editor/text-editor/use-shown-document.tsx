import type { EditorView } from "@codemirror/view";
import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { type RootState, shallowEqual, useAppSelector } from "../../store/index.ts";
import { describeShownDocument, type ShownDocument, showDocument } from "./shown-document.ts";

const ShownDocumentsContext = createContext(new Map<string, ShownDocument>());

/** Remembers how the documents of a workspace were shown, while no editor shows them. */
export function ShownDocumentsProvider({ children }: { children: ReactNode }) {
  const [documents] = useState(() => new Map<string, ShownDocument>());
  const owners = useAppSelector(selectOwnerKeys, shallowEqual);
  const lastOwners = useRef(owners);
  // Only after the editor has noted how it showed what is deleted.
  useEffect(() => {
    const deleted = lastOwners.current.filter((owner) => !owners.includes(owner));
    lastOwners.current = owners;
    for (const key of documents.keys()) {
      if (deleted.some((owner) => key.startsWith(owner))) documents.delete(key);
    }
  }, [owners, documents]);
  return <ShownDocumentsContext value={documents}>{children}</ShownDocumentsContext>;
}

/** What can be deleted together with its documents, whose keys begin with its own. */
function selectOwnerKeys({ regexEditor, unitTests, textPipeline }: RootState): string[] {
  const owners = [...regexEditor.testStrings, ...unitTests.tests, ...textPipeline.layers];
  return owners.map(({ key }) => key);
}

/**
 * Gives each document its own undo history, cursor and line breaks, also when it comes back into an
 * editor made anew. New texts of the document that is shown are the owner's to pass on. Nothing is kept
 * of one without a key.
 */
export function useShownDocument(
  view: EditorView | null,
  documentKey: string | null,
  text: string,
): void {
  const documents = useContext(ShownDocumentsContext);
  const lastKey = useRef(documentKey);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only with another document
  useLayoutEffect(() => {
    if (!view || documentKey === null) return;
    const before = documents.get(documentKey);
    // An editor is made with the text of its first document.
    if (before?.text === text || lastKey.current !== documentKey) showDocument(view, text, before);
    lastKey.current = documentKey;
    return () => {
      documents.set(documentKey, describeShownDocument(view));
    };
  }, [view, documentKey, documents]);
}
