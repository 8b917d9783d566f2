import {
  isCapturingGroupOpener,
  type ParseResult,
  type StateView,
  type Token,
} from "@sievelab/regex-parser";
import type { Choices } from "./choices.ts";
import { differIn, type Habit } from "./engine-habits.ts";

/** A pattern between two engines that both read it. */
export interface EnginePair {
  tokens: readonly Token[];
  /** Of the source. */
  choices: Choices;
  target: StateView;
  /** The openers of the groups that capture. */
  captures: readonly Token[];
  differs: (habit: Habit) => boolean;
  /** Whether a match can pass an alternative by, as there are others. */
  hasSiblings: (alternative: Token) => boolean;
}

export function pairEngines(
  { tokens, state }: ParseResult,
  target: StateView,
  choices: Choices,
): EnginePair {
  return {
    tokens,
    choices,
    target,
    captures: tokens.filter((token) => isCapturingGroupOpener(token)),
    differs: (habit) => differIn(habit, state.env.flavor, target.env.flavor),
    hasSiblings: ({ parent }) =>
      parent?.kind === "conditional" ||
      (parent ? (parent.children?.length ?? 1) : state.context.patternAlternatives) > 1,
  };
}
