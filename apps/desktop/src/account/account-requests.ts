import type { Cookie, DesktopHost, HostSession, SessionRequest } from "@sievelab/desktop-host";
import { check, type SessionUser, sessionUserSchema } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import * as v from "valibot";
import { fetchUpstream, findDistrust } from "../network/upstream.ts";

/** How long a request of a sign-in may take, in milliseconds. */
const REQUEST_LIMIT = 15_000;

/** How long signing out waits for the server, in milliseconds. */
const SIGN_OUT_LIMIT = 3000;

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

/** Ends the pages' session on the server; one that cannot be reached lets it run out. */
export async function revokeUpstreamSession(
  { sessions }: DesktopHost,
  upstream: string,
): Promise<void> {
  await fetchUpstream(sessions.default, `${upstream}/api/session`, {
    method: "DELETE",
    headers: { origin: upstream },
    signal: AbortSignal.timeout(SIGN_OUT_LIMIT),
  }).catch(() => {});
}

/** Forgets all that the pages' requests have left. */
export async function clearAccountBrowsingData({ sessions }: DesktopHost): Promise<void> {
  await sessions.default.clearCookies();
  await sessions.default.clearCache();
}
