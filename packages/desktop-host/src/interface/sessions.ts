/** The stores of cookies. */
export interface HostSessions {
  /** Lasts: its cookies are there again at the next start. */
  readonly default: HostSession;
  /** A session in memory that shares nothing with any other; the same name gives the same one. */
  inMemory(name: string): HostSession;
}

/** Requests of the shell itself, with a store of cookies. */
export interface HostSession {
  readonly userAgent: string;
  setAcceptedLanguages(languages: string): void;
  /**
   * Fetches an `http:`, `https:` or `file:` address. Cookies are sent and kept unless `credentials`
   * is "omit". A redirect is an error. `file:` addresses know GET, HEAD and the header Range.
   */
  fetch(url: string, options?: SessionRequest): Promise<Response>;
  cookies(): Promise<readonly Cookie[]>;
  /** Keeps the cookie for `url`; it is host-only when it has no domain. */
  setCookie(
    url: string,
    cookie: Omit<Cookie, "domain" | "hostOnly"> & { domain?: string },
  ): Promise<void>;
  removeCookie(url: string, name: string): Promise<void>;
  clearCookies(): Promise<void>;
  clearCache(): Promise<void>;
}

/** As in `fetch`. */
export interface SessionRequest {
  method?: string;
  headers?: Record<string, string>;
  body?: string | Uint8Array<ArrayBuffer>;
  signal?: AbortSignal;
  credentials?: "include" | "omit";
}

/** A cookie as a session keeps it. */
export interface Cookie {
  name: string;
  value: string;
  domain: string;
  /** True when the cookie goes to its own host alone and not to hosts below it. */
  hostOnly: boolean;
  path: string;
  secure: boolean;
  httpOnly: boolean;
  sameSite: "strict" | "lax" | "none" | null;
  /** Milliseconds since 1970; null ends with the session. */
  expires: number | null;
}
