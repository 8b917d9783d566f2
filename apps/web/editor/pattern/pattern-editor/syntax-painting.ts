/*
 * Turns the parsed tokens of the pattern into CodeMirror marks. The colours come first, cut where
 * the selection begins and ends, and after them the marks for what is related to the token at the
 * cursor. The painter takes its tokens from the parse result, colours those within the painted
 * stretch, and paints anew when one of its inputs differs between two states. Decorations are
 * shared through one cache for the whole module, and ranges are clamped to the document before
 * they become marks.
 */
import type { EditorState, Extension, Range } from "@codemirror/state";
import {
  Decoration,
  type DecorationSet,
  type EditorView,
  ViewPlugin,
  type ViewUpdate,
} from "@codemirror/view";
import { getOwningToken, getTokenAtOffset, type Token } from "@sievelab/regex-parser";
import { clamp } from "../../../page/index.ts";
import {
  getTokenClassName,
  type StyledTokenRun,
  toStyledTokenRuns,
} from "../../../regex-display/index.ts";
import { paintedStretch, paintedStretchField } from "./painted-stretch.ts";
import { getParseResult } from "./parse-field.ts";
import { regexParserFacet } from "./parser-binding.ts";
import { getRelatedRanges } from "./related-tokens.ts";
import { unbrokenParts } from "./unbroken-parts.ts";

interface Span {
  start: number;
  end: number;
}

/** Keeps both ends of a range within a text of this length. */
export function clampRange({ start, end }: Span, length: number): Span {
  return { start: clamp(start, 0, length), end: clamp(end, 0, length) };
}

/** The class of the outline around a token that is hovered; none while nothing is coloured. */
export function getTokenOutlineClassName(token: Token, state: EditorState): string | undefined {
  if (!state.facet(regexParserFacet).colorizeSyntax) return undefined;
  return getTokenClassName(getOwningToken(token), "token syntaxMouseover");
}

/** One mark for each look, so that an unchanged stretch is recognised as such and left alone. */
const marks = new Map<string, Decoration>();

function getMark(className: string): Decoration {
  let mark = marks.get(className);
  if (!mark) {
    mark = Decoration.mark({ class: className });
    marks.set(className, mark);
  }
  return mark;
}

/** Colours the runs of a pattern; where they are selected, the selection shows through. */
export function paintTokens(
  runs: readonly StyledTokenRun[],
  selection: Span | null,
  length: number,
): Range<Decoration>[] {
  const painted: Range<Decoration>[] = [];
  const paint = (className: string | undefined, start: number, end: number) => {
    // CodeMirror throws on a mark without length, so the empty pieces that the cuts below leave
    // behind have to be dropped here.
    if (className && start < end) painted.push(getMark(className).range(start, end));
  };
  for (const run of runs) {
    const { start, end } = clampRange(run.position, length);
    const { style } = run;
    // Without a selection both cuts fall on the end of the run, and the first piece is all of it.
    // With 1–4 selected, a run at 2–5 is cut at 2 and 4: nothing before, 2–4 selected, 4–5 in its
    // plain style.
    const from = selection ? clamp(selection.start, start, end) : end;
    const to = selection ? clamp(selection.end, start, end) : end;
    paint(style, start, from);
    paint(style ? `${style} selected` : "selected", from, to);
    paint(style, to, end);
  }
  return painted;
}

class SyntaxPainter {
  decorations: DecorationSet;

  constructor(view: EditorView) {
    this.decorations = this.#paint(view);
  }

  update({ view, startState, state, selectionSet, focusChanged }: ViewUpdate): void {
    // Focus counts as well, because the marks for the cursor's token are there only while the
    // editor has it. The parse results are compared by identity.
    const isOutdated =
      selectionSet ||
      focusChanged ||
      state.field(paintedStretchField) !== startState.field(paintedStretchField) ||
      getParseResult(state) !== getParseResult(startState) ||
      state.facet(regexParserFacet).colorizeSyntax !==
        startState.facet(regexParserFacet).colorizeSyntax;
    if (isOutdated) this.decorations = this.#paint(view);
  }

  #paint(view: EditorView): DecorationSet {
    const { state } = view;
    const { tokens } = getParseResult(state);
    const { length } = state.doc;
    const { from, to, head, empty } = state.selection.main;
    const stretch = state.field(paintedStretchField);
    const visibleTokens = tokens.filter(
      ({ position }) => position.end > stretch.from && position.start < stretch.to,
    );
    const painted = state.facet(regexParserFacet).colorizeSyntax
      ? paintTokens(
          toStyledTokenRuns(visibleTokens),
          empty ? null : { start: from, end: to },
          length,
        )
      : [];

    // Looks through all tokens, not just the visible ones, so related ranges are marked outside
    // the stretch too. A selection that is not empty has no such marks.
    const cursorToken = view.hasFocus && empty && getTokenAtOffset(tokens, head).containingToken;
    if (cursorToken) {
      for (const range of getRelatedRanges(cursorToken)) {
        const { start, end } = clampRange(range, length);
        if (start < end) painted.push(getMark("cursorover").range(start, end));
      }
    }
    // The ranges have to be sorted: those for the cursor were appended last but may start before
    // the colours.
    return Decoration.set(painted, true);
  }
}

/** Colours the pattern and marks what belongs to the token at the cursor. */
export const syntaxPainting: Extension = [
  paintedStretch,
  ViewPlugin.fromClass(SyntaxPainter, { decorations: ({ decorations }) => decorations }),
  unbrokenParts,
];
