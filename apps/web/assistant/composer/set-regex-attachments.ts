/*
 * Replaces the attached keys of one kind, unit tests or test strings, after checking the total
 * against the attachment limits. A list that breaks a limit leads to a warning and leaves the
 * store as it was, unless it only takes keys away. `attachTest` builds the longer list and hands
 * it to the same check.
 */
import { showToast } from "../../page/index.ts";
import { type AppStore, getFlushedState } from "../../store/index.ts";
import type { AttachedKeys } from "../state/assistant-records.ts";
import {
  selectAssistant,
  selectAssistantAttachments,
  selectAssistantThinking,
} from "../state/assistant-selectors.ts";
import { regexAttachmentsChanged } from "../state/assistant-slice.ts";
import { getAttachmentLimitMessage } from "../state/attachment-limits.ts";

/**
 * Attaches unit tests or test strings. More than may be sent are not taken; taking some away always
 * works.
 */
export function setRegexAttachments(
  store: AppStore,
  kind: keyof AttachedKeys,
  keys: string[],
): void {
  const state = getFlushedState(store);
  // What is attached stays fixed while an answer is awaited.
  if (selectAssistantThinking(state)) return;
  const items = { tests: state.unitTests.tests, testStrings: state.regexEditor.testStrings };
  const { attachments } = selectAssistant(state).regex;
  // Checks the state as it would be afterwards: the new list replaces the present one of its kind,
  // and the other attachments count as they are.
  const limitMessage = getAttachmentLimitMessage({
    ...selectAssistantAttachments(state),
    [kind]: items[kind].filter(({ key }) => keys.includes(key)),
  });
  const present = attachments[kind];
  // Shorter alone is not enough. From a, b, c the list a, c is a removal, but a, d is not, since d
  // is new. An empty list passes when anything was attached.
  const isRemoval = keys.length < present.length && keys.every((key) => present.includes(key));
  if (limitMessage && !isRemoval) showToast(limitMessage, { type: "warning" });
  else store.dispatch(regexAttachmentsChanged({ ...attachments, [kind]: keys }));
}

/** Attaches one more unit test. */
export function attachTest(store: AppStore, testKey: string): void {
  const { tests } = selectAssistant(store.getState()).regex.attachments;
  // The set keeps a test that is already attached from being listed twice.
  setRegexAttachments(store, "tests", [...new Set([...tests, testKey])]);
}
