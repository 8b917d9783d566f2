import { homedir } from "node:os";
import type { CrashReport } from "@sievelab/schemas";
import { getErrorMessage } from "@sievelab/shared";
import { version } from "../../package.json";
import { CRASH_REPORT_ADDRESS } from "../app/build-settings.ts";

/** How long a report may take, in milliseconds. */
const SENDING_LIMIT = 10_000;

/** Tells the makers of failures, each once, without anything that a user has written. */
export class CrashReports {
  readonly #url: URL;
  readonly #key: string;
  readonly #sent = new Set<string>();
  readonly #pending = new Set<Promise<unknown>>();

  /** The user part of the address is the key that reports are sent with. */
  constructor(address: string) {
    this.#url = new URL(address);
    this.#key = this.#url.username;
    this.#url.username = "";
  }

  capture(error: unknown): void {
    const stack = error instanceof Error ? (error.stack ?? "") : "";
    this.send("shell", { message: getErrorMessage(error), stack });
  }

  send(source: "shell" | "page", { message, stack }: CrashReport): void {
    const body = JSON.stringify({
      release: `sievelab-desktop@${version}`,
      platform: process.platform,
      source,
      message: withoutPrivateParts(message),
      stack: withoutPrivateParts(stack),
    });
    if (this.#sent.has(body)) return;
    this.#sent.add(body);
    const sending = fetch(this.#url, {
      method: "POST",
      headers: { authorization: `Bearer ${this.#key}`, "content-type": "application/json" },
      body,
      signal: AbortSignal.timeout(SENDING_LIMIT),
    })
      .catch(() => {})
      .finally(() => this.#pending.delete(sending));
    this.#pending.add(sending);
  }

  /** Resolves when all reports are sent, or the time is over. */
  async flush(limitMilliseconds: number): Promise<void> {
    const limit = new Promise((resolve) => setTimeout(resolve, limitMilliseconds).unref());
    await Promise.race([Promise.all(this.#pending), limit]);
  }
}

/**
 * Takes out what can come from a user: patterns and texts that errors quote, what follows the path of
 * an address, and the name of their folder.
 */
export function withoutPrivateParts(text: string): string {
  return text
    .replaceAll(homedir(), "~")
    .replace(/(Invalid regular expression: )\/.*\/[a-z]*(?=: )/gs, "$1…")
    .replace(/"[^"]*"|'[^'\n]*'|`[^`]*`|“[^”]*”/g, "…")
    .replace(/([a-z][a-z\d+.-]*:\/\/[^\s?#)]*)[?#][^\s):]*/gi, "$1");
}

/** Null unless the build has an address for reports: then nothing is sent to anybody. */
export const crashReports = CRASH_REPORT_ADDRESS ? new CrashReports(CRASH_REPORT_ADDRESS) : null;
