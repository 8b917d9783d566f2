import { type Extension, Prec } from "@codemirror/state";
import {
  Decoration,
  type DecorationSet,
  Direction,
  EditorView,
  ViewPlugin,
} from "@codemirror/view";
import type { Token } from "@sievelab/regex-parser";
import { rightToLeft } from "../../text-editor/index.ts";
import { paintedStretchField } from "./painted-stretch.ts";
import { getParseResult } from "./parse-field.ts";

interface Word {
  start: number;
  end: number;
}

const firstToLast = new RegExp(`${rightToLeft.source}(?:.*${rightToLeft.source})?`, "s");

/**
 * The words of a pattern that run from right to left, each from its first such letter to its last. What
 * stands between signs of the syntax is one, however many letters and blanks it has.
 */
export function findWords(tokens: readonly Token[]): Word[] {
  const words: Word[] = [];
  let text = "";
  let start = 0;
  let previous: Token | undefined;
  const finish = () => {
    const word = firstToLast.exec(text);
    if (!word) return;
    const from = start + word.index;
    words.push({ start: from, end: from + word[0].length });
  };
  for (const token of tokens) {
    if (previous?.type === "text" && token.type === "text") {
      text += token.string;
    } else {
      finish();
      text = token.string;
      start = token.position.start;
    }
    previous = token;
  }
  finish();
  return words;
}

const fromRight = Decoration.mark({ attributes: { dir: "rtl" }, bidiIsolate: Direction.RTL });

function markWords({ state }: EditorView): DecorationSet {
  const { from, to } = state.field(paintedStretchField);
  const { length } = state.doc;
  return Decoration.set(
    findWords(getParseResult(state).tokens)
      .filter(({ start, end }) => end > from && start < to && end <= length)
      .map(({ start, end }) => fromRight.range(start, end)),
  );
}

/** A pattern is read from the left, as all code is; only its words have the direction of their letters. */
export const wordDirections: Extension = ViewPlugin.define(
  (view) => ({
    words: markWords(view),
    update({ startState, state }) {
      const isSame =
        getParseResult(startState) === getParseResult(state) &&
        startState.field(paintedStretchField) === state.field(paintedStretchField);
      if (!isSame) this.words = markWords(view);
    },
  }),
  {
    provide: (plugin) => {
      const getWords = (view: EditorView) => view.plugin(plugin)?.words ?? Decoration.none;
      // With the lowest precedence an element holds a whole word, whatever else is marked in it.
      return Prec.lowest([
        EditorView.decorations.of(getWords),
        EditorView.bidiIsolatedRanges.of(getWords),
      ]);
    },
  },
);
