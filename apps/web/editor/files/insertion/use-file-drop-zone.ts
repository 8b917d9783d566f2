import type { EditorView } from "@codemirror/view";
import { type RefObject, useCallback, useEffect, useState } from "react";

/** Gives the element that the places to drop files are shown in, while files are dragged over an editor. */
export function useFileDropZone(editor: RefObject<EditorView | null>) {
  const [dropZoneContainer, setDropZoneContainer] = useState<Element | null>(null);
  const hideDropZone = useCallback(() => setDropZoneContainer(null), []);

  useEffect(() => {
    const element = editor.current?.dom;
    const container = element?.parentElement;
    if (!element || !container) return;
    const listening = new AbortController();
    // Before the editor, which would put the files in as it thinks best.
    const options = { capture: true, signal: listening.signal };

    element.addEventListener(
      "dragover",
      (event) => {
        if (!event.dataTransfer?.types.includes("Files")) return;
        event.preventDefault();
        event.dataTransfer.dropEffect = "copy";
        setDropZoneContainer(container);
      },
      options,
    );
    element.addEventListener(
      "dragleave",
      ({ relatedTarget }) => {
        if (!isInside(container, relatedTarget)) hideDropZone();
      },
      options,
    );
    element.addEventListener(
      "drop",
      (event) => {
        if (!event.dataTransfer?.files.length) return;
        hideDropZone();
        if (areWorkspaces(event.dataTransfer)) return;
        event.preventDefault();
        event.stopPropagation();
      },
      options,
    );
    return () => listening.abort();
  }, [editor, hideDropZone]);

  return { dropZoneContainer, hideDropZone };
}

/** Whether only workspace files are dropped: a page leaves them to the shell, which opens each in a tab. */
export function areWorkspaces({ files }: DataTransfer): boolean {
  return [...files].every(({ name }) => /\.svlb$/i.test(name));
}

/** Whether a drag goes on within an element. */
export function isInside(container: Element, target: EventTarget | null): boolean {
  return target instanceof Node && container.contains(target);
}
