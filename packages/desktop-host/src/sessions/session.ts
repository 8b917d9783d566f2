/*
 * Sends the shell's requests with the session's own headers and cookies, and keeps the cookies
 * that the answers set. File addresses take another way: they are read from the disk and touch
 * neither headers nor jar. The other cookie methods work on the same jar as fetch, which is opened
 * once, when first needed.
 */
import type { Cookie, HostSession, SessionRequest } from "../desktop-host.ts";
import type { CookieJar } from "./cookie-jar.ts";
import { fetchFile } from "./fetch-file.ts";

/** Sends a request that already carries its cookies; must refuse redirects. */
export type SendRequest = (url: string, options: RequestInit) => Promise<Response>;

/** Requests of the shell with the cookies of one jar. */
export class Session implements HostSession {
  readonly userAgent: string;
  readonly #openJar: () => Promise<CookieJar>;
  readonly #send: SendRequest;
  #jar: Promise<CookieJar> | null = null;
  #acceptedLanguages = "";

  /** `openJar` runs at the first use of the session's cookies. */
  constructor(userAgent: string, openJar: () => Promise<CookieJar>, send: SendRequest) {
    this.userAgent = userAgent;
    this.#openJar = openJar;
    this.#send = send;
  }

  setAcceptedLanguages(languages: string): void {
    this.#acceptedLanguages = languages;
  }

  async fetch(url: string, options: SessionRequest = {}): Promise<Response> {
    if (url.startsWith("file:")) return fetchFile(url, options);
    const headers = new Headers(options.headers);
    headers.set("user-agent", this.userAgent);
    // The caller's own accept-language wins, whereas its user-agent has just been replaced by the
    // session's.
    if (this.#acceptedLanguages && !headers.has("accept-language")) {
      headers.set("accept-language", this.#acceptedLanguages);
    }
    // With credentials omitted the jar is not even opened, and the optional calls below neither
    // send nor keep cookies.
    const jar = options.credentials === "omit" ? null : await this.#getJar();
    const cookies = jar?.headerFor(url);
    if (cookies) headers.set("cookie", cookies);
    const response = await this.#send(url, {
      method: options.method,
      headers,
      body: options.body,
      signal: options.signal,
      redirect: "error",
    });
    // Stored before the caller gets the response, so a request that follows it already sends the
    // new cookies. As redirects are refused, the answer belongs to the address that was asked.
    jar?.receive(url, response.headers.getSetCookie());
    return response;
  }

  async cookies(): Promise<readonly Cookie[]> {
    return (await this.#getJar()).all();
  }

  async setCookie(
    url: string,
    { domain, ...cookie }: Omit<Cookie, "domain" | "hostOnly"> & { domain?: string },
  ): Promise<void> {
    // Without a domain the cookie goes to this one host; with one, also to the hosts below it.
    const scope = { domain: domain ?? new URL(url).hostname, hostOnly: !domain };
    (await this.#getJar()).set({ ...cookie, ...scope });
  }

  async removeCookie(url: string, name: string): Promise<void> {
    (await this.#getJar()).remove(url, name);
  }

  async clearCookies(): Promise<void> {
    (await this.#getJar()).clear();
  }

  /** Nothing to do: this session caches no answers. */
  async clearCache(): Promise<void> {}

  #getJar(): Promise<CookieJar> {
    // The promise is kept, not the jar, so calls made while it is still opening share one jar.
    this.#jar ??= this.#openJar();
    return this.#jar;
  }
}
