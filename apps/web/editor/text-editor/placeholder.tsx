import type { Extension } from "@codemirror/state";
import { Decoration, EditorView, WidgetType } from "@codemirror/view";
import type { ReactNode } from "react";
import { createPortal } from "react-dom";
import styles from "./text-editor.module.css";

class PlaceholderWidget extends WidgetType {
  readonly #element: HTMLElement;

  constructor(element: HTMLElement) {
    super();
    this.#element = element;
  }

  override eq(other: PlaceholderWidget) {
    return other.#element === this.#element;
  }

  toDOM() {
    return this.#element;
  }

  /** The cursor stands before the first word, also when the placeholder has several lines. */
  override coordsAt(element: HTMLElement) {
    const { left, top } = element.getBoundingClientRect();
    const lineHeight = Number.parseFloat(getComputedStyle(element).lineHeight);
    return { left, right: left, top, bottom: top + lineHeight };
  }

  /** Controls inside are pressed, not edited; a click on the words is one into the empty text. */
  override ignoreEvent({ target }: Event) {
    return target !== this.#element;
  }
}

/** Makes the element that `placeholderPlugin` shows and `PlaceholderPortal` fills. */
export function createPlaceholderElement(): HTMLElement {
  const element = document.createElement("span");
  element.className = "cm-placeholder";
  return element;
}

/** Shows an element while the text is empty. */
export function placeholderPlugin(element: HTMLElement): Extension {
  const widget = new PlaceholderWidget(element);
  const shown = Decoration.set(Decoration.widget({ widget, side: 1 }).range(0));
  return EditorView.decorations.compute(["doc"], ({ doc }) =>
    doc.length === 0 ? shown : Decoration.none,
  );
}

/** Renders a placeholder into its element. The pointer reaches the editor through all but controls. */
export function PlaceholderPortal({
  element,
  children,
}: {
  element: HTMLElement;
  children: ReactNode;
}) {
  return createPortal(<span className={styles.placeholder}>{children}</span>, element);
}
