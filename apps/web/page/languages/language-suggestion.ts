import { isRecord } from "@sievelab/shared";
import { findLanguageByBrowserCode, type LanguageKey } from "@sievelab/translations";
import { localStore } from "../local-store.ts";
import { getShownLanguages } from "./shown-languages.ts";

const STORAGE_KEY = "language-suggestion-v2";

/** How long the user is left alone after a suggestion: 14 days, in milliseconds. */
const PAUSE = 1_209_600_000;

/** Reads how the last suggestion ended: `lastShownAt` in milliseconds since the epoch, `dismissed`. */
function readRecord(): Record<string, unknown> {
  const record = localStore.get(STORAGE_KEY);
  return isRecord(record) ? record : {};
}

/** The browser's language, if the pages speak it, it can be read and the user has not been asked lately. */
export function findLanguageToSuggest(): LanguageKey | null {
  const language = findLanguageByBrowserCode(navigator.languages[0] ?? navigator.language);
  if (!language || language === "ENGLISH" || !getShownLanguages().includes(language)) return null;
  const { lastShownAt, dismissed } = readRecord();
  return dismissed || Date.now() - Number(lastShownAt ?? 0) < PAUSE ? null : language;
}

/**
 * Remembers that a suggestion has closed. That the user wants to keep English, and not to be asked
 * again, holds whatever closes the suggestion after it.
 */
export function rememberLanguageSuggestion({ dismissed }: { dismissed: boolean }): void {
  if (readRecord().dismissed) return;
  localStore.save(STORAGE_KEY, { lastShownAt: Date.now(), dismissed });
}
