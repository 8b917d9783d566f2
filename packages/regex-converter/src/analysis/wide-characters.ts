import type { StateView, Token } from "@sievelab/regex-parser";
import { holdsCharacter } from "../sets/character-set.ts";
import { getMemberSet } from "../sets/token-sets.ts";
import type { Choices } from "./choices.ts";

/** Whether an engine takes a character beyond U+FFFF for one, and not for two halves. */
export function readsWholeCharacters({ unicode }: StateView): boolean {
  return unicode.parsingEnabled;
}

/** Whether it shows in a class or its like if an engine takes emoji for one character or for two halves. */
export function tellsHalves(token: Token, choices: Choices): boolean {
  const isClass = token.type === "char-class";
  const isSet = isClass || token.type === "meta" || token.type === "unicode-property";
  if (!isSet || token.parent?.type === "char-class") return false;
  const set = getMemberSet(token);
  const isNegated = isClass && token.negated === true;
  const holdsWhole = set ? holdsCharacter(set, "\u{1F600}") : isNegated;
  const holdsHalves = set ? holdsCharacter(set, "\uD83D") : isNegated;
  return holdsWhole !== holdsHalves || (holdsWhole && choices.countsCharacters(token));
}
