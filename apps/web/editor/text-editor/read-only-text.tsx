import type { EditorView } from "@codemirror/view";
import { type ReactNode, useDeferredValue, useLayoutEffect, useRef, useState } from "react";
import { useAppSelector } from "../../store/index.ts";
import { createCopyGuard } from "./copy-guard.ts";
import { replaceEditorText } from "./replace-editor-text.ts";
import { TextEditor } from "./text-editor.tsx";

interface ReadOnlyTextProps {
  text: string;
  ariaLabel: string;
  className?: string;
  placeholder?: ReactNode;
  /** Says why the text only stands in for another one, which is what whoever copies it wants. */
  findObstacle?: () => string | null;
}

/** A text that the user reads and searches, such as a result; a new one keeps what is looked at in place. */
export function ReadOnlyText({ text, findObstacle, ...props }: ReadOnlyTextProps) {
  const { wrapLines, testAreaLineNumbers } = useAppSelector(({ settings }) => settings);
  const [view, setView] = useState<EditorView | null>(null);
  const [firstText] = useState(text);
  const latestFindObstacle = useRef(findObstacle);
  const [copyGuard] = useState(() => createCopyGuard(() => latestFindObstacle.current?.() ?? null));
  // A long text takes a while: the rest of the page, and what was typed, is painted first.
  const shownText = useDeferredValue(text);
  useLayoutEffect(() => {
    replaceEditorText(view, shownText, { preserveScroll: true });
  }, [view, shownText]);
  useLayoutEffect(() => {
    latestFindObstacle.current = findObstacle;
  }, [findObstacle]);
  return (
    <TextEditor
      readOnly
      searchable
      showMatchInfo
      wrapLines={wrapLines}
      showLineNumbers={testAreaLineNumbers}
      defaultValue={firstText}
      onCreate={setView}
      extensions={copyGuard}
      {...props}
    />
  );
}
