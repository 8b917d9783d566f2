/*
 * Puts a replacement's text together from its parsed tokens and the texts of one match. Each token
 * is first checked against the conditionals around it, then turned into text, then changed in
 * case. Besides the result, only a pending one-shot case is carried from one token to the next.
 */
import type { GroupToken, TextInsertionToken, Token } from "../frame/tokens.ts";

/** What a replacement can insert. */
interface MatchTexts {
  before: string;
  after: string;
  /** By number; the whole match is the first. */
  groups: readonly (string | undefined)[];
  /** The numbers of the named groups. */
  names: Readonly<Record<string, number>>;
}

/**
 * With the groups ab, a and an unset one, last-group gives a, while highest-group gives nothing.
 */
const insertions: Record<TextInsertionToken["kind"], (match: MatchTexts) => string | undefined> = {
  "full-match": ({ groups }) => groups[0],
  "precedes-match": ({ before }) => before,
  "follows-match": ({ after }) => after,
  "input-string": ({ before, groups, after }) => before + groups[0] + after,
  "last-group": ({ groups }) => groups.findLast((group) => group !== undefined),
  "highest-group": ({ groups }) => groups.at(-1),
  "regex-mark": () => "",
};

/** Puts a replacement together as its tokens say; for replacements without errors. */
export function expandReplacement(tokens: readonly Token[], match: MatchTexts): string {
  let result = "";
  let nextCase: "uppercase" | "lowercase" | undefined;
  for (const token of tokens) {
    // This comes before the case modifiers, so one in a branch that is not taken changes nothing.
    if (!isTaken(token, match)) continue;
    if (token.type === "case-modifier") {
      if (token.kind === "oneshot-uppercase") nextCase = "uppercase";
      if (token.kind === "oneshot-lowercase") nextCase = "lowercase";
      continue;
    }
    // Spreading goes by code point, so a surrogate pair is not split.
    const [first, ...others] = insertedText(token, match) ?? "";
    // An empty insertion leaves the one-shot case waiting for the next character.
    if (first === undefined) continue;
    const { textCase } = token.stateData.transformer;
    // The one-shot case wins for the first character only: hELLO under lowercase with a one-shot
    // uppercase becomes Hello.
    result += changeCase(first, nextCase ?? textCase) + changeCase(others.join(""), textCase);
    nextCase = undefined;
  }
  return result;
}

function changeCase(text: string, textCase: "uppercase" | "lowercase" | undefined): string {
  if (textCase === undefined) return text;
  return textCase === "uppercase" ? text.toUpperCase() : text.toLowerCase();
}

/** Whether the conditionals around a token let it through. */
function isTaken(token: Token, match: MatchTexts): boolean {
  for (let container = token.parent; container; container = container.parent) {
    if (container.type !== "alternator" || container.parent?.type !== "group") continue;
    const { hasImplicitElseBranch, reference } = container.parent;
    // A group that matched the empty text counts as set.
    const isSet = findGroup(reference, match) !== undefined;
    const isFirst = container.alternativeNumber === 0;
    // With an implicit else, the contents stand in for an unset group. Otherwise the first
    // alternative needs the group set, and a later one needs it unset. Outer conditionals must
    // agree as well.
    if (hasImplicitElseBranch ? isSet : isSet !== isFirst) return false;
  }
  return true;
}

function findGroup(
  reference: GroupToken["reference"],
  { groups, names }: MatchTexts,
): string | undefined {
  const number = typeof reference === "string" ? names[reference] : reference;
  return number === undefined ? undefined : groups[number];
}

function insertedText(token: Token, match: MatchTexts): string | undefined {
  switch (token.type) {
    case "text":
      return token.content ?? String.fromCodePoint(token.codePoint ?? 0);
    case "text-escape":
      return String.fromCodePoint(token.charCode ?? 0);
    case "backreference":
      return findGroup(token.reference, match);
    case "text-insertion":
      return insertions[token.kind](match);
    case "group":
      // The set group's own text is inserted here, as its contents are then left out.
      return token.hasImplicitElseBranch ? findGroup(token.reference, match) : undefined;
    default:
      return undefined;
  }
}
