/*
 * Finds the match group at a text position and outlines the hovered one. The tracker reads the
 * groups from the lookup in the editor state and returns one of them with its rectangle; the
 * outline plugin draws a group in its match colour. Both are given the same store, so one must be
 * made for each editor that tracks its own hover.
 */
import type { Extension } from "@codemirror/state";
import { ViewPlugin, type ViewUpdate } from "@codemirror/view";
import { getMatchGroupRange, type MatchGroup } from "../../../engines/index.ts";
import {
  createHoverOutlineMarks,
  getRangeRect,
  type HoverData,
  type HoverFragment,
  type HoverStore,
  HoverTracker,
  hoverOutlinePlugin,
} from "../../text-editor/index.ts";
import { getMatchBorder } from "../results/match-colors.ts";
import { getMatchLookup, matchLookupField } from "../results/match-lookup-field.ts";

class MatchHoverTracker extends HoverTracker<MatchGroup> {
  override update(update: ViewUpdate): void {
    super.update(update);
    // A tooltip must not outlive the results that it tells of.
    const { startState, state } = update;
    // Compares by identity: a new lookup object ends the hover, even one with equal groups. With
    // false, a state without the field gives undefined instead of throwing.
    if (startState.field(matchLookupField, false) !== state.field(matchLookupField, false)) {
      this.clearHover();
    }
  }

  getHoverData(pos: number, fragment: HoverFragment): HoverData<MatchGroup> | null {
    // Empty groups are left out, as they cover no text to point at.
    const groups: { token: MatchGroup; from: number; to: number }[] = [];
    getMatchLookup(this.view.state).forEachGroupAt(pos, (token, from, to) => {
      if (from < to) groups.push({ token, from, to });
    });
    // Where groups overlap, the one that the lookup reports last wins.
    const hovered = groups.at(-1);
    if (!hovered) return null;
    const rect = getRangeRect(this.view, hovered, fragment);
    return { token: hovered.token, matchPos: pos, rect };
  }
}

/** Finds the match group under the pointer and outlines it. */
export function matchHoverExtension(store: HoverStore<MatchGroup>): Extension {
  return [
    ViewPlugin.define((view) => new MatchHoverTracker(view, store)),
    hoverOutlinePlugin(store, (group, { doc }) =>
      createHoverOutlineMarks({ primary: getMatchGroupRange(group) }, doc.length, {
        color: getMatchBorder(group),
      }),
    ),
  ];
}
