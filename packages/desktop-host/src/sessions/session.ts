import type { Cookie, HostSession, SessionRequest } from "../desktop-host.ts";
import type { CookieJar } from "./cookie-jar.ts";
import { fetchFile } from "./fetch-file.ts";

/** Sends a request that already carries its cookies; must refuse redirects. */
export type SendRequest = (url: string, options: RequestInit) => Promise<Response>;

/** Requests of the shell with the cookies of one jar. */
export class Session implements HostSession {
  readonly userAgent: string;
  readonly #jar: CookieJar;
  readonly #send: SendRequest;
  #acceptedLanguages = "";

  constructor(userAgent: string, jar: CookieJar, send: SendRequest) {
    this.userAgent = userAgent;
    this.#jar = jar;
    this.#send = send;
  }

  setAcceptedLanguages(languages: string): void {
    this.#acceptedLanguages = languages;
  }

  async fetch(url: string, options: SessionRequest = {}): Promise<Response> {
    if (url.startsWith("file:")) return fetchFile(url, options);
    const headers = new Headers(options.headers);
    headers.set("user-agent", this.userAgent);
    if (this.#acceptedLanguages && !headers.has("accept-language")) {
      headers.set("accept-language", this.#acceptedLanguages);
    }
    const withCookies = options.credentials !== "omit";
    const cookies = withCookies ? this.#jar.headerFor(url) : null;
    if (cookies) headers.set("cookie", cookies);
    const response = await this.#send(url, {
      method: options.method,
      headers,
      body: options.body,
      signal: options.signal,
      redirect: "error",
    });
    if (withCookies) this.#jar.receive(url, response.headers.getSetCookie());
    return response;
  }

  async cookies(): Promise<readonly Cookie[]> {
    return this.#jar.all();
  }

  async setCookie(
    url: string,
    { domain, ...cookie }: Omit<Cookie, "domain" | "hostOnly"> & { domain?: string },
  ): Promise<void> {
    this.#jar.set({ ...cookie, domain: domain ?? new URL(url).hostname, hostOnly: !domain });
  }

  async removeCookie(url: string, name: string): Promise<void> {
    this.#jar.remove(url, name);
  }

  async clearCookies(): Promise<void> {
    this.#jar.clear();
  }

  /** Nothing to do: this session caches no answers. */
  async clearCache(): Promise<void> {}
}
