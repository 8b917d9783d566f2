import { Decoration, type DecorationSet, MatchDecorator, ViewPlugin } from "@codemirror/view";
import { whitespaceClasses } from "../../../ui/index.ts";

const spacesMark = Decoration.mark({ class: whitespaceClasses.space });
/** A picture that is not repeated is painted faster, and most spaces stand alone. */
const spaceMark = Decoration.mark({
  class: whitespaceClasses.space,
  attributes: { style: "background-repeat: no-repeat" },
});
const marks: Record<string, Decoration> = {
  " ": spaceMark,
  "\t": Decoration.mark({ class: whitespaceClasses.tab }),
};

const blanks = new MatchDecorator({
  regexp: /\t| +/g,
  decoration: ([run]) => marks[run] ?? spacesMark,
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
