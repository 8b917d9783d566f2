import * as v from "valibot";
import type { KnownSettings } from "./merge-settings.ts";
import { readSettings, type Settings } from "./settings.ts";

/** What somebody has chosen for a setting, until their account holds it. */
const choiceSchema = v.object({
  value: v.unknown(),
  /** What the account may hold as long as no other computer has changed it. */
  before: v.array(v.unknown()),
});

/** By the settings' names. */
export const choicesSchema = v.record(v.string(), choiceSchema);

export type Choices = Readonly<v.InferOutput<typeof choicesSchema>>;

/** Adds what somebody has changed while their account held `account`, or nothing that is known. */
export function addChoices(
  choices: Choices = {},
  changes: Partial<Settings>,
  account: KnownSettings = {},
): Choices {
  const added = Object.entries(changes).map(([name, value]) => {
    const before = choices[name]?.before ?? (name in account ? [account[name]] : []);
    return [name, { value, before }];
  });
  return { ...choices, ...Object.fromEntries(added) };
}

/** The chosen settings alone, to be sent; they come from this computer's storage. */
export function readChanges(choices: Choices, present: Settings): Partial<Settings> {
  const values = Object.entries(choices).map(([name, { value }]) => [name, value]);
  const settings = readSettings(Object.fromEntries(values), present);
  return Object.fromEntries(Object.entries(settings).filter(([name]) => name in choices));
}

/** Until the answer comes, the account may hold the choices or not. */
export function markSent(choices: Choices): Choices {
  const marked = Object.entries(choices).map(([name, { value, before }]) => [
    name,
    { value, before: [...before, value] },
  ]);
  return Object.fromEntries(marked);
}

/** What is left when the account holds `sent`: something may have been chosen anew meanwhile. */
export function withoutSent(choices: Choices, sent: KnownSettings): Choices {
  return Object.fromEntries(
    Object.entries(choices).filter(([name, { value }]) => value !== sent[name]),
  );
}
