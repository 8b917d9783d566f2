import {
  Decoration,
  type DecorationSet,
  type EditorView,
  MatchDecorator,
  ViewPlugin,
  type ViewUpdate,
  WidgetType,
} from "@codemirror/view";
import { getCharacterLabel } from "../../../ui/index.ts";
import styles from "./whitespace.module.css";

/** The control characters that the editor shows by their names, a hundred and more of one kind. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what is looked for
const longRun = /([\0-\x08\x0e-\x1f\x7f-\x9f])\1{99,}/g;

/** Stands for a whole run of one character. */
class RunLabel extends WidgetType {
  readonly #text: string;

  constructor(character: string, length: number) {
    super();
    this.#text = `${getCharacterLabel(character)} × ${length}`;
  }

  override eq(other: RunLabel): boolean {
    return other.#text === this.#text;
  }

  override toDOM(): HTMLElement {
    const element = document.createElement("span");
    element.className = styles.character!;
    element.dataset.role = "special-char";
    element.textContent = this.#text;
    return element;
  }
}

const runs = new MatchDecorator({
  regexp: longRun,
  decoration([, character = ""], { state }, position) {
    const { text, from } = state.doc.lineAt(position);
    const length = countRun(text, position - from);
    return Decoration.replace({ widget: new RunLabel(character, length) });
  },
});

/** Of a long line only a part is drawn, and a match ends with it. */
function countRun(text: string, index: number): number {
  let from = index;
  let to = index;
  while (text[from - 1] === text[index]) from--;
  while (text[to] === text[index]) to++;
  return to - from;
}

/**
 * Draws many equal control characters as one, such as the million at the start of a log file that
 * another program cut: with a name for each, the page would stand still for minutes.
 */
export const specialCharacterRuns = ViewPlugin.fromClass(
  class {
    decorations: DecorationSet;

    constructor(view: EditorView) {
      this.decorations = runs.createDeco(view);
    }

    update(update: ViewUpdate): void {
      this.decorations = runs.updateDeco(update, this.decorations);
    }
  },
  { decorations: (plugin) => plugin.decorations },
);
