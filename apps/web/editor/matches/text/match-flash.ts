/*
 * Outlines a match group in the editor for a moment after a click on it elsewhere. The click
 * arrives as a page event, and the plugin answers with one transaction that scrolls to the group
 * and carries its range and colour as an effect. The state field turns that effect into marks, and
 * a timer later sends the same effect with null to remove them. The marks live in the editor
 * state; the plugin keeps only the view and the timer.
 */
import { type Extension, StateEffect, StateField } from "@codemirror/state";
import {
  Decoration,
  type DecorationSet,
  EditorView,
  type PluginValue,
  ViewPlugin,
} from "@codemirror/view";
import { getMatchGroupRange } from "../../../engines/index.ts";
import { type AppEventListener, appEvents, clamp } from "../../../page/index.ts";
import { createHoverOutlineMarks } from "../../text-editor/index.ts";
import { getMatchBorder } from "../results/match-colors.ts";

/** How long a group stays outlined, in milliseconds. */
const FLASH_DURATION = 2000;

interface Flash {
  start: number;
  end: number;
  color: string;
}

const flashGroup = StateEffect.define<Flash | null>();

const flashField = StateField.define<DecorationSet>({
  create: () => Decoration.none,
  update(marks, { docChanged, effects, newDoc }) {
    for (const effect of effects) {
      if (!effect.is(flashGroup)) continue;
      if (!effect.value) return Decoration.none;
      const { color, ...range } = effect.value;
      const outline = createHoverOutlineMarks({ primary: range }, newDoc.length, { color });
      return Decoration.set(outline, true);
    }
    // An edit drops the outline instead of moving it along, so the marks never stand at positions
    // of the former text.
    return docChanged ? Decoration.none : marks;
  },
  provide: (field) => EditorView.decorations.from(field),
});

class MatchFlasher implements PluginValue {
  readonly #view: EditorView;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(view: EditorView) {
    this.#view = view;
    appEvents.on("matchGroup:click", this.#showGroup);
  }

  destroy(): void {
    appEvents.off("matchGroup:click", this.#showGroup);
    // A timer left running would dispatch to a view that is already destroyed.
    clearTimeout(this.#timer);
  }

  readonly #showGroup: AppEventListener<"matchGroup:click"> = (_event, group) => {
    const range = getMatchGroupRange(group);
    if (!range) return;
    const { length } = this.#view.state.doc;
    // The group may reach past the text that the editor holds now: in a text of 10 characters,
    // 8–15 becomes 8–10.
    const start = clamp(range.start, 0, length);
    const end = clamp(range.end, 0, length);
    this.#view.dispatch({
      effects: [
        flashGroup.of({ start, end, color: getMatchBorder(group) }),
        EditorView.scrollIntoView(start, { y: "center" }),
      ],
    });
    // A second click starts the two seconds anew; the first timer would otherwise remove the new
    // outline too early.
    clearTimeout(this.#timer);
    this.#timer = setTimeout(
      () => this.#view.dispatch({ effects: flashGroup.of(null) }),
      FLASH_DURATION,
    );
  };
}

/** Scrolls to a group that was clicked in another panel, and outlines it for a moment. */
export const matchFlashExtension: Extension = [
  flashField,
  ViewPlugin.define((view) => new MatchFlasher(view)),
];
