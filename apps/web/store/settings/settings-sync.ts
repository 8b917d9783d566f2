import { isAnyOf } from "@reduxjs/toolkit";
import { isRecord } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { getDesktopRuntime, localStore } from "../../page/index.ts";
import type { AppStore } from "../root-state.ts";
import type { StoreListeners } from "../store-listeners.ts";
import { findChanges, type KnownSettings, mergeSettings } from "./merge-settings.ts";
import type { Settings } from "./settings.ts";
import { settingsReceived, settingsReset, settingsUpdated } from "./settings-slice.ts";

/** How long the user may go on changing settings before they are sent, in milliseconds. */
const SYNC_DELAY = 1000;

/** How long the page waits after a failure before it tries again by itself, in milliseconds. */
const RETRY_DELAY = 60_000;

const STORAGE_KEY = "account-settings";

/** What this computer and the account that was last used here agreed on. */
interface Agreement {
  userId: unknown;
  settings: KnownSettings;
}

function readAgreement(): Agreement | null {
  const stored = localStore.get(STORAGE_KEY);
  if (!isRecord(stored) || !isRecord(stored.settings)) return null;
  return { userId: stored.userId, settings: stored.settings };
}

const saveAgreement = (agreement: Agreement) => localStore.save(STORAGE_KEY, agreement);

/** The first account takes in what was chosen here before it, another one nothing of the first. */
function findAgreed(userId: number | null, present: Settings): KnownSettings {
  const agreement = readAgreement();
  if (!agreement) return {};
  return agreement.userId === userId ? agreement.settings : { ...findChanges(present, {}) };
}

/** The settings as the account keeps them; it takes any part of them. */
interface AccountSettings {
  read: () => Promise<Partial<Settings>>;
  change: (changes: Partial<Settings>) => Promise<unknown>;
}

/**
 * Keeps the settings the same here and in the account. What the user changes while signed in is the
 * account's, however late it can be sent; what is changed while nobody is signed in is this computer's,
 * and gives way to the account's. Gives a function that takes in what the account holds.
 */
export function syncSettings(
  { dispatch, getState }: AppStore,
  { startListening }: Pick<StoreListeners, "startListening">,
  account: AccountSettings,
): () => Promise<void> {
  /** Nothing has failed since the account was last read: what the user changes now counts there. */
  let isInStep = false;
  /** What was sent without an answer: the account may hold it, and no other computer has chosen it. */
  let unanswered: KnownSettings = {};
  let lastExchange: Promise<void> = Promise.resolve();
  let retry: ReturnType<typeof setTimeout> | undefined;

  async function receive(userId: number | null): Promise<void> {
    const received = await account.read();
    const { settings: present } = getState();
    const arrived = Object.entries(received).filter(([name, value]) => value === unanswered[name]);
    const known = { ...findAgreed(userId, present), ...Object.fromEntries(arrived) };
    const { settings, agreed } = mergeSettings(present, known, received);
    dispatch(settingsReceived(settings));
    saveAgreement({ userId, settings: agreed });
  }

  async function exchange(): Promise<void> {
    const { userId, signedIn } = getState().user;
    if (!signedIn) return;
    if (!isInStep) await receive(userId);
    isInStep = true;
    const agreed = readAgreement()?.settings ?? {};
    const changes = findChanges(getState().settings, agreed);
    if (Object.keys(changes).length === 0) return;
    unanswered = { ...unanswered, ...changes };
    await account.change(changes);
    unanswered = {};
    saveAgreement({ userId, settings: { ...agreed, ...changes } });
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
      const { settings, user } = getState();
      if (!user.signedIn) {
        // What is as it was agreed on is never sent, so the account's stands.
        const agreement = readAgreement();
        const changes = findChanges(settings, { ...getOriginalState().settings });
        if (agreement) {
          saveAgreement({ ...agreement, settings: { ...agreement.settings, ...changes } });
        }
        return;
      }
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
