import type { Cookie } from "../desktop-host.ts";
import { isSentTo } from "./cookie-scope.ts";
import { readSetCookie } from "./set-cookie.ts";

/**
 * Keeps cookies and says which of them go to an address. Ours, because the library for it brings a list
 * of all public suffixes: the shell would be twice as large and start later, to meet only its own server.
 */
export class CookieJar {
  #cookies: Cookie[];
  readonly #changed: (cookies: readonly Cookie[]) => void;

  constructor(
    cookies: readonly Cookie[] = [],
    changed: (cookies: readonly Cookie[]) => void = () => {},
  ) {
    this.#cookies = [...cookies];
    this.#changed = changed;
  }

  all(): readonly Cookie[] {
    this.#cookies = this.#cookies.filter(isAlive);
    return this.#cookies;
  }

  /** The value of the header Cookie for a request, or null when nothing is to be sent. */
  headerFor(address: string): string | null {
    const url = new URL(address);
    const sent = this.all().filter((cookie) => isSentTo(cookie, url));
    // Longer paths first: a server takes the first of two cookies with one name.
    sent.sort((a, b) => b.path.length - a.path.length);
    return sent.length ? sent.map(({ name, value }) => `${name}=${value}`).join("; ") : null;
  }

  /** Keeps what an answer's Set-Cookie headers say; an expired cookie removes the one it replaces. */
  receive(address: string, headers: readonly string[]): void {
    const url = new URL(address);
    const received = headers
      .map((header) => readSetCookie(header, url))
      .filter((cookie) => cookie !== null);
    if (received.length) this.set(...received);
  }

  set(...cookies: readonly Cookie[]): void {
    for (const cookie of cookies) {
      this.#cookies = this.#cookies.filter((kept) => !isSame(kept, cookie));
      this.#cookies.push(cookie);
    }
    this.#changed(this.all());
  }

  remove(address: string, name: string): void {
    const url = new URL(address);
    this.#keep((cookie) => cookie.name !== name || !isSentTo(cookie, url));
  }

  clear(): void {
    this.#keep(() => false);
  }

  #keep(stays: (cookie: Cookie) => boolean): void {
    this.#cookies = this.#cookies.filter(stays);
    this.#changed(this.all());
  }
}

function isAlive({ expires }: Cookie): boolean {
  return expires === null || expires > Date.now();
}

function isSame(a: Cookie, b: Cookie): boolean {
  return (
    a.name === b.name && a.domain === b.domain && a.path === b.path && a.hostOnly === b.hostOnly
  );
}
