/*
 * Offers the routes through which a signed-in person asks a language model about a regex or a
 * pipeline. Each POST route checks the body, decides what the model may see and hands over a
 * reader for its kind of answer; a shared function does the rest. That function checks the
 * allowance, adds the earlier turns, asks, and then counts the answer and stores the conversation.
 * The order matters: a question that fails on the way is neither counted nor remembered. For a
 * pipeline, the layers outside the scope are held back and put around the reply again.
 */
import {
  editorPipelineLayerSchema,
  flavorSchema,
  type PipelineAssistantReply,
  type RegexAssistantReply,
  regexSchema,
} from "@sievelab/schemas";
import { ASSISTANT_LIMITS, isRecord } from "@sievelab/shared";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import type { Database, User } from "../database/tables.ts";
import { type Backend, readBody, requireUser } from "../requests.ts";
import { secretSchema } from "../secrets.ts";
import {
  type Allowance,
  countAnswer,
  getUsage,
  readAllowance,
  requireAllowance,
} from "./allowance.ts";
import { type AnswerSchema, pipelineAnswerSchema, regexAnswerSchema } from "./answer-schemas.ts";
import { type AskModel, readModelSettings } from "./chat-model.ts";
import { keepConversation, readConversation } from "./conversations.ts";
import { pipelineInstructions, regexInstructions } from "./instructions.ts";
import { readPipelineAnswer } from "./pipeline-answer.ts";
import { readRegexAnswer } from "./regex-answer.ts";

/** What the server has to know to answer questions. */
export interface AssistantSettings {
  /** Null where there is no model to ask. */
  askModel: AskModel | null;
  /**
   * Null where answers are not counted.
   */
  allowance: Allowance | null;
}

/**
 * `isForOwner` concerns the model alone; the allowance is read in the same way for both.
 */
export function readAssistantSettings(
  environment: NodeJS.ProcessEnv,
  isForOwner = false,
): AssistantSettings {
  return {
    askModel: readModelSettings(environment, isForOwner),
    allowance: readAllowance(environment.SIEVELAB_ASSISTANT_ALLOWANCE),
  };
}

/** The most that is sent to the model with one question, in UTF-16 code units. */
const LONGEST_QUESTION = 200_000;

/**
 * Selections are limited in number but not in shape, and the last proposal is not checked at all.
 * Whatever handles them has to cope with any value.
 */
const questionEntries = {
  prompt: v.pipe(v.string(), v.nonEmpty(), v.maxLength(ASSISTANT_LIMITS.promptLength)),
  selections: v.pipe(v.array(v.unknown()), v.maxLength(ASSISTANT_LIMITS.selectionCount)),
  conversation: v.nullable(secretSchema),
  latestCandidate: v.unknown(),
};

/**
 * Members of the context that the schema does not know are let through and reach the model, as the
 * whole context is sent.
 */
const regexQuestionSchema = v.object({
  ...questionEntries,
  context: v.looseObject({
    ...regexSchema.entries,
    tests: v.pipe(v.array(v.unknown()), v.maxLength(ASSISTANT_LIMITS.testCount)),
    testStrings: v.pipe(v.array(v.unknown()), v.maxLength(ASSISTANT_LIMITS.testStringCount)),
  }),
});

const pipelineQuestionSchema = v.object({
  ...questionEntries,
  context: v.object({
    layers: v.array(editorPipelineLayerSchema),
    scope: v.nullable(v.object({ startKey: v.string(), endKey: v.string() })),
    defaultFlavor: flavorSchema,
  }),
  expectedOutput: v.nullable(v.object({ value: v.string() })),
});

type AssistantQuestion = v.InferOutput<v.ObjectSchema<typeof questionEntries, undefined>> & {
  context: object;
};

interface AnswerOptions<Answer> {
  instructions: string;
  schema: AnswerSchema;
  /** Aborts when nobody waits for the answer any more. */
  signal: AbortSignal;
  read: (text: string) => Answer;
}

/**
 * What the model hears of its last proposal, as much as there is room for: first how it did when it was
 * tried, then the smallest parts.
 */
function summarizeCandidate(candidate: unknown): Record<string, unknown> | null {
  // The model then reads `latestCandidate: null`, just as when there was no proposal.
  if (!isRecord(candidate)) return null;
  const { verification, ...rest } = candidate;
  const parts = Object.entries(rest)
    .map(([name, value]) => ({ name, value, length: JSON.stringify(value).length }))
    .sort((a, b) => a.length - b.length);
  const summary: Record<string, unknown> = { verification };
  // The outcome is included whatever its length; what it takes up is missing for the parts.
  let room = ASSISTANT_LIMITS.summaryLength - JSON.stringify(verification ?? null).length;
  for (const { name, value, length } of parts) {
    // With room for 100 and parts of 10, 60 and 50, the order is 10, 50, 60: 90 and 40 are left,
    // then -20, so the last is dropped. Room never grows again, so after the first part that does
    // not fit no other is taken.
    room -= length;
    if (room >= 0) summary[name] = value;
  }
  return summary;
}

/** A proposal holds the whole pipeline. */
function withoutLayers(candidate: unknown, keys: ReadonlySet<string>): unknown {
  if (!isRecord(candidate) || !Array.isArray(candidate.layers)) return candidate;
  // A layer without a known key stays: it is one that the model proposed as new, not one that is
  // hidden from it.
  const isLeft = (layer: unknown) => !isRecord(layer) || !keys.has(String(layer.key));
  return { ...candidate, layers: candidate.layers.filter(isLeft) };
}

/** Answers questions about patterns and pipelines with the help of a language model. */
export function addAssistant(
  backend: Backend,
  database: Database,
  { askModel, allowance }: AssistantSettings,
): void {
  /** Asks the model, and keeps the conversation once the answer can be read. */
  async function answer<Answer extends { message: string }>(
    user: User,
    { conversation, latestCandidate, ...question }: AssistantQuestion,
    { instructions, schema, signal, read }: AnswerOptions<Answer>,
  ) {
    if (!askModel) throw new HTTPException(503);
    // Comes before the model is asked, so a refused question costs nothing.
    requireAllowance(await getUsage(database, allowance, user.id));
    const earlier = await readConversation(database, user.id, conversation);
    const content = JSON.stringify({
      ...question,
      latestCandidate: summarizeCandidate(latestCandidate),
    });
    // Measured after the last proposal has been shortened, so a long one does not count in full.
    if (content.length > LONGEST_QUESTION) throw new HTTPException(413);
    const messages = [
      { role: "system", content: instructions } as const,
      ...earlier,
      { role: "user", content } as const,
    ];
    // The result is what `read` made of the text. If that throws, nothing below runs: the answer
    // is not counted, and the conversation stays as it was.
    const result = await askModel(messages, { schema, signal, read });
    if (allowance) await countAnswer(database, user.id);
    // Usage is read last and therefore includes this answer. Of the question just the prompt is
    // kept, so later turns do not carry old contexts along.
    return {
      ...result,
      conversation: await keepConversation(database, user.id, [
        ...earlier,
        { role: "user", content: question.prompt },
        // Some services refuse an empty message.
        { role: "assistant", content: result.message || "…" },
      ]),
      usage: await getUsage(database, allowance, user.id),
    };
  }

  backend.get("/api/assistant/usage", async (context) => {
    const user = requireUser(context);
    // Null tells that there is no model, which is not the same as an unused allowance.
    return context.json(askModel && (await getUsage(database, allowance, user.id)));
  });

  backend.post("/api/assistant/regex", async (context) => {
    const user = requireUser(context);
    const question = await readBody(regexQuestionSchema, context);
    const reply = await answer(user, question, {
      instructions: regexInstructions,
      schema: regexAnswerSchema,
      signal: context.req.raw.signal,
      // The reader needs the open regex to fit a new pattern to its flavor and delimiter.
      read: (text) => readRegexAnswer(text, question.context),
    });
    return context.json(reply satisfies RegexAssistantReply);
  });

  backend.post("/api/assistant/pipeline", async (context) => {
    const user = requireUser(context);
    const {
      context: pipeline,
      latestCandidate,
      ...question
    } = await readBody(pipelineQuestionSchema, context);
    const { layers, scope, defaultFlavor } = pipeline;
    // For the layers a, b, c and a scope from b to b, start is 1 and end is 2, as end lies behind
    // the last layer that is open. A startKey that is not found gives -1, an endKey that is not
    // found gives 0.
    const start = scope ? layers.findIndex(({ key }) => key === scope.startKey) : 0;
    const end = scope ? layers.findIndex(({ key }) => key === scope.endKey) + 1 : layers.length;
    // The second condition covers an unknown endKey and a scope that runs backwards. It asks for a
    // scope because an empty pipeline without one has 0 for both and is allowed.
    if (start < 0 || (end <= start && scope)) throw new HTTPException(400);
    // The model sees and replaces only the layers that may change.
    const open = layers.slice(start, end);
    // These keys are also taken out of the last proposal, which would otherwise show the model the
    // layers it must not change.
    const closed = new Set(layers.filter((layer) => !open.includes(layer)).map(({ key }) => key));
    const asked = {
      ...question,
      latestCandidate: withoutLayers(latestCandidate, closed),
      context: { layers: open, defaultFlavor, tests: [], testStrings: [] },
    };
    const reply = await answer(user, asked, {
      instructions: pipelineInstructions,
      schema: pipelineAnswerSchema,
      signal: context.req.raw.signal,
      // Given the open layers alone, the reader cannot match a key to a closed one, so an answer
      // cannot change it.
      read: (text) => readPipelineAnswer(text, { layers: open, defaultFlavor }),
    });
    // Without proposed layers the member stays empty, which is not the same as a pipeline without
    // layers. Otherwise the closed layers go back to both sides unchanged, so the reply holds the
    // whole pipeline.
    return context.json({
      ...reply,
      layers: reply.layers && [...layers.slice(0, start), ...reply.layers, ...layers.slice(end)],
    } satisfies PipelineAssistantReply);
  });
}
