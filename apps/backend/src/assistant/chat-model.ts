import { HTTPException } from "hono/http-exception";
import * as v from "valibot";

/** One message of a conversation, in the form that language models share. */
export interface ChatMessage {
  role: "system" | "user" | "assistant";
  content: string;
}

/** Answers a conversation with one text; a failure is an `HTTPException` with what the pages tell. */
export type AskModel = (messages: readonly ChatMessage[]) => Promise<string>;

/** In milliseconds: the pages wait a little longer. */
const LONGEST_ANSWER_TIME = 300_000;

const completionSchema = v.object({
  choices: v.pipe(
    v.array(v.object({ message: v.object({ content: v.string() }) })),
    v.minLength(1),
  ),
});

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
  return (messages) => askChatModel({ address, model, key }, messages);
}

interface ModelSettings {
  address: string;
  model: string;
  key?: string;
}

async function askChatModel(
  { address, model, key }: ModelSettings,
  messages: readonly ChatMessage[],
): Promise<string> {
  const headers = {
    "content-type": "application/json",
    ...(key && { authorization: `Bearer ${key}` }),
  };
  const body = JSON.stringify({ model, messages, response_format: { type: "json_object" } });
  const signal = AbortSignal.timeout(LONGEST_ANSWER_TIME);
  try {
    // The key goes to the address in the settings and nowhere else.
    const request = { method: "POST", headers, body, signal, redirect: "error" } as const;
    const answer = await fetch(address, request);
    if (!answer.ok) throw toFailure(answer);
    const completion = v.safeParse(completionSchema, await answer.json().catch(() => null));
    if (!completion.success) throw new HTTPException(502);
    return completion.output.choices[0]!.message.content;
  } catch (error) {
    if (error instanceof HTTPException) throw error;
    throw new HTTPException(signal.aborted ? 504 : 503);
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
