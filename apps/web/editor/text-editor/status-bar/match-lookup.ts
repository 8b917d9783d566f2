import { Facet } from "@codemirror/state";
import type { MatchGroup } from "../../../engines/index.ts";

/** Finds the match groups in a range of the text; positions in UTF-16 code units. */
export interface MatchLookup {
  /** How many matches have a group in the range. */
  countMatchesOverlapping(from: number, to: number): number;
  /** Visits the group of the highest priority last. */
  forEachGroupOverlapping(
    from: number,
    to: number,
    visit: (group: MatchGroup, start: number, end: number) => void,
  ): void;
}

/**
 * The matches of an editor's text, of which the status bar tells. The field that holds them provides
 * it: `provide: (field) => matchLookupFacet.from(field, ({ lookup }) => lookup)`.
 */
export const matchLookupFacet = Facet.define<MatchLookup, MatchLookup | null>({
  combine: ([lookup = null]) => lookup,
});
