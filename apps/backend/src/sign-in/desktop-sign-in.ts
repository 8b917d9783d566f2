import { randomInt } from "node:crypto";
import type { Context } from "hono";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import type { Database, Identity } from "../database/tables.ts";
import { type Backend, readBody, readInput } from "../requests.ts";
import { createSecret, hashSecret } from "../secrets.ts";
import { describeUser, endSession, startSession } from "./sessions.ts";

/** What the desktop program sends with the browser; it keeps the secret behind the challenge. */
const secretSchema = v.pipe(v.string(), v.regex(/^[\w-]{43}$/));
const requestSchema = v.object({ state: secretSchema, code_challenge: secretSchema });

export type DesktopRequest = v.InferOutput<typeof requestSchema>;

/** Gives the link that leads back to the desktop program; the identity is null for who refused. */
export type FinishSignIn = (request: DesktopRequest, identity: Identity | null) => Promise<string>;

/** Adds the pages that find out who sits in front of the browser. */
export type SignInPages = (backend: Backend, finish: FinishSignIn) => void;

const CODE_LIFETIME = 5 * 60_000;
const exchangeSchema = v.object({ code: v.string(), code_verifier: v.string() });

export const readDesktopRequest = (context: Context) =>
  readInput(requestSchema, context.req.query());

export function addDesktopSignIn(
  backend: Backend,
  database: Database,
  scheme: string,
  signInPages: SignInPages,
): void {
  signInPages(backend, async ({ state, code_challenge: challenge }, identity) => {
    if (!identity) return `${scheme}://auth?state=${state}&error=access_denied`;
    const code = createSecret();
    const userId = await saveUser(database, identity);
    const kept = { challenge, userId, expiresAt: Date.now() + CODE_LIFETIME };
    const row = { codeHash: hashSecret(code), ...kept };
    await database.insertInto("signInCodes").values(row).execute();
    return `${scheme}://auth?state=${state}&code=${code}`;
  });

  backend.post("/oauth/desktop/session", async (context) => {
    const { code, code_verifier } = await readBody(exchangeSchema, context);
    // Taken out before it is checked: a code has one try.
    const kept = await database
      .deleteFrom("signInCodes")
      .where("codeHash", "=", hashSecret(code))
      .returningAll()
      .executeTakeFirst();
    if (!kept || kept.expiresAt < Date.now() || kept.challenge !== hashSecret(code_verifier)) {
      throw new HTTPException(400, { message: "The sign-in code is not valid" });
    }
    await startSession(database, context, kept.userId);
    return context.json(null);
  });

  backend.get("/api/session", (context) => {
    const user = describeUser(context.get("user"));
    return context.json({ user, allowAnonymousAssistantUsage: false });
  });
  backend.delete("/api/session", async (context) => {
    await endSession(database, context);
    return context.json(null);
  });
}

/** Answers the person's number, a new one at their first sign-in. */
async function saveUser(database: Database, identity: Identity): Promise<number> {
  const { name = null, email = null } = identity;
  const user = await database
    .insertInto("users")
    .values({ id: randomInt(1, 2 ** 48 - 1), ...identity })
    .onConflict((same) => same.columns(["provider", "subject"]).doUpdateSet({ name, email }))
    .returning("id")
    .executeTakeFirstOrThrow();
  return user.id;
}
