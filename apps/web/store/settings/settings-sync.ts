import { isAnyOf } from "@reduxjs/toolkit";
import { check } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import * as v from "valibot";
import { appEvents, getDesktopRuntime, isUpstreamLocal, localStore } from "../../page/index.ts";
import type { AppStore, RootState } from "../root-state.ts";
import type { StoreListeners } from "../store-listeners.ts";
import { findChanges, type KnownSettings, mergeSettings } from "./merge-settings.ts";
import { DEFAULT_SETTINGS, type Settings } from "./settings.ts";
import { settingsReceived, settingsReset, settingsUpdated } from "./settings-slice.ts";
import {
  addChoices,
  type Choices,
  choicesSchema,
  markSent,
  readChanges,
  withoutSent,
} from "./unsent-choices.ts";

/** How long the user may go on changing settings before they are sent, in milliseconds. */
const SYNC_DELAY = 1000;

/** How long the page waits after a failure before it tries again by itself, in milliseconds. */
const RETRY_DELAY = 60_000;

const STORAGE_KEY = "account-settings";

/** What this computer remembers of those who use it. */
const memorySchema = v.object({
  /** Whose settings the window shows, also after they have signed out; null before the first account. */
  shown: v.nullable(v.string()),
  /** What each of them has chosen here and their account does not hold yet. */
  unsent: v.record(v.string(), choicesSchema),
});

type Memory = v.InferOutput<typeof memorySchema>;

/** Has chosen what was chosen while no account was in use. */
const NOBODY = "nobody";

/** The server inside this program has one user, though it may have had to begin anew. */
function getOwner({ user }: RootState): string {
  if (!user.signedIn) return NOBODY;
  return isUpstreamLocal() ? "owner" : String(user.userId);
}

/** Before the first account everything in the window counts as chosen here. */
function recall(present: Settings): Memory {
  const stored = localStore.get(STORAGE_KEY);
  if (check(memorySchema, stored)) return stored;
  return { shown: null, unsent: { [NOBODY]: addChoices({}, findChanges(present, {})) } };
}

const remember = (memory: Memory) => localStore.save(STORAGE_KEY, memory);

/** Somebody has signed in where the window still shows the settings of another account. */
export function hasNewOwner(state: RootState): boolean {
  const { shown } = recall(state.settings);
  return state.user.signedIn && shown !== null && shown !== getOwner(state);
}

/** The settings as the account keeps them; it takes any part of them. */
interface AccountSettings {
  read: () => Promise<Partial<Settings>>;
  change: (changes: Partial<Settings>) => Promise<unknown>;
}

/**
 * Keeps the settings the same here and in the account. They are a person's: what somebody changes while
 * signed in is their account's, however late it can be sent and whoever signs in meanwhile. The window
 * goes on with them when they sign out, but the next account gets nothing of them. What is changed while
 * nobody is signed in goes to the next account, as far as that holds nothing else. Gives a function that
 * takes in what the account holds.
 */
export function syncSettings(
  { dispatch, getState }: AppStore,
  { startListening }: Pick<StoreListeners, "startListening">,
  account: AccountSettings,
): () => Promise<void> {
  /** Nothing has failed since the account was last read: what the user changes now counts there. */
  let isInStep = false;
  /** Texts that have been drawn do not change, and new ones should speak as they do. */
  let isDrawn = false;
  appEvents.once("initialView:ready", () => {
    isDrawn = true;
  });
  let lastExchange: Promise<void> = Promise.resolve();
  let retry: ReturnType<typeof setTimeout> | undefined;

  const readChoices = (owner: string): Choices => recall(getState().settings).unsent[owner] ?? {};

  function saveChoices(owner: string, choices: Choices): void {
    const memory = recall(getState().settings);
    remember({ ...memory, unsent: { ...memory.unsent, [owner]: choices } });
  }

  async function receive(owner: string): Promise<void> {
    const received = await account.read();
    const { settings: present } = getState();
    const { shown, unsent } = recall(present);
    const isOwn = shown === null || shown === owner;
    // Who signs in for the first time does not begin to save in public by it.
    const { saveMode } = present;
    const own = isOwn ? present : { ...present, ...DEFAULT_SETTINGS, saveMode };
    const merged = mergeSettings(own, { ...unsent[NOBODY], ...unsent[owner] }, received);
    const { language } = merged.settings;
    const isLate = isDrawn && language !== present.language;
    const languages = isLate
      ? { language: present.language, nextLanguage: language }
      : { nextLanguage: null };
    dispatch(settingsReceived({ ...merged.settings, ...languages }));
    remember({ shown: owner, unsent: { ...unsent, [NOBODY]: {}, [owner]: merged.unsent } });
  }

  async function exchange(): Promise<void> {
    if (!getState().user.signedIn) return;
    const owner = getOwner(getState());
    if (!isInStep) await receive(owner);
    isInStep = true;
    const choices = readChoices(owner);
    if (Object.keys(choices).length === 0) return;
    const changes = readChanges(choices, getState().settings);
    saveChoices(owner, markSent(choices));
    await account.change(changes);
    saveChoices(owner, withoutSent(readChoices(owner), changes));
  }

  /** Exchanges follow one another, so that the last one holds the latest settings. */
  function queueExchange(): Promise<void> {
    const result = lastExchange.then(exchange);
    lastExchange = result.catch(() => {
      isInStep = false;
      clearTimeout(retry);
      retry = setTimeout(() => void queueExchange().catch(() => {}), RETRY_DELAY);
    });
    return result;
  }

  startListening({
    matcher: isAnyOf(settingsUpdated, settingsReset),
    effect: async (_, { cancelActiveListeners, delay, getOriginalState }) => {
      cancelActiveListeners();
      const { settings: before } = getOriginalState();
      const { settings, user } = getState();
      const owner = getOwner(getState());
      const memory = recall(before);
      const known: KnownSettings = user.signedIn ? { ...before } : {};
      const choices = addChoices(memory.unsent[owner], findChanges(settings, { ...before }), known);
      remember({ ...memory, unsent: { ...memory.unsent, [owner]: choices } });
      if (!user.signedIn) return;
      await delay(SYNC_DELAY);
      try {
        await queueExchange();
      } catch (error) {
        console.warn("Unable to save settings", error);
        // In the page that is in front, which this one is not.
        getDesktopRuntime().reportShellError(t("Could not sync settings to your account."));
      }
    },
  });

  return () => {
    isInStep = false;
    return queueExchange();
  };
}
