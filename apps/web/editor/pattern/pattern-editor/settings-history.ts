import { invertedEffects } from "@codemirror/commands";
import { type Extension, StateEffect, StateField } from "@codemirror/state";
import type { ViewUpdate } from "@codemirror/view";
import type { ParserOptions } from "@sievelab/regex-parser";
import { regexParserFacet } from "./parser-binding.ts";

type PatternSettings = Pick<ParserOptions, "flavor" | "flags" | "delimiter">;

/** Settings that come with a text, in one step of the undo history. */
export const settingsAlong = StateEffect.define<PatternSettings>();

/** What the text was written with, also while it is only looked at in another flavour. */
const writtenWith = StateField.define<PatternSettings>({
  create: (state) => state.facet(regexParserFacet).options,
  update(written, { docChanged, effects, state }) {
    const { options } = state.facet(regexParserFacet);
    if (!docChanged) return options.flavor === written.flavor ? options : written;
    const named = effects.filter((effect) => effect.is(settingsAlong));
    return named.find(({ value }) => value.flavor !== options.flavor)?.value ?? options;
  },
});

/** Undoing a text that came together with other settings asks for those before. */
export const settingsHistory: Extension = [
  writtenWith,
  invertedEffects.of(({ docChanged, effects, startState, state }) => {
    const before = startState.facet(regexParserFacet).options;
    const now = state.facet(regexParserFacet).options;
    const isChanged = before.flags !== now.flags || before.delimiter !== now.delimiter;
    const isNamed = effects.some((effect) => effect.is(settingsAlong));
    const written = startState.field(writtenWith);
    return [
      ...(isNamed || (docChanged && isChanged) ? [before] : []),
      // By the time of the undoing, the flavour may be again the one that the text was written in.
      ...(docChanged && written.flavor !== before.flavor ? [written] : []),
    ].map(({ flavor, flags, delimiter }) => settingsAlong.of({ flavor, flags, delimiter }));
  }),
];

/** The settings that a step asks for in the present flavour. */
export function getSettingsAlong({ state, transactions }: ViewUpdate): PatternSettings | undefined {
  const { flavor } = state.facet(regexParserFacet).options;
  return transactions
    .flatMap((transaction) => transaction.effects)
    .filter((effect) => effect.is(settingsAlong))
    .findLast(({ value }) => value.flavor === flavor)?.value;
}
