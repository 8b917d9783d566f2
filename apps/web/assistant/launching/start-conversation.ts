/*
 * Starts a new conversation with an optional prompt and attachments, replacing the present one. If
 * a conversation exists, the reset waits for confirmation; otherwise it runs at once. The
 * attachments are checked against the limits before anything is cleared.
 */
import { t } from "@sievelab/translations";
import type { ConversationStart } from "../../connections/index.ts";
import { showToast, trackEvent } from "../../page/index.ts";
import { holdKeyboard, releaseKeyboard } from "../../shortcuts/index.ts";
import { type AppStore, getFlushedState } from "../../store/index.ts";
import {
  selectAssistantMode,
  selectHasAssistantConversation,
} from "../state/assistant-selectors.ts";
import { assistantConversationReset } from "../state/assistant-slice.ts";
import { getAttachmentLimitMessage } from "../state/attachment-limits.ts";
import { confirmAssistantAction } from "./confirm-assistant-action.tsx";

/** Begins another conversation; asks first when there is one already. */
export function startConversation(store: AppStore, start: ConversationStart = {}): void {
  const hasConversation = selectHasAssistantConversation(store.getState());
  confirmAssistantAction(hasConversation, {
    title: t("Start a new conversation?"),
    message: t(
      "This clears the chat, draft, attachments, and suggestions, including their Undo actions. Any active request stops. Your work stays in the editor.",
    ),
    confirmText: t("New conversation"),
    // Whether there was a conversation is noted beforehand, because the reset changes the state
    // that would tell.
    onConfirm: () => resetConversation(store, start, hasConversation),
  });
}

function resetConversation(
  store: AppStore,
  { prompt = "", selections = [], testStringKey = null, testKeys = [] }: ConversationStart,
  hadConversation: boolean,
): void {
  // Read anew, since the state may have changed while the confirmation was open.
  const state = getFlushedState(store);
  const limitMessage = getAttachmentLimitMessage({
    selections,
    testStrings: state.regexEditor.testStrings.filter(({ key }) => key === testStringKey),
    tests: state.unitTests.tests.filter(({ key }) => testKeys.includes(key)),
  });
  // The old conversation stays untouched. `AssistantLauncherProvider` holds the keyboard before it
  // calls `startConversation`, so a refusal has to release it.
  if (limitMessage) {
    showToast(limitMessage, { type: "warning" });
    releaseKeyboard();
    return;
  }
  const attachments = {
    testStrings: testStringKey === null ? [] : [testStringKey],
    tests: testKeys,
  };
  holdKeyboard();
  store.dispatch(assistantConversationReset({ prompt, attachments, selections }));
  if (hadConversation) {
    // `state` is the snapshot from before the reset, so the event names the mode in which the old
    // conversation was replaced.
    const workspace = selectAssistantMode(state);
    trackEvent("assistant.conversation_reset", { feature: "ai-assistant", workspace });
  }
}
