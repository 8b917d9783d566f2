/*
 * Tests the way of a question to the assistant against a real store, with the network replaced by
 * requests that a test answers when it chooses. The first tests follow a question that is stopped,
 * fails, or outlives its workspace. The later ones call the helpers directly: how a suggestion
 * grows out of a reply and the proposal before it, and which part of a pipeline may change.
 */
import { configureStore } from "@reduxjs/toolkit";
import type { PipelineLayer, RegexAssistantReply } from "@sievelab/schemas";
import { expect, onTestFinished, test, vi } from "vitest";
import { answerRequests } from "../../store/backend/answer-requests.fixture.ts";
import {
  api,
  appReducer,
  regexFlavorChanged,
  regexStringChanged,
  workspaceClosed,
} from "../../store/index.ts";
import { unitTestModified, unitTestsAdded } from "../../store/unit-tests/index.ts";
import { selectAssistant, selectAssistantStatus } from "../state/assistant-selectors.ts";
import {
  assistantPromptChanged,
  assistantRequestCancelled,
  assistantSelectionAdded,
  regexAttachmentsChanged,
} from "../state/assistant-slice.ts";
import { askAssistant } from "./ask-assistant.ts";
import { diffPipelineLayers } from "./pipeline-questions.ts";
import { clampPipelineScope, findProposedEnd, getPipelineScopeLabel } from "./pipeline-scope.ts";
import { createRegexQuestion, createRegexSuggestion } from "./regex-questions.ts";

const unitTest = {
  ...{ description: null, testString: "a", compareString: "" },
  ...{ target: "regex" as const, criteria: "DOES_MATCH" as const },
};

const usage = { day: 1, month: 1, disabled: false, resetDay: null, resetMonth: null };

const selection = {
  ...{ key: "s", name: "Input 1", input: "text", from: 0, to: 4, excerptFrom: 0, inputLength: 4 },
  matchStatus: "matched" as const,
};

/** A page whose questions are answered by hand. */
function openAssistant() {
  const store = configureStore({
    reducer: appReducer,
    // The middleware of the API has to be there, since the questions are sent as RTK Query
    // requests.
    middleware: (getDefault) => getDefault({ serializableCheck: false }).concat(api.middleware),
  });
  // Holds each request with the function that answers it, so a test can act while the question is
  // still on its way.
  const requests: { body: Record<string, unknown>; answer: (reply: object) => void }[] = [];
  answerRequests(async (request) => {
    const body = await request.json();
    return new Promise<Response>((resolve, reject) => {
      // Like a real fetch, the pending request rejects when it is aborted; otherwise a stopped
      // question would wait for an answer for ever.
      request.signal.addEventListener("abort", () => reject(request.signal.reason));
      requests.push({
        body,
        // The defaults form a complete reply, of which a test overrides only what matters to it.
        answer: (reply) =>
          resolve(Response.json({ message: "a", tests: [], testStrings: [], usage, ...reply })),
      });
    });
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  const ask = (prompt: string) => {
    store.dispatch(assistantPromptChanged(prompt));
    return askAssistant(store);
  };
  return { store, requests, ask, read: () => selectAssistant(store.getState()) };
}

const example: Partial<RegexAssistantReply> = { testStrings: [{ value: "new" }] };

test("a question that is stopped comes back into the composer, and its answer changes nothing", async () => {
  const { store, requests, ask, read } = openAssistant();
  store.dispatch(assistantSelectionAdded(selection));
  // Not awaited here, since the promise settles only once the request is answered or stopped.
  const asking = ask("Why?");
  await expect.poll(() => requests).toHaveLength(1);
  // Sending empties the composer: prompt and selections have moved into the question.
  expect(read()).toMatchObject({ prompt: "", selections: [] });
  expect(selectAssistantStatus(store.getState())).toBe("busy");
  store.dispatch(assistantRequestCancelled());
  // The answer comes after the stop, and must leave neither a message nor a suggestion.
  requests[0]!.answer(example);
  await asking;
  expect(read()).toMatchObject({
    ...{ prompt: "Why?", selections: [selection], messages: [], activeRequest: null },
    regex: { suggestion: null },
  });
});

test("a question that fails comes back, and leaves the keys where they are", async () => {
  const { ask, read } = openAssistant();
  // Takes the place of the handler that waits, so this question fails at once with a server error.
  answerRequests(() => Response.json({}, { status: 500 }));
  await ask("Why?");
  expect(read()).toMatchObject({ prompt: "Why?", focusRequested: false });
});

test("a question that comes back carries nothing that was written into its examples meanwhile", async () => {
  const { store, requests, ask, read } = openAssistant();
  store.dispatch(unitTestsAdded([unitTest, { ...unitTest, testString: "b" }]));
  // The store gives the examples their keys, so they are read back from it before they can be
  // attached.
  const [first, second] = store.getState().unitTests.tests.map(({ key }) => key) as [
    string,
    string,
  ];
  store.dispatch(regexAttachmentsChanged({ tests: [first, second], testStrings: [] }));
  const asking = ask("Why?");
  await expect.poll(() => requests).toHaveLength(1);
  // Happens while the question is under way: the second example is no longer the record that was
  // sent, the first one still is.
  store.dispatch(unitTestModified({ key: second, test: { ...unitTest, testString: "password" } }));
  store.dispatch(assistantRequestCancelled());
  await asking;
  // Only the untouched example stays attached; the edited one would otherwise go out with the next
  // question.
  expect(read().regex.attachments.tests).toEqual([first]);
});

test("an answer stays with the workspace that it was asked for", async () => {
  const { store, requests, ask, read } = openAssistant();
  const asking = ask("Why?");
  await expect.poll(() => requests).toHaveLength(1);
  // Closing the workspace ends the question without bringing its prompt back, unlike a stop by the
  // user.
  store.dispatch(workspaceClosed());
  requests[0]!.answer(example);
  await asking;
  expect(read()).toMatchObject({ prompt: "", messages: [], regex: { suggestion: null } });
});

test("an answer builds on the proposal before it, unless the user has gone on without that", async () => {
  const { store, requests, ask, read } = openAssistant();
  store.dispatch(regexStringChanged("old"));
  const answer = async (prompt: string, reply: object) => {
    const asking = ask(prompt);
    await expect.poll(() => requests).toHaveLength(1);
    // Taking the request off the list lets the next question wait for a length of one again.
    requests.shift()!.answer(reply);
    await asking;
    return read().regex.suggestion?.candidate;
  };
  // Without a pattern of its own nothing is tried, which would need an engine.
  await answer("1", { ...example, operation: "substitution" });
  // The second reply names no operation, so the substitution can only come from the first
  // proposal.
  expect(await answer("2", example)).toMatchObject({ regex: "old", operation: "substitution" });
  store.dispatch(regexFlavorChanged("java"));
  // The user has changed the flavor since, so the proposal is dropped and the operation is again
  // that of the page.
  expect(await answer("3", example)).toMatchObject({ flavor: "java", operation: "match" });
  // Sets up a new proposal with a substitution, for the change of the pattern below to discard.
  await answer("4", { ...example, operation: "substitution" });
  store.dispatch(regexStringChanged("own"));
  expect(await answer("5", example)).toMatchObject({ regex: "own", operation: "match" });
  // Five questions with their five answers: setting a proposal aside removes no message.
  expect(read().messages).toHaveLength(10);
});

test("a replacement is proposed as one, also when the answer forgets to say so", () => {
  const { store, read } = openAssistant();
  const attachments = { selections: [], tests: [], testStrings: [], expectedOutput: null };
  const question = createRegexQuestion(store.getState(), read(), attachments);
  const reply = { message: "", conversation: null, usage, tests: [], testStrings: [] };
  // The reply has a replacement but no operation; the suggestion has to become a substitution all
  // the same, or the replacement would have no effect.
  const suggestion = createRegexSuggestion({ ...reply, replacement: "$1" }, question, read());
  expect(suggestion).toMatchObject({
    candidate: { operation: "substitution", substitution: "$1" },
    changes: { replacement: true },
  });
});

// Each row gives a name, what the user changed after the proposal, and what the next candidate
// must hold. A pattern of the user's own drops the proposed replacement too, while a replacement
// of the user's own leaves the proposed pattern.
test.each([
  ["nothing applied", {}, { regex: "new", substitution: "$1" }],
  ["the pattern applied", { regex: "new" }, { regex: "new", substitution: "$1" }],
  ["another pattern", { regex: "own" }, { regex: "own", substitution: "" }],
  ["another replacement", { substitution: "own" }, { regex: "new", substitution: "own" }],
])("a proposal is kept with %s", (_, changes, kept) => {
  const { store, read } = openAssistant();
  const attachments = { selections: [], tests: [], testStrings: [], expectedOutput: null };
  const question = createRegexQuestion(store.getState(), read(), attachments);
  const reply = { message: "", conversation: null, usage, tests: [], testStrings: [] };
  const proposal = { ...reply, regex: "new", replacement: "$1" };
  const suggestion = createRegexSuggestion(proposal, question, read());
  // Stands for the following question: the same one, with the user's changes in its context.
  const next = { ...question, context: { ...question.context, ...changes } };
  const assistant = { ...read(), regex: { ...read().regex, suggestion } };
  // This reply brings only flags, so the pattern and the replacement of the candidate come from
  // the earlier proposal or from the context.
  expect(createRegexSuggestion({ ...reply, flags: "i" }, next, assistant)).toMatchObject({
    candidate: { flags: "i", ...kept },
  });
});

const createLayer = (key: string, name: string | null = null): PipelineLayer => ({
  ...{ key, name, disabled: false, type: "text", operation: "trim-lines", settings: {} },
});

test("of a long pipeline twelve layers may change, and changes are found by content and order", () => {
  const layers = Array.from({ length: 14 }, (_, index) => createLayer(`${index}`));
  const scope = clampPipelineScope(layers, null);
  expect(scope).toEqual({ startKey: "0", endKey: "11" });
  expect(getPipelineScopeLabel(layers, scope)).toBe("Layers 1–12");
  // From index 2 exactly twelve of the fourteen layers remain, so a scope asked for at 9 is moved
  // back to there.
  expect(clampPipelineScope(layers, { startKey: "9", endKey: "9" })?.startKey).toBe("2");

  const [a, b, c] = ["a", "b", "c"].map((key) => createLayer(key)) as [
    PipelineLayer,
    PipelineLayer,
    PipelineLayer,
  ];
  const diff = (proposed: PipelineLayer[]) => diffPipelineLayers([a, b, c], proposed);
  // A copy with equal content is no change, so layers are not compared by identity.
  expect(diff([{ ...a }, b, c])).toEqual({ indices: [], removed: 0 });
  // A known key with another name counts as changed, and a new key as added; nothing is missing,
  // so none is removed.
  expect(diff([a, createLayer("b", "other"), createLayer("new"), c])).toEqual({
    indices: [1, 2],
    removed: 0,
  });
  // Swapping two layers marks both, although their content is the same; the missing third is
  // counted as removed.
  expect(diff([b, a])).toEqual({ indices: [0, 1], removed: 1 });
});

test("a scope can be sent whatever became of the layers at its ends", () => {
  const layers = ["0", "1", "2", "3", "4"].map((key) => createLayer(key));
  // Labels count from one, so the keys 1 to 3 read as layers 2 to 4.
  const clamp = (startKey: string, endKey: string) =>
    getPipelineScopeLabel(layers, clampPipelineScope(layers, { startKey, endKey }));
  expect(clamp("1", "3")).toBe("Layers 2–4");
  // A layer at its end was moved before the first one, or is gone.
  expect(clamp("3", "1")).toBe("Layers 2–4");
  // With one end gone the scope shrinks to the layer that is left; with both gone it covers the
  // whole pipeline.
  expect(clamp("1", "gone")).toBe("2. Trim lines");
  expect(clamp("gone", "gone")).toBe("Entire pipeline");

  const scope = { startKey: "1", endKey: "3" };
  const context = { layers, scope, defaultFlavor: "pcre2" as const };
  // Two new layers take the place of the scope from 1 to 3, between the neighbours 0 and 4 that
  // lie outside it.
  const answer = ["0", "new", "newer", "4"].map((key) => createLayer(key));
  // The end key is gone from the answer, so the end is the last layer before 4, the first one
  // behind the scope.
  expect(findProposedEnd(answer, context)).toBe("newer");
  expect(findProposedEnd(layers, context)).toBe("3");
});
