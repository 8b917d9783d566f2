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
}

/**
 * Reads which model the assistant asks: the address of its chat completions, its name, and the key if
 * it needs one. Null without an address: then there is no assistant.
 */
export function readModelSettings(environment: NodeJS.ProcessEnv): AskModel | null {
  const {
    SIEVELAB_ASSISTANT_URL: address,
    SIEVELAB_ASSISTANT_MODEL: model,
    SIEVELAB_ASSISTANT_KEY: key,
  } = environment;
  if (!address) return null;
  if (!model) throw new Error("The setting SIEVELAB_ASSISTANT_MODEL is missing.");
  return createChatModel({ address, model, key });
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

function createChatModel({ address, model, key }: ModelSettings): AskModel {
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
      if (!answer.ok) throw toFailure(answer);
      accepted = format;
      return await readCompletion(answer);
    } catch (error) {
      if (error instanceof HTTPException) throw error;
      throw new HTTPException(timeout.aborted ? 504 : 503);
    }
  };
}

async function readCompletion(answer: Response): Promise<string> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  // Leaving the loop ends the answer.
  for await (const chunk of answer.body ?? []) {
    length += chunk.length;
    if (length > LONGEST_ANSWER) throw new HTTPException(502);
    chunks.push(chunk);
  }
  try {
    const completion = v.parse(completionSchema, JSON.parse(Buffer.concat(chunks).toString()));
    return completion.choices[0]!.message.content;
  } catch {
    throw new HTTPException(502);
  }
}

/** Passes on what the user can do something about; a refused key is not theirs. */
function toFailure({ status, headers }: Response): HTTPException {
  if (status === 413) return new HTTPException(413);
  const retryAfter = headers.get("retry-after");
  const isBusy = status === 429;
  console.error("The assistant's model answered with status", status);
  return new HTTPException(isBusy ? 429 : 503, {
    res: new Response(null, {
      status: isBusy ? 429 : 503,
      headers: retryAfter ? { "retry-after": retryAfter } : {},
    }),
  });
}
