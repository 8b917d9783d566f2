import { DEFAULT_SETTINGS, readSettings, type Settings } from "./settings.ts";
import { addChoices, type Choices } from "./unsent-choices.ts";

/** Settings as they were stored or sent once: to be compared, not used. */
export type KnownSettings = Readonly<Record<string, unknown>>;

/** From what everybody can read to what only its owner can. */
const SAVE_MODES: readonly unknown[] = ["public", "locked", "private"];

const settingNames = Object.keys(DEFAULT_SETTINGS) as (keyof typeof DEFAULT_SETTINGS)[];

/** The settings that are not as they are known. */
export function findChanges(settings: Settings, known: KnownSettings): Partial<Settings> {
  const changed = settingNames.filter((name) => settings[name] !== known[name]);
  return Object.fromEntries(changed.map((name) => [name, settings[name]]));
}

/**
 * Brings what an account holds together with what its owner has chosen here. Where another computer has
 * changed a setting meanwhile, the account's stands: the clocks of two computers tell nothing. But that
 * makes no workspace more public. What the account lacks is as in `present`. `unsent` is what it has yet
 * to be told.
 */
export function mergeSettings(
  present: Settings,
  choices: Choices,
  account: Partial<Settings>,
): { settings: Settings; unsent: Choices } {
  const sent = Object.entries(readSettings(account, present)).filter(([name]) => name in account);
  const there: KnownSettings = Object.fromEntries(sent);
  const kept = Object.entries(choices).filter(
    ([name, { value, before }]) =>
      !(name in there) ||
      before.includes(there[name]) ||
      (name === "saveMode" && SAVE_MODES.indexOf(value) > SAVE_MODES.indexOf(there[name])),
  );
  const chosen = Object.fromEntries(kept.map(([name, { value }]) => [name, value]));
  const updatedAt = account.updatedAt ?? present.updatedAt;
  const settings = { ...readSettings({ ...present, ...there, ...chosen }, present), updatedAt };
  return { settings, unsent: addChoices({}, findChanges(settings, there), there) };
}
