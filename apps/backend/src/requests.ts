import { setTimeout } from "node:timers/promises";
import type { Context, Hono } from "hono";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import type { User } from "./database/tables.ts";
import { isPlainJson } from "./plain-json.ts";
import type { Asker } from "./threads/thread-pool.ts";

interface Environment {
  Variables: { user: User | null };
}

/** The routes; each below /api/ knows who asks. */
export type Backend = Hono<Environment>;

/** How long a reason may be: it can repeat what was sent. */
const LONGEST_REASON = 200;

/** Passes what has the form of the schema; everything else is answered with 400 and a reason. */
export function readInput<const Schema extends v.GenericSchema>(
  schema: Schema,
  input: unknown,
): v.InferOutput<Schema> {
  // Only the first is told, and there could be one for each of a million parts.
  const { success, output, issues } = v.safeParse(schema, input, { abortEarly: true });
  if (success) return output;
  const [issue] = issues;
  const place = v.getDotPath(issue);
  const message = `${place ? `${place}: ` : ""}${issue.message}`.slice(0, LONGEST_REASON);
  throw new HTTPException(400, { message });
}

/** In bytes; smaller bodies are read in less than a millisecond. */
const LARGE_BODY = 100_000;

/** Ends when the next large body may be read. */
let isRested: Promise<unknown> = Promise.resolve();

/** Reads a request's JSON; what is none is answered with 400. */
export async function readBody<const Schema extends v.GenericSchema>(
  schema: Schema,
  context: Context,
): Promise<v.InferOutput<Schema>> {
  const bytes = Buffer.from(await context.req.arrayBuffer());
  const read = () => readInput(schema, parseJson(bytes.toString()));
  if (bytes.length < LARGE_BODY) return read();
  // Nobody else is answered meanwhile: so most of the time belongs to them, however many bodies come.
  const start = isRested.then(() => performance.now());
  const input = start.then(read);
  isRested = input
    .catch(() => {})
    .then(async () => setTimeout(3 * (performance.now() - (await start))));
  return input;
}

function parseJson(text: string): unknown {
  if (!isPlainJson(text)) throw new HTTPException(400, { message: "The body has too many parts" });
  try {
    return JSON.parse(text);
  } catch {
    throw new HTTPException(400, { message: "The body is not valid JSON" });
  }
}

/**
 * Tells askers apart who share the server's threads. Who has no account is known by the address that the
 * proxy in front has seen.
 */
export function getAsker(context: Context<Environment>): Asker {
  const address = context.req.header("x-forwarded-for")?.split(",").at(-1)?.trim();
  const name = String(context.get("user")?.id ?? address);
  return { name, signal: context.req.raw.signal };
}

/** Gives who asks; without a session the answer is 401. */
export function requireUser(context: Context<Environment>): User {
  const user = context.get("user");
  if (!user) throw new HTTPException(401);
  return user;
}

/** The name of a workspace in addresses. */
export const fragmentSchema = v.pipe(v.string(), v.regex(/^[A-Za-z0-9]{6}$/));

/** The form of a fragment in a route. */
export const FRAGMENT = ":fragment{[A-Za-z0-9]{6}}";

/** What fits into a column of four bytes, like the versions in routes. */
export const versionSchema = v.pipe(
  v.number(),
  v.integer(),
  v.minValue(1),
  v.maxValue(999_999_999),
);

/** The form of a version in a route. */
export const VERSION = ":version{[1-9]\\d{0,8}}";

/** A text for a text column: PostgreSQL refuses NUL characters there. */
export const plainTextSchema = v.pipe(
  v.string(),
  v.check((text) => !text.includes("\0"), "NUL characters are not allowed"),
);
