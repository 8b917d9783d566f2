import { DEFAULT_SETTINGS, readSettings, type Settings } from "./settings.ts";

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
 * Brings the settings of this computer and of its account together, by what both last agreed on: the
 * clocks of two computers tell nothing. A setting that only one of them has changed since is as it was
 * changed. Where both have, the account's stands: another computer has sent it first. But that makes no
 * workspace more public. `agreed` becomes what the account holds; the rest has yet to be sent, and always
 * a way to save that the account lacks: the next person who uses this computer may choose another one.
 */
export function mergeSettings(
  here: Settings,
  agreed: KnownSettings,
  account: Partial<Settings>,
): { settings: Settings; agreed: KnownSettings } {
  const sent = Object.entries(readSettings(account, here)).filter(([name]) => name in account);
  const { saveMode: _, ...others } = agreed;
  const there: KnownSettings = { ...others, ...Object.fromEntries(sent) };
  const kept = Object.entries(findChanges(here, agreed)).filter(
    ([name, value]) =>
      there[name] === agreed[name] ||
      (name === "saveMode" && SAVE_MODES.indexOf(value) > SAVE_MODES.indexOf(there[name])),
  );
  const merged = readSettings({ ...here, ...there, ...Object.fromEntries(kept) }, here);
  const updatedAt = account.updatedAt ?? here.updatedAt;
  return { settings: { ...merged, updatedAt }, agreed: there };
}
