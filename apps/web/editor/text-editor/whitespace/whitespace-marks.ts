import { Decoration, type DecorationSet, MatchDecorator, ViewPlugin } from "@codemirror/view";
import { whitespaceClasses } from "../../../ui/index.ts";

const spaceMark = Decoration.mark({ class: whitespaceClasses.space });
const tabMark = Decoration.mark({ class: whitespaceClasses.tab });

const blanks = new MatchDecorator({
  regexp: /\t| +/g,
  decoration: ([run]) => (run === "\t" ? tabMark : spaceMark),
  boundary: /[^ \t]/,
});

/** Makes spaces and tabs visible. */
export const whitespaceMarks = ViewPlugin.define(
  (view) => ({
    decorations: blanks.createDeco(view) as DecorationSet,
    update(update) {
      this.decorations = blanks.updateDeco(update, this.decorations);
    },
  }),
  { decorations: ({ decorations }) => decorations },
);
