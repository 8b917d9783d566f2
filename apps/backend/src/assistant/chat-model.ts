import { t } from "@sievelab/translations";
import { HTTPException } from "hono/http-exception";
import type { AnswerSchema } from "./answer-schemas.ts";
import { findReason, readBody, readCompletion, UselessAnswer } from "./chat-completion.ts";

/** One message of a conversation, in the form that language models share. */
export interface ChatMessage {
  role: "system" | "user" | "assistant";
  content: string;
}

interface AskOptions<Answer> {
  schema: AnswerSchema;
  /** Aborts when nobody waits for the answer any more. */
  signal: AbortSignal;
  /** Makes an answer of the model's text; throws an `HTTPException` when there is none in it. */
  read: (text: string) => Answer;
}

/** Continues a conversation; a failure is an `HTTPException` with what the pages tell. */
export type AskModel = <Answer>(
  messages: readonly ChatMessage[],
  options: AskOptions<Answer>,
) => Promise<Answer>;

/** In milliseconds: the pages wait a little longer. */
const LONGEST_ANSWER_TIME = 300_000;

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

/**
 * Leaves out what a service repeats of a question: whoever reads the terminal of a server must not learn
 * it. Words that the instructions have, too, give nothing away.
 */
function withoutQuestion(reason: string, messages: readonly ChatMessage[]): string {
  const isKnown = (word: string, isAsked: boolean) =>
    messages.some(({ role, content }) => (role !== "system") === isAsked && content.includes(word));
  return reason.replace(/[\p{L}\p{N}_]{3,}/gu, (word) =>
    isKnown(word, true) && !isKnown(word, false) ? "…" : word,
  );
}

function createChatModel({ address, model, key, isForOwner }: ModelSettings): AskModel {
  /** The place of the first format that the service has not refused. */
  let accepted = 0;

  return async (messages, { schema, signal, read }) => {
    /**
     * Says in the terminal why there is no answer, and to whom else it concerns; `others` is what everybody
     * else hears.
     */
    function createFailure(reason: string, setting?: string, others = new HTTPException(503)) {
      const place = setting ? ` (${setting})` : "";
      const text = (key ? reason.replaceAll(key, "…") : reason) + place;
      console.error("The assistant's model does not answer:", withoutQuestion(text, messages));
      // Its header says how long to wait.
      const { res } = others;
      return isForOwner ? new HTTPException(424, { message: text, ...(res && { res }) }) : others;
    }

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
      const body = await readBody(answer);
      if (!answer.ok) {
        const reason = findReason(body);
        const limit = toLimit(answer);
        // The pages have a sentence of their own for it.
        if (limit && !reason) throw limit;
        const status = `${answer.status} ${answer.statusText}`.trim();
        throw createFailure(reason ?? status, settingsByStatus[answer.status], limit);
      }
      accepted = format;
      return readCompletion(body, read);
    } catch (error) {
      if (error instanceof HTTPException) throw error;
      if (timeout.aborted) throw new HTTPException(504);
      if (signal.aborted) throw new HTTPException(503);
      if (error instanceof UselessAnswer) {
        throw createFailure(error.message, error.setting, new HTTPException(502));
      }
      const { cause, message } = Object(error);
      const reason = t("Its address cannot be reached: {1}", Object(cause).message || message);
      throw createFailure(reason, "SIEVELAB_ASSISTANT_URL");
    }
  };
}

/** What is wrong when a service answers with such a status. */
const settingsByStatus: Record<number, string | undefined> = {
  401: "SIEVELAB_ASSISTANT_KEY",
  403: "SIEVELAB_ASSISTANT_KEY",
  404: "SIEVELAB_ASSISTANT_MODEL, SIEVELAB_ASSISTANT_URL",
};

/** What everybody can do something about: to ask less, or later. */
function toLimit({ status, headers }: Response): HTTPException | undefined {
  const retryAfter = headers.get("retry-after");
  // One that does not say when it ends is a matter of whoever pays for the service.
  if (status !== 413 && !(status === 429 && retryAfter)) return undefined;
  const res = new Response(null, {
    status,
    headers: retryAfter ? { "retry-after": retryAfter } : {},
  });
  return new HTTPException(status, { res });
}
