import { type EditorState, StateEffect, StateField } from "@codemirror/state";
import { hasDocumentTextChanged, matchLookupFacet } from "../../text-editor/index.ts";
import { emptyMatchGroupIndex, type MatchGroupLookup } from "./match-group-index.ts";

/** What an editor knows of the matches in its text. */
export interface MatchLookupState {
  lookup: MatchGroupLookup;
  /** The lookup does not describe the present text. */
  isPending: boolean;
}

export const setMatchLookup = StateEffect.define<MatchLookupState>();

/** Holds the matches of an editor's text; any change of the text makes them pending. */
export const matchLookupField = StateField.define<MatchLookupState>({
  create: () => ({ lookup: emptyMatchGroupIndex, isPending: true }),
  update(value, { docChanged, startState, state, effects }) {
    let next = value;
    if (docChanged && !value.isPending && hasDocumentTextChanged(startState, state)) {
      next = { ...value, isPending: true };
    }
    for (const effect of effects) {
      if (effect.is(setMatchLookup)) next = effect.value;
    }
    return next;
  },
  provide: (field) =>
    matchLookupFacet.from(field, ({ lookup, isPending }) =>
      isPending ? emptyMatchGroupIndex : lookup,
    ),
});

/** The lookup to ask for positions of the present text; while it is pending, one without groups. */
export function getMatchLookup(state: EditorState): MatchGroupLookup {
  return isMatchLookupReady(state) ? state.field(matchLookupField).lookup : emptyMatchGroupIndex;
}

export function isMatchLookupReady(state: EditorState): boolean {
  return state.field(matchLookupField, false)?.isPending === false;
}
