/*
 * Checks which stored nicknames are kept, and that a refused one is replaced by a drawn one that
 * lasts.
 */
import { expect, test, vi } from "vitest";
import { getChatNickname } from "./chat-nickname.ts";

test.each([
  ["svlab-gecko-?", true],
  ["exactly-16-chars", true],
  ["exactly-17-chars.", false],
  ["so...on", false],
  [42, false],
  [null, false],
])("the stored nickname %j is kept: %s", (stored, isKept) => {
  const items = new Map([["sievelab-nickname", JSON.stringify(stored)]]);
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => items.get(key) ?? null,
    setItem: (key: string, value: string) => items.set(key, value),
  });
  const nickname = getChatNickname();
  expect(nickname === stored).toBe(isKept);
  if (!isKept) expect(nickname).toMatch(/^svlab-[a-z]{3,6}-\?$/);
  // The second call has to find what the first one saved, or the random draw would usually differ.
  expect(getChatNickname()).toBe(nickname);
});
