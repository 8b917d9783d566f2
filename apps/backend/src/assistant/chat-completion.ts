import { type TextKey, t } from "@sievelab/translations";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";

/** In bytes, with all that the service writes around the answer. */
const LONGEST_ANSWER = 2 ** 20;

/** How much of what a service says of a failure is passed on, in UTF-16 code units. */
const LONGEST_REASON = 300;

const unreadable: TextKey = "Its answer is empty or cannot be read.";

/** Something came, but no answer; the message says why to whoever runs the model. */
export class UselessAnswer extends Error {
  /** The setting that may be wrong. */
  readonly setting: string | undefined;

  constructor(reason: string, setting?: string) {
    super(reason);
    this.setting = setting;
  }
}

/** Reads what a service sends. */
export async function readBody(answer: Response): Promise<string> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  try {
    // Leaving the loop ends the answer.
    for await (const chunk of answer.body ?? []) {
      length += chunk.length;
      if (length > LONGEST_ANSWER) break;
      chunks.push(chunk);
    }
  } catch {
    throw new UselessAnswer(t("Its answer broke off."));
  }
  if (length > LONGEST_ANSWER) throw new UselessAnswer(t(unreadable));
  return Buffer.concat(chunks).toString();
}

function parse(body: string): unknown {
  try {
    return JSON.parse(body);
  } catch {
    return undefined;
  }
}

const reasonSchema = v.union([
  v.object({ error: v.object({ message: v.string() }) }),
  v.object({ error: v.string() }),
  v.object({ message: v.string() }),
]);

/** Gives the service's own sentence about a failure; null when it says nothing. */
export function findReason(body: string): string | null {
  const { success, output } = v.safeParse(reasonSchema, parse(body));
  if (!success) return null;
  const failure = "error" in output ? output.error : output;
  return (typeof failure === "string" ? failure : failure.message).slice(0, LONGEST_REASON);
}

const choiceSchema = v.object({
  finish_reason: v.nullish(v.string()),
  // Some models have a place of its own for the words with which they refuse.
  message: v.object({ content: v.nullish(v.string()), refusal: v.nullish(v.string()) }),
});

const completionSchema = v.object({ choices: v.tupleWithRest([choiceSchema], v.unknown()) });

/** Why a model has stopped before it had answered. */
const ends: Record<string, TextKey | undefined> = {
  length: "It used up its tokens before it had answered.",
  content_filter: "A filter of the service stopped the answer.",
};

/** Takes the answer out of a chat completion. */
export function readCompletion<Answer>(body: string, read: (text: string) => Answer): Answer {
  const { success, output } = v.safeParse(completionSchema, parse(body));
  if (!success) {
    if (/^\s*</.test(body)) {
      const reason = t("Its address gives a web page instead of an answer.");
      throw new UselessAnswer(reason, "SIEVELAB_ASSISTANT_URL");
    }
    // Some services send their errors as a success.
    throw new UselessAnswer(findReason(body) ?? t(unreadable));
  }
  const [{ finish_reason, message }] = output.choices;
  try {
    return read(message.content || message.refusal || "");
  } catch (error) {
    if (!(error instanceof HTTPException)) throw error;
    throw new UselessAnswer(t(ends[finish_reason ?? ""] ?? unreadable));
  }
}
