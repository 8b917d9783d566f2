import type { StateView, Token } from "@sievelab/regex-parser";
import { holdsCharacter } from "../sets/character-set.ts";
import { getMemberSet } from "../sets/token-sets.ts";
import type { Choices } from "./choices.ts";

/** Whether an engine takes a character beyond U+FFFF for one, and not for two halves. */
export function readsWholeCharacters({ unicode }: StateView): boolean {
  return unicode.parsingEnabled;
}

/**
 * Whether a class or its like matches otherwise in an engine that reads emoji as two halves, where its own takes them for
 * one character.
 */
export function needsWholeCharacters(token: Token, choices: Choices): boolean {
  if (token.parent?.type === "char-class" || !readsWholeCharacters(token.stateData)) return false;
  if (token.type !== "meta" && token.type !== "char-class" && token.type !== "unicode-property") {
    return false;
  }
  const set = getMemberSet(token);
  if (!set)
    return token.type === "char-class" && token.negated === true && choices.countsCharacters(token);
  return (
    holdsCharacter(set, "\u{1F600}") &&
    (!holdsCharacter(set, "\uD83D") || choices.countsCharacters(token))
  );
}
