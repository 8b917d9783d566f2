import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import type { AnswerSchema } from "./answer-schemas.ts";

/** One message of a conversation, in the form that language models share. */
export interface ChatMessage {
  role: "system" | "user" | "assistant";
  content: string;
}

/** Answers a conversation with one text; a failure is an `HTTPException` with what the pages tell. */
export type AskModel = (
  messages: readonly ChatMessage[],
  options: { schema: AnswerSchema; signal: AbortSignal },
) => Promise<string>;

/** In milliseconds: the pages wait a little longer. */
const LONGEST_ANSWER_TIME = 300_000;

/** In bytes, with all that the service writes around the answer. */
const LONGEST_ANSWER = 2 ** 20;

/** How much of what a service says of a failure is passed on, in UTF-16 code units. */
const LONGEST_REASON = 300;

const completionSchema = v.object({
  choices: v.pipe(
    v.array(v.object({ message: v.object({ content: v.string() }) })),
    v.minLength(1),
  ),
});

interface ModelSettings {
  address: string;
  model: string;
  key: string | undefined;
  isForOwner: boolean;
}

/**
 * Reads which model the assistant asks: the address of its chat completions, its name, and the key if
 * it needs one. Null without an address: then there is no assistant. `isForOwner` tells whether those who
 * ask have made these settings themselves, and are told when one is wrong.
 */
export function readModelSettings(
  environment: NodeJS.ProcessEnv,
  isForOwner = false,
): AskModel | null {
  const {
    SIEVELAB_ASSISTANT_URL: address,
    SIEVELAB_ASSISTANT_MODEL: model,
    SIEVELAB_ASSISTANT_KEY: key,
  } = environment;
  if (!address) return null;
  if (!model) throw new Error("The setting SIEVELAB_ASSISTANT_MODEL is missing.");
  return createChatModel({ address, model, key, isForOwner });
}

/** The ways to ask for the form of an answer, the strictest first; not every service knows each. */
const formats = [
  (schema: AnswerSchema) => ({
    type: "json_schema",
    json_schema: { name: "answer", strict: true, schema },
  }),
  () => ({ type: "json_object" }),
  () => undefined,
];

/** What services answer that do not know the format, or fail at holding their model to it. */
const refusals = [400, 422, 500, 501];

function createChatModel({ address, model, key, isForOwner }: ModelSettings): AskModel {
  /** Says in the terminal why there is no answer, and to whom else it concerns. */
  function createFailure(reason: string, setting?: string): HTTPException {
    const message = [key ? reason.replaceAll(key, "…") : reason, setting && `(${setting})`];
    const text = message.filter(Boolean).join(" ");
    console.error("The assistant's model does not answer:", text);
    return isForOwner ? new HTTPException(424, { message: text }) : new HTTPException(503);
  }

  /** The place of the first format that the service has not refused. */
  let accepted = 0;

  return async (messages, { schema, signal }) => {
    const timeout = AbortSignal.timeout(LONGEST_ANSWER_TIME);
    const request = {
      method: "POST",
      headers: {
        "content-type": "application/json",
        ...(key && { authorization: `Bearer ${key}` }),
      },
      signal: AbortSignal.any([signal, timeout]),
      // The key goes to the address in the settings and nowhere else.
      redirect: "error",
    } as const;
    const ask = (format: number) => {
      const response_format = formats[format]!(schema);
      return fetch(address, {
        ...request,
        body: JSON.stringify({ model, messages, response_format }),
      });
    };
    try {
      let format = accepted;
      let answer = await ask(format);
      while (refusals.includes(answer.status) && format + 1 < formats.length) {
        format += 1;
        answer = await ask(format);
      }
      // One that does not say when it ends is a matter of whoever pays for the service.
      const isPassing = answer.status === 429 && answer.headers.has("retry-after");
      if (answer.status === 413 || isPassing) throw toLimit(answer);
      if (!answer.ok) {
        throw createFailure(await readReason(answer), settingsByStatus[answer.status]);
      }
      accepted = format;
      return await readCompletion(answer);
    } catch (error) {
      if (error instanceof HTTPException) throw error;
      if (timeout.aborted) throw new HTTPException(504);
      if (signal.aborted) throw new HTTPException(503);
      const { cause, message } = Object(error);
      throw createFailure(Object(cause).message || message, "SIEVELAB_ASSISTANT_URL");
    }
  };
}

/** What is wrong when a service answers with such a status. */
const settingsByStatus: Record<number, string | undefined> = {
  401: "SIEVELAB_ASSISTANT_KEY",
  403: "SIEVELAB_ASSISTANT_KEY",
  404: "SIEVELAB_ASSISTANT_MODEL, SIEVELAB_ASSISTANT_URL",
};

async function readText(answer: Response): Promise<string> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  // Leaving the loop ends the answer.
  for await (const chunk of answer.body ?? []) {
    length += chunk.length;
    if (length > LONGEST_ANSWER) throw new HTTPException(502);
    chunks.push(chunk);
  }
  return Buffer.concat(chunks).toString();
}

async function readCompletion(answer: Response): Promise<string> {
  const text = await readText(answer);
  try {
    const completion = v.parse(completionSchema, JSON.parse(text));
    return completion.choices[0]!.message.content;
  } catch {
    throw new HTTPException(502);
  }
}

const reasonSchema = v.union([
  v.object({ error: v.object({ message: v.string() }) }),
  v.object({ error: v.string() }),
  v.object({ message: v.string() }),
]);

/** Gives the service's own sentence about a failure, else what its status means. */
async function readReason(answer: Response): Promise<string> {
  const status = `${answer.status} ${answer.statusText}`.trim();
  try {
    const reason = v.parse(reasonSchema, JSON.parse(await readText(answer)));
    const failure = "error" in reason ? reason.error : reason;
    return (typeof failure === "string" ? failure : failure.message).slice(0, LONGEST_REASON);
  } catch {
    return status;
  }
}

/** Passes on what the user can do something about. */
function toLimit({ status, headers }: Response): HTTPException {
  const retryAfter = headers.get("retry-after");
  const res = new Response(null, {
    status,
    headers: retryAfter ? { "retry-after": retryAfter } : {},
  });
  return new HTTPException(status as 413 | 429, { res });
}
