/*
 * Sends the draft in the composer to the assistant and follows the question to its end: request,
 * reply, and a local check of what the reply proposes. The state at the time of sending is kept
 * and used throughout, so later edits on the page do not mix into the question or its check. The
 * store decides whether a question is still alive: once it names another request or none, a signal
 * aborts whatever is under way. However a question ends, its request is closed in the store.
 */
import { ASSISTANT_LIMITS, isRecord } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import {
  createNumberFormatter,
  createRandomKey,
  showToast,
  toastManager,
  trackEvent,
} from "../../page/index.ts";
import {
  type AppStore,
  api,
  getFlushedState,
  type RootState,
  watchState,
} from "../../store/index.ts";
import { takePipelineCheckSnapshot, takeRegexCheckSnapshot } from "../checks/check-snapshots.ts";
import type { MessageAttachments, UserMessage } from "../state/assistant-records.ts";
import {
  selectAssistant,
  selectAssistantAttachments,
  selectAssistantMode,
  selectAssistantStatus,
  selectAssistantUsageUnmetered,
} from "../state/assistant-selectors.ts";
import {
  assistantReplyReceived,
  assistantRequestEnded,
  assistantRequestStarted,
  assistantVerificationReceived,
  regexAttachmentsChanged,
} from "../state/assistant-slice.ts";
import { getAttachmentLimitMessage } from "../state/attachment-limits.ts";
import { type AssistantRequestError, assistantApi, UNUSABLE_MODEL } from "./assistant-endpoints.ts";
import { selectMessageAttachments } from "./message-attachments.ts";
import { createPipelineQuestion, createPipelineSuggestion } from "./pipeline-questions.ts";
import { clampPipelineScope, getPipelineScopeLabel } from "./pipeline-scope.ts";
import {
  createRegexQuestion,
  createRegexSuggestion,
  proposesRegex,
  withoutHiddenTemplates,
} from "./regex-questions.ts";

/** One question on its way, with the state of the page when it was sent. */
interface Question {
  store: AppStore;
  /**
   * Suggestions and checks are built from this state; the store is asked only for what may have
   * changed since.
   */
  state: RootState;
  requestId: string;
  attachments: MessageAttachments;
  /** Aborts as soon as the store names another question, or none. */
  signal: AbortSignal;
}

/** Says why the draft cannot be sent; null when it can. */
function findObstacle(state: RootState): string | null {
  const { promptLength } = ASSISTANT_LIMITS;
  if (selectAssistant(state).prompt.length > promptLength) {
    const most = createNumberFormatter()(promptLength);
    return t("Shorten your message to {1} characters or fewer.", most);
  }
  return getAttachmentLimitMessage(selectAssistantAttachments(state));
}

function createMessage(state: RootState): UserMessage {
  // Reads the draft, so it has to run before the request starts, which empties the composer.
  const { prompt, pipeline } = selectAssistant(state);
  const { layers } = state.textPipeline;
  const isPipeline = selectAssistantMode(state) === "pipeline";
  // The target is kept as finished text, so the message goes on naming the layers it was asked
  // about when they are moved or renamed later.
  return {
    role: "user",
    content: prompt,
    sentAt: Date.now(),
    attachments: selectMessageAttachments(state),
    target: isPipeline
      ? getPipelineScopeLabel(layers, clampPipelineScope(layers, pipeline.scope))
      : null,
  };
}

/** The notice of a failure, which stands where the next answer will be. */
const FAILURE_NOTICE = "assistant-failure";

/** Sends the draft, and tries what the answer proposes. Never rejects. */
export async function askAssistant(store: AppStore): Promise<void> {
  const state = getFlushedState(store);
  const { prompt } = selectAssistant(state);
  // A blank prompt or an assistant that is not ready ends here without a notice, and nothing in
  // the store changes.
  if (selectAssistantStatus(state) !== "ready" || prompt.trim() === "") return;
  const obstacle = findObstacle(state);
  if (obstacle) {
    showToast(obstacle, { type: "error" });
    return;
  }
  const requestId = createRandomKey();
  const message = createMessage(state);
  // A new question clears the notice of the last failure.
  toastManager.close(FAILURE_NOTICE);
  store.dispatch(assistantRequestStarted({ requestId, message }));

  const giveUp = new AbortController();
  const getActive = () => selectAssistant(store.getState()).activeRequest;
  // The watch begins after the start has been dispatched: the question's own id is then what it
  // compares with, and does not count as a change that would abort it.
  const unsubscribe = watchState(
    store,
    (present) => selectAssistant(present).activeRequest?.requestId,
    () => giveUp.abort(),
  );
  const { signal } = giveUp;
  const question = { store, state, requestId, attachments: message.attachments, signal };
  // Stays null when the question succeeds or is stopped; only a reported failure can set it.
  let cooldown: string | null = null;
  try {
    await (selectAssistantMode(state) === "pipeline" ? askAboutPipeline : askAboutRegex)(question);
  } catch (error) {
    // A stopped question fails as well, but that was wanted, so nothing is shown. The phase has to
    // be read here, before the end of the request is dispatched below.
    if (!signal.aborted) cooldown = reportFailure(store, error, getActive()?.phase === "checking");
  } finally {
    // Ending the request changes the id that is watched, so the watch has to go first, or every
    // question would abort at its end.
    unsubscribe();
    store.dispatch(assistantRequestEnded({ requestId, cooldown }));
    // Comes after the end of the request, because only then is a question that failed or was
    // stopped back in the composer.
    detachEditedExamples(question);
  }
}

/** The examples that are the very records they were: any edit makes a new one. */
const keepUnedited = <Item extends { key: string }>(
  keys: readonly string[],
  before: readonly Item[],
  present: readonly Item[],
) => keys.filter((key) => present.some((item) => item.key === key && before.includes(item)));

/**
 * A question that came back goes again with what it carried: what was written into its examples meanwhile
 * was not meant for the assistant. Whoever means it attaches them again.
 */
function detachEditedExamples({ store, state, attachments }: Question): void {
  const { selections, regex } = selectAssistant(store.getState());
  // Compared by identity: the composer holds the very list that was sent only if the question was
  // put back.
  const hasComeBack = selections === attachments.selections;
  if (!hasComeBack) return;
  const { tests, testStrings } = regex.attachments;
  const present = getFlushedState(store);
  // With examples 1 and 2 attached and 2 edited meanwhile, only 1 stays. An example that was
  // deleted is dropped too.
  store.dispatch(
    regexAttachmentsChanged({
      tests: keepUnedited(tests, state.unitTests.tests, present.unitTests.tests),
      testStrings: keepUnedited(
        testStrings,
        state.regexEditor.testStrings,
        present.regexEditor.testStrings,
      ),
    }),
  );
}

/**
 * The cooldown only has to be present; null is a valid value and means that there is no waiting
 * time.
 */
const isRequestError = (error: unknown): error is AssistantRequestError =>
  isRecord(error) && typeof error.message === "string" && "cooldown" in error;

/** Tells the user; gives the time before which nothing more should be asked. */
function reportFailure(store: AppStore, error: unknown, isChecking: boolean): string | null {
  // Whatever is not an error of the request, such as a check that failed to load or run, is logged
  // in full, while the user gets a general message.
  if (!isRequestError(error)) {
    console.error(error);
    const message = isChecking
      ? t("The local proposal check failed.")
      : t("The AI request failed. Try again.");
    showToast(message, { id: FAILURE_NOTICE, type: "error" });
    return null;
  }
  // Status 429 means too many requests, so the usage shown may be out of date; invalidating the
  // tag makes RTK Query load it again. Without metering there is nothing to refresh.
  if (error.status === 429 && !selectAssistantUsageUnmetered(store.getState())) {
    store.dispatch(api.util.invalidateTags(["AssistantUsage"]));
  }
  // What has to be set otherwise is copied from the message.
  const timeout = error.status === UNUSABLE_MODEL ? 0 : undefined;
  showToast(error.message, { id: FAILURE_NOTICE, type: "error", timeout });
  return error.cooldown;
}

interface AbortableRequest<Reply> {
  abort(): void;
  unwrap(): Promise<Reply>;
}

/** Waits for an answer, and gives up with the question. */
async function awaitAbortable<Reply>(
  request: AbortableRequest<Reply>,
  signal: AbortSignal,
): Promise<Reply> {
  const abort = () => request.abort();
  // A signal that was aborted before does not fire its event again, so this case is handled by
  // hand.
  if (signal.aborted) abort();
  signal.addEventListener("abort", abort);
  try {
    const reply = await request.unwrap();
    // A reply may arrive just as the question is given up; throwing here keeps it out of the
    // store.
    signal.throwIfAborted();
    return reply;
  } finally {
    // Otherwise the listener would outlive the request and abort it after it has been answered.
    signal.removeEventListener("abort", abort);
  }
}

/**
 * RTK Query then keeps no entry for the result in its cache; the reply is taken from the returned
 * promise alone.
 */
const untracked = { track: false };

function trackQuestion(
  { state, attachments }: Question,
  properties: { workspace: string; mode: string; target?: string },
): void {
  const { selections, testStrings, tests, expectedOutput } = attachments;
  // Carries counts, flags and the names of modes, not the text of the question or of its examples.
  trackEvent("assistant.request_started", {
    feature: "ai-assistant",
    follow_up: selectAssistant(state).messages.length > 0,
    inputs: selections.length + testStrings.length,
    tests: tests.length,
    expected_output: expectedOutput !== null,
    ...properties,
  });
}

async function askAboutRegex(question: Question): Promise<void> {
  const { store, state, requestId, attachments, signal } = question;
  const assistant = selectAssistant(state);
  // Kept whole for the suggestion below, while the body that is sent goes through
  // withoutHiddenTemplates first.
  const asked = createRegexQuestion(state, assistant, attachments);
  trackQuestion(question, { workspace: "regex", mode: asked.context.operation });
  const { askRegexAssistant } = assistantApi.endpoints;
  const reply = await awaitAbortable(
    store.dispatch(askRegexAssistant.initiate({ body: withoutHiddenTemplates(asked) }, untracked)),
    signal,
  );
  const suggestion = createRegexSuggestion(reply, asked, assistant);
  const { message, unread, conversation } = reply;
  // The answer goes into the store before the check, so it can be read while the proposal is still
  // being tried.
  store.dispatch(
    assistantReplyReceived({ kind: "regex", requestId, message, unread, conversation, suggestion }),
  );
  // A suggestion can consist of other things, such as test strings; without a proposed regex there
  // is nothing to try.
  if (!suggestion || !proposesRegex(reply)) return;

  const { verifyRegexProposal } = await import("../checks/verify-regex-proposal.ts");
  // The question may have been stopped while the module was loading.
  signal.throwIfAborted();
  // Taken from the state that was sent, so the proposal is tried on what the assistant was asked
  // about.
  const snapshot = takeRegexCheckSnapshot(state);
  const { candidate } = suggestion;
  const result = await verifyRegexProposal({ candidate, snapshot, signal });
  const verification = { result, snapshot, attachments };
  // The request id ties the result to its question, as it did for the reply.
  store.dispatch(assistantVerificationReceived({ kind: "regex", requestId, verification }));
}

async function askAboutPipeline(question: Question): Promise<void> {
  const { store, state, requestId, attachments, signal } = question;
  const assistant = selectAssistant(state);
  const body = createPipelineQuestion(state, assistant, attachments);
  // Without a scope the whole pipeline may change.
  const target = body.context.scope ? "range" : "pipeline";
  trackQuestion(question, { workspace: "pipeline", mode: "text-pipeline", target });
  const { askPipelineAssistant } = assistantApi.endpoints;
  const reply = await awaitAbortable(
    store.dispatch(askPipelineAssistant.initiate({ body }, untracked)),
    signal,
  );
  const suggestion = createPipelineSuggestion(reply, body, assistant);
  const { message, unread, conversation } = reply;
  store.dispatch(
    assistantReplyReceived({
      kind: "pipeline",
      requestId,
      message,
      unread,
      conversation,
      suggestion,
    }),
  );
  // An answer in words alone ends here, with its message already in the store.
  if (!suggestion) return;

  const { verifyPipelineProposal } = await import("../checks/verify-pipeline-proposal.ts");
  signal.throwIfAborted();
  const snapshot = takePipelineCheckSnapshot(state);
  const { layers, outputLayerKey } = suggestion.candidate;
  // The output counts as shareable only if one of the selections sent with the question holds
  // exactly the input that the check runs on. Without an expected output null is passed.
  const result = await verifyPipelineProposal({
    ...snapshot,
    layers,
    canShareOutput: body.selections.some(({ input }) => input === snapshot.input),
    expectedOutput: body.expectedOutput?.value ?? null,
    outputLayerKey,
    signal,
  });
  const verification = { result, snapshot };
  store.dispatch(assistantVerificationReceived({ kind: "pipeline", requestId, verification }));
}
