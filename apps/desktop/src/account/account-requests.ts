import { randomUUID } from "node:crypto";
import type { Cookie, DesktopHost, HostSession, SessionRequest } from "@sievelab/desktop-host";
import { check, type SessionUser, sessionUserSchema } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import * as v from "valibot";
import { fetchUpstream, findDistrust } from "../network/upstream.ts";

/** How long a request of a sign-in may take, in milliseconds. */
const REQUEST_LIMIT = 15_000;

/** How long signing out waits for the server, in milliseconds. */
const SIGN_OUT_LIMIT = 3000;

/** How long a server that was away is left alone before it is told of a sign-out, in milliseconds. */
const SIGN_OUT_RETRY = 60_000;

/** The session that a server has just begun, with the cookies that prove it. */
export interface SignInSession {
  account: SessionUser;
  cookies: readonly Cookie[];
}

/** Who the server takes the sender of a request for. */
const sessionSchema = v.object({
  user: sessionUserSchema,
  allowAnonymousAssistantUsage: v.boolean(),
});

/** Asks a server; without an answer the error names it. */
async function request(
  session: HostSession,
  url: string,
  options: SessionRequest = {},
): Promise<Response> {
  try {
    const signal = AbortSignal.timeout(REQUEST_LIMIT);
    return await fetchUpstream(session, url, { ...options, signal });
  } catch (cause) {
    const { host } = new URL(url);
    const distrust = findDistrust(cause);
    const message = distrust
      ? t(
          "The certificate of {1} is not trusted: {2}. If your company has its own authority, name its file in NODE_EXTRA_CA_CERTS when you start the program.",
          host,
          distrust,
        )
      : describeOutage(host);
    throw new Error(message, { cause });
  }
}

const describeOutage = (host: string) =>
  t("Could not connect to {1}. Check the server address and your connection.", host);

/** Asks a server who is signed in there with the cookies of a session. */
export async function readSession(session: HostSession, upstream: string) {
  const answer = await request(session, `${upstream}/api/session`);
  // Another server, or the sign-in of a Wi-Fi, answers with a page.
  const body: unknown = answer.ok ? await answer.json().catch(() => null) : null;
  if (!check(sessionSchema, body)) throw new Error(describeOutage(new URL(upstream).host));
  return body;
}

/**
 * Begins a session apart from the one that the pages use, so that its cookies can still be thrown away.
 */
export async function readSignInSession(
  { sessions }: DesktopHost,
  upstream: string,
  path: string,
  options: SessionRequest,
): Promise<SignInSession> {
  const session = sessions.inMemory("desktop-sign-in");
  try {
    const answer = await request(session, upstream + path, options);
    if (!answer.ok) throw new Error(t("Unable to complete desktop sign-in."));
    const { user } = await readSession(session, upstream);
    const cookies = await session.cookies();
    if (!cookies.length || !user.signedIn || user.userId === null) {
      throw new Error(t("The backend did not return a signed-in session."));
    }
    return { account: user, cookies };
  } finally {
    await session.clearCookies();
  }
}

/** Gives a session the cookies of another one. */
export async function copyCookies(
  session: HostSession,
  upstream: string,
  cookies: readonly Cookie[],
): Promise<void> {
  await Promise.all(
    cookies.map(({ domain, hostOnly, ...cookie }) =>
      session.setCookie(upstream, hostOnly ? cookie : { ...cookie, domain }),
    ),
  );
}

/**
 * Ends the pages' session on the server. One that cannot be reached hears of it as soon as it can, unless
 * the program ends before.
 */
export async function revokeUpstreamSession(
  { sessions }: DesktopHost,
  upstream: string,
): Promise<void> {
  const cookies = await sessions.default.cookies();
  if (await revoke(sessions.default, upstream)) return;
  const ended = sessions.inMemory(`ended ${randomUUID()}`);
  await copyCookies(ended, upstream, cookies);
  const retry = setInterval(async () => {
    if (await revoke(ended, upstream)) clearInterval(retry);
  }, SIGN_OUT_RETRY);
  retry.unref();
}

/** False when the server has not heard it. */
async function revoke(session: HostSession, upstream: string): Promise<boolean> {
  const options = { method: "DELETE", headers: { origin: upstream } };
  const signal = AbortSignal.timeout(SIGN_OUT_LIMIT);
  return fetchUpstream(session, `${upstream}/api/session`, { ...options, signal }).then(
    ({ status }) => status < 500,
    () => false,
  );
}

/** Forgets all that the pages' requests have left. */
export async function clearAccountBrowsingData({ sessions }: DesktopHost): Promise<void> {
  await sessions.default.clearCookies();
  await sessions.default.clearCache();
}
