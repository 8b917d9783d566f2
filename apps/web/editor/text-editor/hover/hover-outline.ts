/*
 * Turns ranges of text into marks that together draw an outline, and keeps them in step with the
 * hover held in a store. On each update of the view the plugin reads the active hover, asks the
 * caller's function for marks if the record is another one, and hands the resulting set to the
 * editor as its decorations.
 */
import type { EditorState, Range } from "@codemirror/state";
import { Decoration, type DecorationSet, type EditorView, ViewPlugin } from "@codemirror/view";
import { clamp } from "../../../page/index.ts";
import { joinClasses } from "../../../ui/index.ts";
import styles from "./hover-outline.module.css";
import type { HoverStore } from "./hover-store.ts";

interface OutlineRange {
  start: number;
  end: number;
}

/** The ranges to outline: the thing itself, and what belongs to it. */
export interface OutlineHighlight {
  primary?: OutlineRange | null;
  secondary?: OutlineRange | null;
}

interface OutlineLook {
  /** Any CSS colour; that of the surroundings when left out. */
  color?: string;
  className?: string;
}

/** The marks that join into a box around each range, of which the primary one is drawn on top. */
export function createHoverOutlineMarks(
  { primary, secondary }: OutlineHighlight,
  documentLength: number,
  look: OutlineLook = {},
): Range<Decoration>[] {
  return [
    ...outlineRange(secondary, documentLength, look, true),
    ...outlineRange(primary, documentLength, look, false),
  ];
}

function outlineRange(
  range: OutlineRange | null | undefined,
  documentLength: number,
  { color, className }: OutlineLook,
  isRelated: boolean,
): Range<Decoration>[] {
  if (!range || !Number.isFinite(range.start) || !Number.isFinite(range.end)) return [];
  // Ends may come in either order and may lie outside of the text: with a length of 10, a range
  // from 12 to 7 becomes 7 to 10.
  const start = clamp(Math.min(range.start, range.end), 0, documentLength);
  const end = clamp(Math.max(range.start, range.end), 0, documentLength);
  const mark = (shape: "single" | "left" | "mid" | "right", from: number, to: number) =>
    Decoration.mark({
      inclusive: true,
      class: joinClasses(styles[shape], isRelated && styles.related, className),
      attributes: color ? { style: `--token-mouseover-border-color: ${color}` } : undefined,
    }).range(from, to);
  // The editor does not accept empty marks, so a range with nothing left in it gets none.
  if (start === end) return [];
  if (end - start === 1) return [mark("single", start, end)];
  // A range from 4 to 9 gets left at 4 to 5, mid at 5 to 8 and right at 8 to 9. With two
  // characters there is no room for a mid.
  const ends = [mark("left", start, start + 1), mark("right", end - 1, end)];
  return end - start === 2 ? ends : [mark("mid", start + 1, end - 1), ...ends];
}

/** Outlines what is hovered; `getMarks` says where, for what the store holds. */
export function hoverOutlinePlugin<Token extends object>(
  store: HoverStore<Token>,
  getMarks: (token: Token, state: EditorState) => readonly Range<Decoration>[],
) {
  return ViewPlugin.define(
    (): { decorations: DecorationSet; update: (update: { view: EditorView }) => void } => {
      let active: ReturnType<typeof store.getActiveHoverToken> = null;
      return {
        decorations: Decoration.none,
        update({ view: { state } }) {
          const next = store.getActiveHoverToken(state);
          // Comparing the records is enough, since the store keeps the old one while the token
          // stays the same and drops it when the text changes. A change of other state alone does
          // not ask for new marks.
          if (next === active) return;
          active = next;
          // The marks come with the secondary range first and mid before left, so the set has to
          // sort them by position.
          this.decorations = next
            ? Decoration.set(getMarks(next.token, state), true)
            : Decoration.none;
        },
      };
    },
    { decorations: ({ decorations }) => decorations },
  );
}
