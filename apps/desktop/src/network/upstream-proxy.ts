import type { HostSession } from "@sievelab/desktop-host";
import { ASSISTANT_LIMITS, getErrorMessage } from "@sievelab/shared";
import { OWN_ORIGIN } from "./own-server.ts";
import { EDITOR_CONTENT_SECURITY_POLICY } from "./page-files.ts";
import { fetchUpstream } from "./upstream.ts";
import { watchSilence } from "./watch-silence.ts";

/** Headers of the backend's answer that concern its way to the shell alone. */
const HEADERS_FOR_THE_SHELL = ["set-cookie", "content-encoding", "content-length"];

let isOutageKnown = false;

/** Passes a page's request on to the backend, with the shell's cookies in place of the page's headers. */
export async function proxyToUpstream(
  session: HostSession,
  request: Request,
  upstream: string | null,
): Promise<Response> {
  if (upstream === null) return new Response(null, { status: 503 });
  const { pathname, search } = new URL(request.url);
  const hasBody = request.method !== "GET" && request.method !== "HEAD";
  const body = hasBody ? new Uint8Array(await request.arrayBuffer()) : undefined;
  // A language model thinks for minutes, and the server in this program is busy at most, never away.
  const isPatient = upstream === OWN_ORIGIN || pathname.startsWith("/api/assistant/");
  const silence = watchSilence(
    body?.length ?? 0,
    isPatient ? ASSISTANT_LIMITS.timeoutMs : undefined,
  );
  let answer: Response;
  try {
    answer = await fetchUpstream(session, upstream + pathname + search, {
      method: request.method,
      headers: {
        accept: request.headers.get("accept") ?? "application/json",
        "content-type": request.headers.get("content-type") ?? "application/json",
      },
      body,
      signal: AbortSignal.any([request.signal, silence.signal]),
    });
  } catch (error) {
    silence.stop();
    // Cancelled, by the page or because the account changed: nobody waits for an answer.
    if (error instanceof Error && error.name === "AbortError") throw error;
    // Pages ask often, some at every change of the pattern: one line per outage is enough.
    if (!isOutageKnown) {
      const { cause = error } = Object(error);
      console.warn(`The server at ${upstream} cannot be reached: ${getErrorMessage(cause)}`);
    }
    isOutageKnown = true;
    return new Response("The server cannot be reached.", { status: 503 });
  }
  isOutageKnown = false;
  const headers = new Headers(answer.headers);
  for (const name of HEADERS_FOR_THE_SHELL) headers.delete(name);
  headers.set("content-security-policy", "frame-ancestors 'none'");
  if (!answer.body) silence.stop();
  return new Response(answer.body && silence.follow(answer.body), {
    status: answer.status,
    headers,
  });
}

/**
 * Passes on a shared source file of the backend. It comes from another computer but stands at the
 * editor's own origin, so it must never run there as a script.
 */
export async function proxySourceFile(
  session: HostSession,
  request: Request,
  upstream: string,
): Promise<Response> {
  const { pathname } = new URL(request.url);
  const answer = await fetchUpstream(session, upstream + pathname, {
    method: request.method,
    signal: request.signal,
    credentials: "omit",
  });
  return new Response(answer.body, {
    status: answer.status,
    headers: {
      "content-type": "text/plain; charset=utf-8",
      "x-content-type-options": "nosniff",
      "content-security-policy": EDITOR_CONTENT_SECURITY_POLICY,
    },
  });
}
