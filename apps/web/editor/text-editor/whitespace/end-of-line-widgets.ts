import { RangeSetBuilder } from "@codemirror/state";
import {
  Decoration,
  type DecorationSet,
  type EditorView,
  type PluginValue,
  ViewPlugin,
  type ViewUpdate,
  WidgetType,
} from "@codemirror/view";
import { getContentEnd } from "../line-endings/line-break-pairs.ts";
import styles from "./whitespace.module.css";

class EndOfLineWidget extends WidgetType {
  readonly #sign: string;

  constructor(sign: string) {
    super();
    this.#sign = sign;
  }

  override eq(other: EndOfLineWidget) {
    return other.#sign === this.#sign;
  }

  toDOM() {
    const element = document.createElement("span");
    element.className = styles.lineEnd!;
    element.dataset.role = "eol-widget";
    // A screen reader would say it at the end of every line.
    element.ariaHidden = "true";
    element.textContent = this.#sign;
    return element;
  }

  override ignoreEvent() {
    return false;
  }
}

const signs = {
  "\n": Decoration.widget({ widget: new EndOfLineWidget("↵"), side: 1 }),
  "\r": Decoration.widget({ widget: new EndOfLineWidget("CR"), side: 1 }),
};

/** For the label of the "\r" before a sign; inclusive marks go around what stands in a range. */
const returnMark = Decoration.mark({ class: styles.return, inclusive: true });

function markVisibleLineEnds({ state, visibleRanges }: EditorView): DecorationSet {
  const sign = signs[state.lineBreak === "\r" ? "\r" : "\n"];
  const builder = new RangeSetBuilder<Decoration>();
  let marked = -1;
  for (const { from, to } of visibleRanges) {
    for (let pos = from; pos <= to; ) {
      const line = state.doc.lineAt(pos);
      // Two visible ranges can lie on one line whose middle is left out.
      if (line.to <= to && line.to < state.doc.length && line.to > marked) {
        const end = getContentEnd(state.doc, line.to);
        if (end < line.to) builder.add(end, line.to, returnMark);
        builder.add(line.to, line.to, sign);
        marked = line.to;
      }
      pos = line.to + 1;
    }
  }
  return builder.finish();
}

class EndOfLineMarks implements PluginValue {
  decorations: DecorationSet;

  constructor(view: EditorView) {
    this.decorations = markVisibleLineEnds(view);
  }

  update({ docChanged, viewportChanged, startState, view }: ViewUpdate) {
    if (docChanged || viewportChanged || startState.lineBreak !== view.state.lineBreak) {
      this.decorations = markVisibleLineEnds(view);
    }
  }
}

/** Shows a sign where a line ends, which is no part of the text and leaves with no copy. */
export const endOfLineWidgets = ViewPlugin.fromClass(EndOfLineMarks, {
  decorations: ({ decorations }) => decorations,
});
