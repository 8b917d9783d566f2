/*
 * Builds the text of a substitution from the match tables and the replacement string. The
 * replacement is parsed once into literal texts and group insertions; then the matches are taken
 * in order, and each adds the text since the one before, followed by those parts with its own
 * groups filled in. When extracting, the text between the matches is left out.
 */
import {
  createSubstitutionParserOptions,
  parseSubstitution,
  type Token,
} from "@sievelab/regex-parser";
import type { MatchFindings, Substitution, SubstPayload, SubstWorkerOptions } from "../engine.ts";

/** A part of a replacement: a text as it stands, or what a group holds. */
type ReplacementPart = string | GroupInsertion;

interface GroupInsertion {
  /** Several groups can have one name. The first that took part is inserted. */
  groups: readonly number[];
  changeCase: (text: string) => string;
}

/**
 * Replaces matches for an engine that can only find them, or, to extract, joins the replacements
 * alone. A replacement means what the parser reads in it.
 */
export function replaceMatches(
  { packedMatchResult }: MatchFindings,
  { flags, testString, substString }: SubstPayload,
  { flavor, extractionMode }: SubstWorkerOptions,
): Substitution {
  const { matchGroupOffsets, groupNames = [] } = packedMatchResult;
  // Positions are used to slice a JavaScript string, so they must count UTF-16 units.
  const positions = packedMatchResult.utf16Offsets ?? packedMatchResult.offsets;
  const matchCount = matchGroupOffsets.length - 1;
  // The group count comes from the first match: a table [0, 3, 6] gives 3 - 1 = 2, without the
  // whole match. With no match there is no second element to read.
  const options = createSubstitutionParserOptions({
    flavor,
    flags,
    captureGroupCount: matchCount === 0 ? 0 : matchGroupOffsets[1]! - 1,
    subpatternNames: groupNames.filter((name) => name !== null),
    subpatternByNumber: {},
  });
  const parts = readParts(parseSubstitution(substString, options).tokens, groupNames);

  // Gives undefined for a group that took no part, but "" for one that matched the empty text. The
  // entry is checked against the next match's first one, as a number too high would otherwise read
  // a group of that match.
  function getGroup(match: number, group: number): string | undefined {
    const entry = matchGroupOffsets[match]! + group;
    const start = positions[2 * entry]!;
    const isMissing = entry >= matchGroupOffsets[match + 1]! || start < 0;
    return isMissing ? undefined : testString.slice(start, positions[2 * entry + 1]);
  }

  let result = "";
  let position = 0;
  for (let match = 0; match < matchCount; match++) {
    const entry = matchGroupOffsets[match]!;
    const [start, end] = [positions[2 * entry]!, positions[2 * entry + 1]!];
    // A pattern can make a match start behind its end.
    if (!extractionMode) result += testString.slice(position, Math.min(start, end));
    // For `(?=ab\K)` over `xaby` the start is 3 and the end 1: the text is copied up to 1, and
    // goes on from 3, which gives `x-y`.
    position = Math.max(start, end);
    for (const part of parts) {
      if (typeof part === "string") {
        result += part;
        continue;
      }
      const group = part.groups.find((number) => getGroup(match, number) !== undefined);
      if (group !== undefined) result += part.changeCase(getGroup(match, group)!);
    }
  }
  if (!extractionMode) result += testString.slice(position);
  return { result, replacements: matchCount };
}

const textCases = {
  uppercase: (text: string) => text.toUpperCase(),
  lowercase: (text: string) => text.toLowerCase(),
  unchanged: (text: string) => text,
};

function readParts(
  tokens: readonly Token[],
  groupNames: readonly (string | null)[],
): ReplacementPart[] {
  const parts: ReplacementPart[] = [];
  for (const token of tokens) {
    const changeCase = textCases[token.stateData.transformer.textCase ?? "unchanged"];
    const groups = getInsertedGroups(token, groupNames);
    // An empty list passes this test too: a name that no group has inserts nothing, while null
    // means that the token stands as text.
    if (groups) {
      parts.push({ groups, changeCase });
      continue;
    }
    // A literal is the same for every match, so its case is changed once here; that of a group
    // must wait for the match.
    const text = changeCase(getText(token));
    const last = parts.at(-1);
    if (typeof last === "string") parts[parts.length - 1] = last + text;
    else parts.push(text);
  }
  return parts;
}

function getInsertedGroups(
  token: Token,
  groupNames: readonly (string | null)[],
): readonly number[] | null {
  if (token.type === "text-insertion" && token.kind === "full-match") return [0];
  if (token.type !== "backreference") return null;
  const { reference } = token;
  if (typeof reference === "number") return [reference];
  // Without its end it is no reference, and stands as it is.
  if (reference === undefined) return null;
  // The index in `groupNames` is the group's number, so the names [null, "n", "n"] give [1, 2] for
  // n.
  return groupNames.flatMap((name, group) => (name !== null && name === reference ? group : []));
}

function getText(token: Token): string {
  switch (token.type) {
    // The modifier itself adds no text; its effect comes with the `textCase` of the tokens.
    case "case-modifier":
      return "";
    case "text-escape":
      return String.fromCodePoint(token.charCode ?? 0);
    case "text":
      return token.kind === "escaped-literal"
        ? String.fromCodePoint(token.codePoint ?? token.charCode ?? 0)
        : token.string;
    default:
      return token.string;
  }
}
