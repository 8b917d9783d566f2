import { findChoices } from "@sievelab/regex-converter/choices";
import { parseRegex, type Token } from "@sievelab/regex-parser";
import { getRegexParserOptions } from "../../../engines/index.ts";
import type { PatternSource } from "../code-language.ts";
import { rewriteTokens } from "./rewrite-tokens.ts";

/**
 * The pattern for an engine that keeps its way back through each round of a group on a small stack, and gives up on long
 * texts. Where no other way leads through the rounds, a possessive quantifier finds the same and needs none.
 */
export function spareStack<Source extends PatternSource>(source: Source): Source {
  const { tokens } = parseRegex(source.regex, getRegexParserOptions(source));
  const choices = findChoices(tokens);
  return rewriteTokens(source, tokens, (token) => {
    const group = getEndlessGroup(token);
    // Others take no long runs of what people write.
    const isNeeded =
      group !== undefined &&
      choices.takesOthers(group) &&
      !choices.isOpen({ start: group.position.start, end: token.position.end });
    return isNeeded ? `${token.string}+` : undefined;
  });
}

/** The group that a greedy quantifier repeats without limit. */
export function getEndlessGroup(token: Token): Token | undefined {
  if (token.type !== "quantifier" || token.to !== Infinity) return undefined;
  const isGroup = token.behavior === "normal" && token.quantifiedToken?.type === "group";
  return isGroup ? token.quantifiedToken : undefined;
}
