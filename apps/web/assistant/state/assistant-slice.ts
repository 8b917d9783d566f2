/*
 * Holds the assistant's state and carries a question through its life: started, answered,
 * verified, then ended or cancelled. The user's message waits in `activeRequest` until the answer
 * comes, then joins `messages` with it; a question that ends earlier goes back into the composer.
 * Reply, verification and end must carry the id of the active request, so a verification has to
 * arrive before the end clears that request. Regex and pipeline keep their proposals and applied
 * changes apart, but share the prompt, selections and conversation.
 */
import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type {
  AssistantSelection,
  AssistantUsage,
  PipelineLayer,
  RegexData,
  TestString,
  UnitTest,
} from "@sievelab/schemas";
import type { EditorMode } from "@sievelab/shared";
import { accountChanged, appReducer, workspaceClosed, workspaceLoaded } from "../../store/index.ts";
import { assistantApi } from "../asking/assistant-endpoints.ts";
import type {
  AssistantState,
  AttachedKeys,
  ExpectedOutput,
  PipelineScope,
  PipelineSuggestion,
  PipelineVerification,
  RegexSuggestion,
  RegexVerification,
  UserMessage,
} from "./assistant-records.ts";

/**
 * The percentages start as null, which the status selector counts as 0, so nothing is blocked
 * before the usage has been fetched.
 */
const initialState: AssistantState = {
  usage: { day: null, month: null, disabled: false, resetDay: null, resetMonth: null },
  cooldown: null,
  selections: [],
  messages: [],
  conversation: null,
  prompt: "",
  focusRequested: false,
  activeRequest: null,
  regex: {
    suggestion: null,
    attachments: { tests: [], testStrings: [] },
    appliedRegex: null,
    appliedReplacement: null,
    selectedTests: [],
    selectedTestStrings: [],
    addedTests: null,
    addedTestStrings: null,
  },
  pipeline: { suggestion: null, scope: null, applied: null, expectedOutput: null },
};

/** Another workspace or conversation changes nothing about the user's allowance. */
const startAfresh = ({ usage, cooldown }: AssistantState): AssistantState => ({
  ...initialState,
  usage,
  cooldown,
});

/** Ends the question under way; one without an answer goes back into the composer. */
function finishRequest(state: AssistantState): void {
  // Read before the request is cleared. The message is null once a reply was received, and then
  // the composer is left as it is.
  const message = state.activeRequest?.message;
  state.activeRequest = null;
  if (!message) return;
  const { selections, tests, testStrings, expectedOutput } = message.attachments;
  const getKeys = (items: { sourceKey: string }[]) => items.map(({ sourceKey }) => sourceKey);
  state.prompt = message.content;
  state.selections = selections;
  // A target marks a pipeline question. Only the attachments of the question's own mode are put
  // back, because starting it cleared only those.
  if (message.target !== null) state.pipeline.expectedOutput = expectedOutput;
  else state.regex.attachments = { tests: getKeys(tests), testStrings: getKeys(testStrings) };
}

type Reply = {
  requestId: string;
  message: string;
  unread: string[] | undefined;
  conversation: unknown;
} & (
  | { kind: "regex"; suggestion: RegexSuggestion | null }
  | { kind: "pipeline"; suggestion: PipelineSuggestion | null }
);

/**
 * `kind` settles which record comes along, so a check of it narrows the payload to the regex or
 * the pipeline form.
 */
type Verification = { requestId: string } & (
  | { kind: "regex"; verification: RegexVerification }
  | { kind: "pipeline"; verification: PipelineVerification }
);

/** The places of all items of a list. */
const getIndices = (items: readonly unknown[]) => items.map((_, index) => index);

/**
 * A reducer here either changes the draft it is given or returns a whole new state. Immer throws
 * if one does both.
 */
const assistantSlice = createSlice({
  name: "assistant",
  initialState,
  reducers: {
    /** Who cancels has the keys there; after a failure they may be in use elsewhere. */
    assistantRequestCancelled(state) {
      finishRequest(state);
      state.focusRequested = true;
    },

    /** Empties the conversation, and begins another one in the composer. */
    assistantConversationReset(
      state,
      {
        payload: { prompt, attachments, selections },
      }: PayloadAction<{
        prompt: string;
        attachments: AttachedKeys;
        selections: AssistantSelection[];
      }>,
    ) {
      // This also drops the active request, so a reply that comes in later finds no matching id
      // and is ignored.
      const next = startAfresh(state);
      const regex = { ...next.regex, attachments };
      return { ...next, prompt, selections, regex, focusRequested: true };
    },

    assistantPromptChanged(state, { payload }: PayloadAction<string>) {
      state.prompt = payload;
    },

    assistantComposerFocused(state) {
      state.focusRequested = false;
    },

    assistantRequestStarted(
      state,
      { payload }: PayloadAction<{ requestId: string; message: UserMessage }>,
    ) {
      const { requestId, message } = payload;
      // The message is kept here rather than in `messages`, so that `finishRequest` can still give
      // it back if no answer comes.
      state.activeRequest = { requestId, phase: "thinking", startedAt: message.sentAt, message };
      state.prompt = "";
      state.selections = [];
      // What the message does not carry waits for its mode.
      if (message.target !== null) state.pipeline.expectedOutput = null;
      else state.regex.attachments = { tests: [], testStrings: [] };
    },

    assistantReplyReceived(state, { payload }: PayloadAction<Reply>) {
      const { activeRequest } = state;
      // Skips a reply to a question that was cancelled or replaced, and a second reply to the same
      // one, whose message is already null.
      if (activeRequest?.requestId !== payload.requestId || !activeRequest.message) return;
      const { message: content, unread = [] } = payload;
      // Question and answer enter together, so the list holds no question without its answer. This
      // has to happen before the message is set to null below.
      state.messages.push(activeRequest.message, { role: "assistant", content, unread });
      state.conversation = payload.conversation;
      activeRequest.phase = "checking";
      activeRequest.message = null;
      // An answer without a proposal leaves the earlier proposal and its applied state in place.
      if (!payload.suggestion) return;
      if (payload.kind === "pipeline") {
        state.pipeline.suggestion = payload.suggestion;
        state.pipeline.applied = null;
        return;
      }
      const { tests, testStrings } = payload.suggestion.candidate.examples;
      // The later keys win over `withoutSuggestion`: the old marks are cleared first, then the new
      // proposal comes in with all its examples ticked. Three proposed tests give `selectedTests`
      // of [0, 1, 2].
      Object.assign(state.regex, {
        ...withoutSuggestion,
        suggestion: payload.suggestion,
        selectedTests: getIndices(tests),
        selectedTestStrings: getIndices(testStrings),
      });
    },

    assistantVerificationReceived(state, { payload }: PayloadAction<Verification>) {
      if (state.activeRequest?.requestId !== payload.requestId) return;
      const { regex, pipeline } = state;
      if (payload.kind === "regex") {
        // The proposal may have been discarded while it was being checked; its result is then
        // dropped.
        if (regex.suggestion) regex.suggestion.verification = payload.verification;
      } else if (pipeline.suggestion) {
        const { result, snapshot } = payload.verification;
        pipeline.suggestion.candidate.verification = result;
        pipeline.suggestion.verificationSnapshot = snapshot;
      }
    },

    assistantRequestEnded(
      state,
      { payload }: PayloadAction<{ requestId: string; cooldown: string | null }>,
    ) {
      // The end of an earlier question must not close the one that is now under way.
      if (state.activeRequest?.requestId !== payload.requestId) return;
      // A null cooldown means that this request brought none; one that is already running stays.
      if (payload.cooldown) state.cooldown = payload.cooldown;
      finishRequest(state);
    },

    /** Takes back what has ended by now, in milliseconds since 1970. */
    assistantDeadlinesReached(state, { payload: now }: PayloadAction<number>) {
      const { usage, cooldown } = state;
      // A date that cannot be parsed gives NaN, which compares as false, so such a deadline does
      // not count as reached.
      const hasCome = (date: string | null) => date !== null && Date.parse(date) <= now;
      // The reset date stays, but a percentage of 0 makes `getNextAllowanceReset` pass over it, so
      // the same date is not waited for again. A `day` of 100 becomes 0 and no longer gives
      // "day-limit".
      if (hasCome(usage.resetDay)) usage.day = 0;
      if (hasCome(usage.resetMonth)) usage.month = 0;
      if (hasCome(cooldown)) state.cooldown = null;
    },

    // The button of each of these goes away or another page comes: one types on in the composer, not in
    // the texts.
    regexSuggestionDiscarded(state) {
      // The attachments are not among these fields, so what is attached for the next message
      // survives.
      Object.assign(state.regex, withoutSuggestion);
      state.focusRequested = true;
    },
    pipelineSuggestionDiscarded(state) {
      state.pipeline.suggestion = null;
      state.pipeline.applied = null;
      state.focusRequested = true;
    },
    regexReplacementAppliedChanged(
      state,
      { payload }: PayloadAction<{ before: string; mode: EditorMode } | null>,
    ) {
      state.regex.appliedReplacement = payload;
      state.focusRequested = true;
    },
    regexAddedTestsChanged(state, { payload }: PayloadAction<UnitTest[] | null>) {
      state.regex.addedTests = payload;
      state.focusRequested = true;
    },
    regexAddedTestStringsChanged(state, { payload }: PayloadAction<TestString[] | null>) {
      state.regex.addedTestStrings = payload;
      state.focusRequested = true;
    },

    regexAttachmentsChanged(state, { payload }: PayloadAction<AttachedKeys>) {
      state.regex.attachments = payload;
    },
    regexAppliedChanged(state, { payload }: PayloadAction<{ before: RegexData } | null>) {
      state.regex.appliedRegex = payload;
    },
    regexSelectedTestsChanged(state, { payload }: PayloadAction<number[]>) {
      state.regex.selectedTests = payload;
    },
    regexSelectedTestStringsChanged(state, { payload }: PayloadAction<number[]>) {
      state.regex.selectedTestStrings = payload;
    },

    pipelineScopeChanged(state, { payload }: PayloadAction<PipelineScope | null>) {
      state.pipeline.scope = payload;
    },
    pipelineAppliedChanged(
      state,
      {
        payload,
      }: PayloadAction<{
        before: PipelineLayer[];
        scopeBefore: PipelineScope | null;
        scopeAfter: PipelineScope | null;
      } | null>,
    ) {
      // Only records the change for a later undo; `scope` itself has its own action.
      state.pipeline.applied = payload;
    },
    pipelineExpectedOutputChanged(state, { payload }: PayloadAction<ExpectedOutput | null>) {
      state.pipeline.expectedOutput = payload;
    },

    assistantSelectionAdded(state, { payload }: PayloadAction<AssistantSelection>) {
      // No limit is applied here; `getAttachmentLimitMessage` words the refusal when there are too
      // many.
      state.selections.push(payload);
      state.focusRequested = true;
    },
    assistantSelectionRemoved(state, { payload: key }: PayloadAction<string>) {
      // Goes by key and not by position; a key that is not in the list removes nothing.
      state.selections = state.selections.filter((selection) => selection.key !== key);
      state.focusRequested = true;
    },
  },
  // Redux Toolkit demands that every `addCase` comes before the first `addMatcher`. A changed
  // account drops the allowance too, while another workspace keeps it through `startAfresh`.
  extraReducers: (builder) => {
    const { getAssistantUsage, askRegexAssistant, askPipelineAssistant } = assistantApi.endpoints;
    const takeUsage = (
      state: AssistantState,
      { payload }: { payload: { usage: AssistantUsage } },
    ) => {
      state.usage = payload.usage;
    };
    builder
      .addCase(accountChanged, () => initialState)
      .addCase(workspaceLoaded, startAfresh)
      .addCase(workspaceClosed, startAfresh)
      .addMatcher(getAssistantUsage.matchFulfilled, (state, { payload }) => {
        // An empty payload leaves the last known usage standing.
        if (payload) state.usage = payload;
      })
      .addMatcher(askRegexAssistant.matchFulfilled, takeUsage)
      .addMatcher(askPipelineAssistant.matchFulfilled, takeUsage);
  },
});

/**
 * The regex fields that belong to one proposal. A new field of that sort must be added here too,
 * or it would outlive its proposal. The reducers read this constant only when they run, so it can
 * stand below the slice.
 */
const withoutSuggestion = {
  suggestion: null,
  appliedRegex: null,
  appliedReplacement: null,
  selectedTests: [],
  selectedTestStrings: [],
  addedTests: null,
  addedTestStrings: null,
} satisfies Partial<AssistantState["regex"]>;

/** Makes a selector of one that reads the store with the assistant's state in it. */
export const { selector: withAssistant } = appReducer.inject(assistantSlice);

export const {
  assistantRequestCancelled,
  assistantConversationReset,
  assistantPromptChanged,
  assistantComposerFocused,
  assistantRequestStarted,
  assistantReplyReceived,
  assistantVerificationReceived,
  assistantRequestEnded,
  assistantDeadlinesReached,
  regexSuggestionDiscarded,
  pipelineSuggestionDiscarded,
  regexAttachmentsChanged,
  regexAppliedChanged,
  regexReplacementAppliedChanged,
  regexSelectedTestsChanged,
  regexSelectedTestStringsChanged,
  regexAddedTestsChanged,
  regexAddedTestStringsChanged,
  pipelineScopeChanged,
  pipelineAppliedChanged,
  pipelineExpectedOutputChanged,
  assistantSelectionAdded,
  assistantSelectionRemoved,
} = assistantSlice.actions;
