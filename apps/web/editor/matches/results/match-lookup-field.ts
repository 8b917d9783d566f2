import {
  type ChangeDesc,
  ChangeSet,
  type EditorState,
  StateEffect,
  StateField,
} from "@codemirror/state";
import type { EditorView } from "@codemirror/view";
import { hasDocumentTextChanged, matchLookupFacet } from "../../text-editor/index.ts";
import { emptyMatchGroupIndex, type MatchGroupIndex } from "./match-group-index.ts";
import type { MatchSpans } from "./match-spans.ts";

/** What an editor knows of the matches in its text. */
interface MatchLookupState {
  /** Of the last text whose matches were known. */
  lookup: MatchGroupIndex;
  /** What happened to that text since then. */
  changes: ChangeDesc;
  /** The matches of the present text are not known yet. */
  isPending: boolean;
  /** What can be painted while the lookup is pending. */
  preview?: MatchSpans | null;
}

/** Tells the matches of the present text; null begins to wait for others. */
const setMatchLookup = StateEffect.define<MatchGroupIndex | null>();

/** Tells where the matches of the present text stand, before its lookup comes. */
export const setMatchPreview = StateEffect.define<MatchSpans | null>();

/** Holds the matches of an editor's text; any change of the text makes them pending. */
export const matchLookupField = StateField.define<MatchLookupState>({
  create: ({ doc }) => ({
    lookup: emptyMatchGroupIndex,
    changes: ChangeSet.empty(doc.length),
    isPending: true,
  }),
  update(value, { docChanged, changes, startState, state, effects }) {
    let next = value;
    if (docChanged && hasDocumentTextChanged(startState, state)) {
      const { lookup } = value;
      next = { lookup, changes: value.changes.composeDesc(changes), isPending: true };
    }
    for (const effect of effects) {
      if (effect.is(setMatchLookup)) {
        next = effect.value
          ? { lookup: effect.value, changes: ChangeSet.empty(state.doc.length), isPending: false }
          : { ...next, isPending: true };
      }
      if (effect.is(setMatchPreview)) next = { ...next, isPending: true, preview: effect.value };
    }
    return next;
  },
  provide: (field) =>
    matchLookupFacet.from(field, ({ lookup, isPending }) =>
      isPending ? emptyMatchGroupIndex : lookup,
    ),
});

/** Has an editor show the matches of its text; null while they are awaited. */
export function showMatches(view: EditorView, lookup: MatchGroupIndex | null): void {
  const shown = view.state.field(matchLookupField);
  if (lookup === (shown.isPending ? null : shown.lookup)) return;
  view.dispatch({ effects: setMatchLookup.of(lookup) });
}

/** What to paint behind the present text; null while nothing is known of it. */
export function getMatchSpans(state: EditorState): MatchSpans | null {
  const value = state.field(matchLookupField, false);
  return (value?.isPending ? value.preview : value?.lookup) ?? null;
}

/** The lookup to ask for positions of the present text; while it is pending, one without groups. */
export function getMatchLookup(state: EditorState): MatchGroupIndex {
  const value = state.field(matchLookupField, false);
  return value && !value.isPending ? value.lookup : emptyMatchGroupIndex;
}
