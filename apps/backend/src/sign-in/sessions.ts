import type { SessionUser } from "@sievelab/schemas";
import type { Context } from "hono";
import { deleteCookie, getCookie, setCookie } from "hono/cookie";
import { HTTPException } from "hono/http-exception";
import type { Database, User } from "../database/tables.ts";
import { createSecret, hashSecret } from "../secrets.ts";

const COOKIE = "sievelab-session";

/** Counts from the sign-in. */
const LIFETIME_SECONDS = 90 * 24 * 3600;

/** Outlives the session, so that who comes back later is told of its end; browsers keep none longer. */
const COOKIE_SECONDS = 400 * 24 * 3600;

/**
 * Gives the user whose session the request's cookie names, or null without a cookie. A session that has
 * ended is told by 401: its user must not go on as somebody without an account.
 */
export async function findUser(database: Database, context: Context): Promise<User | null> {
  const token = getCookie(context, COOKIE);
  if (!token) return null;
  const user = await database
    .selectFrom("sessions")
    .innerJoin("users", "users.id", "sessions.userId")
    .selectAll("users")
    .where("tokenHash", "=", hashSecret(token))
    .where("expiresAt", ">", Date.now())
    .executeTakeFirst();
  if (!user && context.req.path !== "/api/session") throw new HTTPException(401);
  return user ?? null;
}

/** Signs a user in, and clears away what ran out before. */
export async function startSession(database: Database, context: Context, userId: number) {
  const now = Date.now();
  await database.deleteFrom("sessions").where("expiresAt", "<", now).execute();
  await database.deleteFrom("signInCodes").where("expiresAt", "<", now).execute();
  const token = createSecret();
  const expiresAt = now + LIFETIME_SECONDS * 1000;
  const session = { tokenHash: hashSecret(token), userId, expiresAt };
  await database.insertInto("sessions").values(session).execute();
  const rules = { httpOnly: true, sameSite: "Lax", maxAge: COOKIE_SECONDS } as const;
  setCookie(context, COOKIE, token, { ...rules, secure: true });
}

export async function endSession(database: Database, context: Context) {
  const tokenHash = hashSecret(deleteCookie(context, COOKIE) ?? "");
  await database.deleteFrom("sessions").where("tokenHash", "=", tokenHash).execute();
}

/** The user as the desktop program and its pages know them. */
export function describeUser(user: User | null): SessionUser {
  const { id: userId = null, name = null, email = null } = user ?? {};
  const avatar = { avatarLabel: name?.slice(0, 1).toUpperCase() ?? null, avatarUrl: null };
  const account = { userId, accountName: name, email, serviceProvider: user && "custom" };
  return {
    ...account,
    ...avatar,
    isLibraryModerator: user?.isModerator === 1,
    signedIn: user !== null,
  };
}
