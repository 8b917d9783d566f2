import { type EditorState, StateEffect, StateField } from "@codemirror/state";
import { hasDocumentTextChanged, matchLookupFacet } from "../../text-editor/index.ts";
import type { KnownMatches } from "../preview/match-preview.ts";
import { emptyMatchGroupIndex, type MatchGroupLookup } from "./match-group-index.ts";
import type { MatchSpans } from "./match-spans.ts";

/** What an editor knows of the matches in its text. */
export interface MatchLookupState {
  lookup: MatchGroupLookup;
  /** The lookup does not describe the present text. */
  isPending: boolean;
  /** Of a long text: helps to find the matches of the next one. */
  known?: KnownMatches;
}

interface MatchLookupFieldValue extends MatchLookupState {
  /** What can be painted while the lookup is pending. */
  preview?: MatchSpans;
}

export const setMatchLookup = StateEffect.define<MatchLookupState>();

/** Tells where the matches of the present text stand, before its lookup comes. */
export const setMatchPreview = StateEffect.define<MatchSpans>();

/** Holds the matches of an editor's text; any change of the text makes them pending. */
export const matchLookupField = StateField.define<MatchLookupFieldValue>({
  create: () => ({ lookup: emptyMatchGroupIndex, isPending: true }),
  update(value, { docChanged, startState, state, effects }) {
    let next = value;
    const describesText = !value.isPending || value.preview !== undefined;
    if (docChanged && describesText && hasDocumentTextChanged(startState, state)) {
      next = { lookup: value.lookup, isPending: true };
    }
    for (const effect of effects) {
      if (effect.is(setMatchLookup)) next = effect.value;
      if (effect.is(setMatchPreview) && next.isPending) next = { ...next, preview: effect.value };
    }
    return next;
  },
  provide: (field) =>
    matchLookupFacet.from(field, ({ lookup, isPending }) =>
      isPending ? emptyMatchGroupIndex : lookup,
    ),
});

/** What to paint behind the present text; null while nothing is known of it. */
export function getMatchSpans(state: EditorState): MatchSpans | null {
  const value = state.field(matchLookupField, false);
  return (value?.isPending ? value.preview : value?.lookup) ?? null;
}

/** The lookup to ask for positions of the present text; while it is pending, one without groups. */
export function getMatchLookup(state: EditorState): MatchGroupLookup {
  const value = state.field(matchLookupField, false);
  return value && !value.isPending ? value.lookup : emptyMatchGroupIndex;
}
