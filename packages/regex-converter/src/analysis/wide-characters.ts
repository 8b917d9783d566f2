import type { StateView, Token } from "@sievelab/regex-parser";
import { emptySet, holdsCharacter } from "../sets/character-set.ts";
import { getMemberSet, listMembers } from "../sets/token-sets.ts";
import type { Choices } from "./choices.ts";

/** Whether an engine takes a character beyond U+FFFF for one, and not for two halves. */
export function readsWholeCharacters({ unicode }: StateView): boolean {
  return unicode.parsingEnabled;
}

/** Whether it shows in a class or its like if an engine takes emoji for one character or for two halves. */
export function tellsHalves(token: Token, choices: Choices): boolean {
  const isClass = token.type === "char-class";
  const isSet = isClass || token.type === "meta" || token.type === "unicode-property";
  if (!isSet || token.parent?.type === "char-class" || !choices.takesOthers(token)) return false;
  if (token.kind === "grapheme") return true;
  const members = isClass ? listMembers(token) : [];
  // Of several members a negated one holds nearly everything.
  const set = getMemberSet(token) ?? {
    ...emptySet,
    negated:
      members.some((member) => "negated" in member && member.negated) !==
      (isClass && token.negated === true),
  };
  const holdsWhole = holdsCharacter(set, "\u{1F600}");
  const holdsHalves = holdsCharacter(set, "\uD83D");
  return holdsWhole !== holdsHalves || (holdsWhole && choices.countsCharacters(token));
}
