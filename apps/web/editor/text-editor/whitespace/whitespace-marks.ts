import {
  Decoration,
  type DecorationSet,
  EditorView,
  highlightSpecialChars,
  MatchDecorator,
  ViewPlugin,
} from "@codemirror/view";
import {
  getCharacterLabel,
  tabClass,
  tellingSpaceClass,
  visibleSpacesClass,
} from "../../../ui/index.ts";
import styles from "./whitespace.module.css";

const visibleSpaces = EditorView.contentAttributes.of({
  class: `${visibleSpacesClass} ${styles.text}`,
});

const marks: Record<string, Decoration> = {
  // Alone at the end of a line; the font itself sees that several stand together.
  " ": Decoration.mark({ class: tellingSpaceClass }),
  // The browser takes the sign of the space for other blanks too.
  "\t": Decoration.mark({ class: `${tabClass} ${styles.bare}` }),
  "\u00a0": Decoration.mark({ class: styles.bare }),
};

const markedBlanks = new MatchDecorator({
  regexp: /[\t\u00a0]|(?<! ) (?=\r?$)/g,
  decoration: ([blank]) => marks[blank]!,
});

const blankMarks = ViewPlugin.define(
  (view) => ({
    decorations: markedBlanks.createDeco(view) as DecorationSet,
    update(update) {
      this.decorations = markedBlanks.updateDeco(update, this.decorations);
    },
  }),
  { decorations: ({ decorations }) => decorations },
);

/** Makes spaces and tabs visible. */
export const whitespaceMarks = [visibleSpaces, blankMarks];

/** Shows invisible characters by their names. */
export const specialCharacterLabels = highlightSpecialChars({
  render(code, description) {
    const element = document.createElement("span");
    // A line feed stands inside a line only where carriage returns end the lines.
    const isLineBreak = code === 10;
    element.className = (isLineBreak ? styles.lineBreak : styles.character)!;
    element.dataset.role = "special-char";
    element.textContent = isLineBreak ? "↵" : getCharacterLabel(String.fromCodePoint(code));
    element.setAttribute("aria-label", description ?? "");
    return element;
  },
});
