import { createSelector, type RootState, useAppSelector } from "../../store/index.ts";
import type { AssistantState } from "./assistant-records.ts";
import { withAssistant } from "./assistant-slice.ts";

export const selectAssistant: (state: RootState) => AssistantState = withAssistant(
  ({ assistant }) => assistant,
);

/** Reads the assistant's state, live. */
export function useAssistant<Value>(select: (assistant: AssistantState) => Value): Value {
  return useAppSelector((state) => select(selectAssistant(state)));
}

/** What the assistant works on. */
export type AssistantMode = "regex" | "pipeline";

export const selectAssistantMode = ({ workspace }: RootState): AssistantMode =>
  workspace.editorMode === "text-pipeline" ? "pipeline" : "regex";

export const selectAssistantThinking = (state: RootState): boolean =>
  selectAssistant(state).activeRequest?.phase === "thinking";

export const selectAssistantBusy = (state: RootState): boolean =>
  selectAssistant(state).activeRequest !== null;

/** Tells whether no allowance applies to this user. */
export const selectAssistantUsageUnmetered = (state: RootState): boolean =>
  state.config.allowAnonymousAssistantUsage || selectAssistant(state).usage.disabled;

export type AssistantStatus = "ready" | "busy" | "cooldown" | "day-limit" | "month-limit";

/** Tells whether something may be asked, or what stands in the way. */
export function selectAssistantStatus(state: RootState): AssistantStatus {
  const { usage, cooldown } = selectAssistant(state);
  if (selectAssistantThinking(state)) return "busy";
  if (!selectAssistantUsageUnmetered(state)) {
    if ((usage.month ?? 0) >= 100) return "month-limit";
    if ((usage.day ?? 0) >= 100) return "day-limit";
  }
  return cooldown ? "cooldown" : "ready";
}

/** What is attached in either mode; what the editor no longer has is left out. */
const selectAllAttachments = createSelector(
  [
    (state: RootState) => selectAssistant(state).selections,
    (state: RootState) => selectAssistant(state).pipeline.expectedOutput,
    (state: RootState) => selectAssistant(state).regex.attachments,
    ({ regexEditor }: RootState) => regexEditor.testStrings,
    ({ unitTests }: RootState) => unitTests.tests,
  ],
  (selections, expectedOutput, attached, testStrings, tests) => ({
    selections,
    expectedOutput: expectedOutput?.value ?? null,
    testStrings: testStrings.filter(({ key }) => attached.testStrings.includes(key)),
    tests: tests.filter(({ key }) => attached.tests.includes(key)),
  }),
);

/** What goes with the next message. */
export const selectAssistantAttachments = createSelector(
  [selectAllAttachments, selectAssistantMode],
  (attached, mode) =>
    mode === "pipeline"
      ? { ...attached, testStrings: [], tests: [] }
      : { ...attached, expectedOutput: null },
);

/** Tells whether a new conversation would throw something away. */
export function selectHasAssistantConversation(state: RootState): boolean {
  const { messages, activeRequest, prompt } = selectAssistant(state);
  const { selections, expectedOutput, testStrings, tests } = selectAllAttachments(state);
  return (
    prompt !== "" ||
    activeRequest !== null ||
    expectedOutput !== null ||
    [messages, selections, testStrings, tests].some((items) => items.length > 0)
  );
}
