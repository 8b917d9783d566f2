/*
 * Marks the visible lines whose first letter runs from right to left with a `dir` attribute, and
 * does so again when the text or the viewport changes. Other lines get no mark.
 */
import { type Extension, RangeSetBuilder } from "@codemirror/state";
import { Decoration, type DecorationSet, type EditorView, ViewPlugin } from "@codemirror/view";
import { rightToLeft } from "./right-to-left.ts";

const fromRight = Decoration.line({ attributes: { dir: "rtl" } });

/** The first letter of a text says which way it runs. */
function runsFromRight(text: string): boolean {
  const [first] = /\p{L}/u.exec(text) ?? [];
  return first !== undefined && rightToLeft.test(first);
}

function markLines({ state, visibleRanges }: EditorView): DecorationSet {
  const builder = new RangeSetBuilder<Decoration>();
  let marked = -1;
  for (const { from, to } of visibleRanges) {
    for (let pos = from; pos <= to; ) {
      const line = state.doc.lineAt(pos);
      // Two visible ranges may lie in one long line; it is marked once, and the builder gets its
      // positions in ascending order.
      if (line.from > marked && runsFromRight(line.text)) {
        builder.add(line.from, line.from, fromRight);
      }
      marked = line.from;
      // Steps over the line break; with `pos <= to`, an empty line at the very end is still
      // visited.
      pos = line.to + 1;
    }
  }
  return builder.finish();
}

/** Gives each line the direction of its text. */
export const lineDirections: Extension = ViewPlugin.define(
  (view) => ({
    decorations: markLines(view),
    update(update) {
      if (update.docChanged || update.viewportChanged) this.decorations = markLines(update.view);
    },
  }),
  { decorations: ({ decorations }) => decorations },
);
