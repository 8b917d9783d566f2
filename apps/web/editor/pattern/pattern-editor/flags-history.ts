import { invertedEffects } from "@codemirror/commands";
import { StateEffect } from "@codemirror/state";
import type { ViewUpdate } from "@codemirror/view";
import type { ParserOptions } from "@sievelab/regex-parser";
import { regexParserFacet } from "./parser-binding.ts";

/** Flags that come with a text, in one step of the undo history. */
export const flagsAlong = StateEffect.define<Pick<ParserOptions, "flavor" | "flags">>();

/** Undoing a text that came together with other flags asks for those before. */
export const flagsHistory = invertedEffects.of(({ docChanged, effects, startState, state }) => {
  const { flavor, flags } = startState.facet(regexParserFacet).options;
  const named = effects.find((effect) => effect.is(flagsAlong))?.value;
  const along = named ?? (docChanged ? state.facet(regexParserFacet).options : undefined);
  const differs = along?.flavor === flavor && along.flags !== flags;
  return differs ? [flagsAlong.of({ flavor, flags })] : [];
});

/** The flags that a step asks for, unless the flavour is another one by now. */
export function getFlagsAlong({ state, transactions }: ViewUpdate): string | undefined {
  const { flavor } = state.facet(regexParserFacet).options;
  const effects = transactions.flatMap((transaction) => transaction.effects);
  const along = effects.findLast((effect) => effect.is(flagsAlong))?.value;
  return along?.flavor === flavor ? along.flags : undefined;
}
