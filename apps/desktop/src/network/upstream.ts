import type { HostSession, SessionRequest } from "@sievelab/desktop-host";
import { t } from "@sievelab/translations";

const LOCAL_HOSTS = ["localhost", "localhost.", "127.0.0.1", "[::1]"];

/** Gives the origin of a backend server, or fails when the address is not safe to use as one. */
export function normalizeUpstream(input: string): string {
  const url = new URL(input);
  const isLocal = LOCAL_HOSTS.includes(url.hostname);
  if (url.protocol !== "https:" && !(url.protocol === "http:" && isLocal)) {
    throw new Error(t("Use HTTPS for the upstream, or HTTP on localhost for development."));
  }
  if (url.username || url.password || url.search || url.hash || url.pathname !== "/") {
    throw new Error(t("Use an upstream origin without credentials, a path, query, or fragment."));
  }
  return url.origin;
}

/** Says what is wrong with a server's certificate; null when a request has failed for another reason. */
export function findDistrust(error: unknown): string | null {
  const { code, message } = Object(Object(error).cause);
  return /CERT|^UNABLE_TO_VERIFY/.test(code) ? message : null;
}

let allRequests = new AbortController();

/** Sends a request to the backend with the cookies of a session; a redirect is an error. */
export function fetchUpstream(
  session: HostSession,
  url: string,
  options: SessionRequest = {},
): Promise<Response> {
  const { signal } = allRequests;
  return session.fetch(url, {
    ...options,
    signal: options.signal ? AbortSignal.any([options.signal, signal]) : signal,
  });
}

/** Cancels every request to the backend made so far: its answers belong to another account now. */
export function cancelUpstreamRequests(): void {
  allRequests.abort();
  allRequests = new AbortController();
}
