import type { BridgeHost } from "@sievelab/desktop-host";
import type {
  DesktopDraftCheckpoint,
  DraftTextChange,
  DraftTextReference,
} from "@sievelab/schemas";
import { findTextChange } from "./text-change.ts";

/** From this length on, in UTF-16 code units, a text travels ahead of its draft. */
const LONG_TEXT = 50_000;
/** What is handed over at once; the page stands still for a few milliseconds. */
const PIECE = 32_768;
/** How long a piece waits for the page to be idle, in milliseconds. */
const LONGEST_WAIT = 100;

/**
 * Sends a page's drafts to the shell. Of a long text it sends only what has changed since the last
 * draft, in pieces between which the page can go on.
 */
export class DraftSender {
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

  /** Resolves when the draft is written. One that the shell has asked for does not wait for the page. */
  send(draft: DesktopDraftCheckpoint | null, requestId: string | null): Promise<void> {
    const texts = new Map<string, string>();
    const message = takeLongTexts(draft, "", texts);
    const request = () => {
      // Like the shell, which forgets what a draft comes without.
      if (draft?.workspace !== undefined) this.#held = texts;
      return this.#host.request("desktop:checkpoint", message, requestId) as Promise<void>;
    };
    if (texts.size === 0 && !this.#last) return request();
    return this.#sendAfterTexts(texts, request, requestId !== null);
  }

  async #sendAfterTexts(
    texts: Map<string, string>,
    request: () => Promise<void>,
    isUrgent: boolean,
  ): Promise<void> {
    if (isUrgent) {
      this.#urgentCount++;
      this.#endWait();
    }
    const previous = this.#last;
    const sending = (async () => {
      await previous;
      for (const [name, text] of texts) await this.#sendText(name, text);
      // In a record, so that the next draft does not wait until this one is written.
      return { written: request() };
    })();
    this.#last = sending;
    const { written } = await sending;
    if (this.#last === sending) this.#last = null;
    if (isUrgent) this.#urgentCount--;
    try {
      await written;
    } catch (error) {
      // Nobody knows what the shell has now.
      this.#held.clear();
      throw error;
    }
  }

  async #sendText(name: string, text: string): Promise<void> {
    const held = this.#held.get(name);
    const { from, to, insert } =
      held === undefined ? { from: 0, to: null, insert: text } : findTextChange(held, text);
    let sent = 0;
    while (sent < insert.length || (sent === 0 && to !== from)) {
      if (sent > 0) await this.#waitForIdlePage();
      const piece = insert.slice(sent, sent + PIECE);
      const at = from + sent;
      this.#post({ name, from: at, to: sent === 0 ? to : at, insert: piece });
      sent += PIECE;
    }
  }

  #post(change: DraftTextChange): void {
    this.#host.send("desktop:draft-text", change);
  }

  async #waitForIdlePage(): Promise<void> {
    if (this.#urgentCount > 0) return;
    await new Promise<void>((resolve) => {
      this.#endWait = resolve;
      requestIdleCallback(() => resolve(), { timeout: LONGEST_WAIT });
    });
  }
}

/** Puts references in the place of long texts, which it collects by their place in the value. */
function takeLongTexts(value: unknown, place: string, texts: Map<string, string>): unknown {
  if (typeof value === "string" && value.length >= LONG_TEXT) {
    texts.set(place, value);
    return { longText: place } satisfies DraftTextReference;
  }
  if (typeof value !== "object" || value === null) return value;
  if (Array.isArray(value)) {
    return value.map((item, index) => takeLongTexts(item, `${place}/${index}`, texts));
  }
  return Object.fromEntries(
    Object.entries(value).map(([key, item]) => [
      key,
      takeLongTexts(item, `${place}/${key}`, texts),
    ]),
  );
}
