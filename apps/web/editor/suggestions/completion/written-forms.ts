import { MapMode, StateEffect, StateField } from "@codemirror/state";
import { getOwningToken, getTokenAtOffset } from "@sievelab/regex-parser";
import { getParseResult } from "../../pattern/index.ts";
import { setSlotSession } from "../sessions/slot-session-field.ts";
import type { EditorTarget } from "./completion-option.ts";

/** Notes that a suggestion wrote a form which starts here, in UTF-16 code units of the new pattern. */
export const noteWrittenForm = StateEffect.define<number>();

/** Where the forms start that suggestions wrote, as long as the user goes on writing in them. */
export const writtenFormsField = StateField.define<readonly number[]>({
  create: () => [],
  update(starts, { docChanged, changes, selection, effects }) {
    const isElsewhere =
      selection && !docChanged && !effects.some((each) => each.is(setSlotSession));
    if (isElsewhere) return starts.length ? [] : starts;
    const written = effects.flatMap((each) => (each.is(noteWrittenForm) ? [each.value] : []));
    if (!written.length && (!starts.length || !docChanged)) return starts;
    const kept = starts
      .map((start) => changes.mapPos(start, 1, MapMode.TrackDel))
      .filter((start) => start !== null);
    return [...kept, ...written];
  },
});

/**
 * Goes over the closing bracket that a suggestion wrote when the user types it too; false when the
 * cursor does not stand before one.
 */
export function typeOverWrittenEnd({ state, dispatch }: EditorTarget, text: string): boolean {
  const { head, empty } = state.selection.main;
  const { containingToken: end } = getTokenAtOffset(getParseResult(state).tokens, head);
  if (!empty || end?.string !== text || end.position.start !== head) return false;
  const form = getOwningToken(end);
  if (form === end || !state.field(writtenFormsField).includes(form.position.start)) return false;
  dispatch(
    state.update({
      selection: { anchor: head + text.length },
      // Forms around this one are still being written.
      effects: setSlotSession.of(null),
      scrollIntoView: true,
      userEvent: "input.type",
    }),
  );
  return true;
}
