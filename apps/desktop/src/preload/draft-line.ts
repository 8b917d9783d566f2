import type { BridgeHost } from "@sievelab/desktop-host";
import type { DraftTextChange } from "@sievelab/schemas";
import { putBackLongTexts, takeOutLongTexts } from "../messages/long-texts.ts";
import { findTextChange } from "./text-change.ts";

/** What is handed over at once, in UTF-16 code units; the page stands still for a millisecond. */
const PIECE = 32_768;
/** How much of a pause in the page's own work a piece needs, in milliseconds. */
const PIECE_TIME = 2;
/** How long a piece waits for the page to be idle, in milliseconds: millions of characters take a second. */
const LONGEST_WAIT = 5;
/** How long pieces may then follow one another, in milliseconds: one by one, a long log takes ten seconds. */
const BUSY_TURN = 6;

type Pause = Pick<IdleDeadline, "timeRemaining">;

/**
 * Takes a tab's draft from the shell and sends it back as it changes. Of a long text it sends only
 * what the shell does not have, in pieces between which the page can go on.
 */
export class DraftLine {
  readonly #host: BridgeHost;
  /** The long texts that the shell has, by their place in the draft. */
  #held = new Map<string, string>();
  /** The last draft that waits for its texts. */
  #last: Promise<unknown> | null = null;
  /** Drafts that somebody waits for. */
  #urgentCount = 0;
  #endWait = () => {};

  constructor(host: BridgeHost) {
    this.#host = host;
  }

  /** Completes what the shell handed over, whose long texts it gives in pieces. */
  async receive(state: unknown): Promise<unknown> {
    const names: string[] = [];
    putBackLongTexts(state, (name) => {
      names.push(name);
      return null;
    });
    for (const name of names) this.#held.set(name, await this.#readText(name));
    return putBackLongTexts(state, (name) => this.#held.get(name) ?? null);
  }

  /**
   * Sends a draft, or what else holds the tab's workspace, and gives the answer. `isUrgent` is one
   * that somebody waits for: it does not wait for the page.
   */
  async send(
    channel: string,
    draft: { workspace?: unknown } | null,
    isUrgent: boolean,
    ...values: unknown[]
  ): Promise<unknown> {
    const texts = new Map<string, string>();
    const message = takeOutLongTexts(draft, texts);
    const request = () => {
      // Like the shell, which forgets what a draft comes without.
      if (draft?.workspace !== undefined) this.#held = texts;
      return this.#host.request(channel, message, ...values);
    };
    if (texts.size === 0 && !this.#last) return request();
    if (isUrgent) {
      this.#urgentCount++;
      this.#endWait();
    }
    const previous = this.#last;
    const sending = (async () => {
      await previous;
      for (const [name, text] of texts) await this.#sendText(name, text);
      // In a record, so that the next draft does not wait until this one is answered.
      return { answer: request() };
    })();
    this.#last = sending;
    const { answer } = await sending;
    if (this.#last === sending) this.#last = null;
    if (isUrgent) this.#urgentCount--;
    try {
      return await answer;
    } catch (error) {
      // Nobody knows what the shell has now.
      this.#held.clear();
      throw error;
    }
  }

  async #readText(name: string): Promise<string> {
    let text = "";
    for (let piece = null; piece !== ""; text += piece) {
      piece = (await this.#host.request("desktop:read-draft-text", name, text.length)) as string;
    }
    return text;
  }

  async #sendText(name: string, text: string): Promise<void> {
    const held = this.#held.get(name);
    const { from, to, insert } =
      held === undefined ? { from: 0, to: null, insert: text } : findTextChange(held, text);
    let sent = 0;
    let pause: Pause | null = null;
    while (sent < insert.length || (sent === 0 && to !== from)) {
      if (sent > 0 && this.#urgentCount === 0 && !(pause && pause.timeRemaining() > PIECE_TIME)) {
        pause = await this.#waitForIdlePage();
      }
      const piece = insert.slice(sent, sent + PIECE);
      const at = from + sent;
      this.#post({ name, from: at, to: sent === 0 ? to : at, insert: piece });
      sent += PIECE;
    }
  }

  #post(change: DraftTextChange): void {
    this.#host.send("desktop:draft-text", change);
  }

  /** Null when the wait ended because somebody waits for the draft. */
  #waitForIdlePage(): Promise<Pause | null> {
    return new Promise((resolve) => {
      this.#endWait = () => resolve(null);
      requestIdleCallback(resolve);
      // The browser's own limit does not hold while it is busy with key presses.
      setTimeout(() => {
        const end = performance.now() + BUSY_TURN;
        resolve({ timeRemaining: () => end - performance.now() });
      }, LONGEST_WAIT);
    });
  }
}
