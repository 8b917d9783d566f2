/*
 * Checks the facts for a cursor, for plain selections and for selections over matches, all in a
 * text of three lines with two letters each. A made-up lookup stands for the matches.
 */
import { EditorState } from "@codemirror/state";
import { expect, test } from "vitest";
import type { MatchGroup } from "../../../engines/index.ts";
import { type MatchLookup, matchLookupFacet } from "./match-lookup.ts";
import { getSelectionFacts } from "./selection-facts.ts";

function group(match: number, groupNum: number, groupName?: string): MatchGroup {
  return { match, groupNum, groupName, isParticipating: true, start: 0, end: 1, content: "" };
}

function lookUp(...groups: MatchGroup[]): MatchLookup {
  return {
    // Counts distinct matches, not groups: groups 0 and 2 of match 3 make one match, which is then
    // named with its group.
    countMatchesOverlapping: () => new Set(groups.map(({ match }) => match)).size,
    forEachGroupOverlapping: (from, to, visit) => {
      for (const each of groups) if (from < to) visit(each, from, to);
    },
  };
}

test.each<[string, [number, number], MatchLookup | null, string[]]>([
  ["a cursor", [4, 4], lookUp(group(0, 0)), ["Line 2, column 2"]],
  ["one character", [0, 1], null, ["Line 1, column 2", "1 character"]],
  ["several lines", [1, 6], null, ["Line 3, column 1", "5 characters", "2 line breaks"]],
  ["a match", [0, 1], lookUp(group(0, 0)), ["Match 1"]],
  ["a group", [0, 1], lookUp(group(3, 0), group(3, 2)), ["Match 4", "Group 2"]],
  ["a named group", [0, 1], lookUp(group(3, 0), group(3, 2, "word")), ["Match 4", "Group `word`"]],
  ["two matches", [0, 1], lookUp(group(0, 0), group(1, 0), group(1, 1)), ["2 matches"]],
])("%s", (_, [anchor, head], lookup, expected) => {
  const state = EditorState.create({
    doc: "ab\ncd\nef",
    selection: { anchor, head },
    extensions: lookup ? matchLookupFacet.of(lookup) : [],
  });
  const facts = getSelectionFacts(state, String);
  // With a lookup and a selection, the position and the character count come first and are cut
  // off, so that these cases list only what is said of matches.
  expect(lookup && anchor !== head ? facts.slice(2) : facts).toEqual(expected);
});
