import { setImmediate, setTimeout as wait } from "node:timers/promises";
import type { KeyPress } from "../desktop-host.ts";
import { isEditingKey } from "./browser-keys.ts";
import type { ChromiumPage } from "./chromium-page.ts";
import type { HeldKey } from "./wire.ts";

/** How long a page that had the focus may take to pass on its last keys, in milliseconds. */
const PATIENCE = 1000;

/** How long keys can keep the user from leaving the page that they wait for, in milliseconds. */
const LONGEST_STAY = 10_000;

/** What the user did with the pointer takes its turn among the keys. */
interface Turn {
  time: number;
  /** The page that asked for it; the keys that it passes on afterwards were also pressed afterwards. */
  source?: ChromiumPage;
  take: () => unknown;
}

/**
 * Brings every key to the page that the user means, in the order in which they were pressed. Keys
 * wait here while a page is on its way into view, or while a command decides which one comes next.
 */
export class KeyQueue {
  readonly #runCommand: (press: KeyPress) => boolean;
  readonly #waiting: (HeldKey | Turn)[] = [];
  #page: ChromiumPage | null = null;
  /** Only the shell changes the page; where the focus goes by itself, or by a click, does not count. */
  isFixed = false;
  /** The page has had the time to choose a field. */
  #isReady = false;
  #isTyping = false;
  /** Counts the keys after which a page had to say when it is ready for the next. */
  #offers = 0;
  /** The offer that the page has to answer, 0 when it was only just given the keys. */
  #offer = 0;
  /** What a key that had to wait has copied, and when. */
  #copy = { text: "", time: 0 };
  /** The page that got the focus last, whether keys were meant for it or not. */
  #focused: ChromiumPage | null = null;
  /** The pages that say that they have the focus, the newest last. */
  readonly #claims = new Set<ChromiumPage>();
  /** Resolves when no key from before the last change of the focus can come any more. */
  #arrival: Promise<unknown> = Promise.resolve();

  /** `runCommand` answers whether the keys belong to a command of the menus. */
  constructor(runCommand: (press: KeyPress) => boolean) {
    this.#runCommand = runCommand;
  }

  /** The page that keys and the menus' edit commands go to. */
  get page(): ChromiumPage | null {
    return this.#page;
  }

  /** Null has keys wait for a page that is still to come. */
  give(page: ChromiumPage | null): void {
    if (page !== this.#page) this.#page?.holdKeys();
    this.#page = page;
    this.#isReady = false;
    this.#offer = 0;
  }

  /** Resolves when the keys pressed until now are typed. A page that does not take them loses them. */
  async finish(source: ChromiumPage): Promise<void> {
    const isForPage = this.#page !== null || this.isFixed;
    if (!this.#waiting.length || !isForPage) return;
    const turn: Turn = { time: Date.now(), source, take: () => {} };
    const taken = new Promise<void>((resolve) => {
      turn.take = resolve;
    });
    this.addTurn(turn);
    await Promise.race([taken, wait(LONGEST_STAY, null, { ref: false })]);
    this.#waiting.splice(0, this.#waiting.indexOf(turn) + 1);
  }

  /**
   * A page has taken the focus by itself. Answers whether another one has it back: which one gets the keys is
   * for the user and the shell to say.
   */
  takeBack(taker: ChromiumPage): boolean {
    const owner = this.#page;
    if (!owner || owner === taker) return false;
    owner.regainFocus();
    return true;
  }

  /** A page has got the focus; `lastKeys` settles when the window's own page has passed on its keys. */
  noteFocus(page: ChromiumPage, lastKeys: Promise<unknown>): void {
    const passing = [lastKeys, this.#focused?.waitForKeys()];
    this.#arrival = Promise.race([Promise.allSettled(passing), wait(PATIENCE)]);
    this.#focused = page;
    this.#claims.delete(page);
    this.#claims.add(page);
    // A dialog of a hidden page may want the focus back.
    if (page === this.#page || (page.isVisible && !this.isFixed)) this.give(page);
  }

  /**
   * A page has lost the focus. A busy one tells so late that it had it that another one, which has it
   * since, seems to have lost it: that one gets its keys again.
   */
  noteLoss(page: ChromiumPage): void {
    this.#claims.delete(page);
    const owner = [...this.#claims].at(-1);
    if (owner && page === this.#page && page === this.#focused) owner.claimFocus();
  }

  /** A key that had to wait has copied a text. */
  noteCopy(text: string): void {
    this.#copy = { text, time: Date.now() };
  }

  addTurn(turn: Turn): void {
    this.#insert(turn);
    this.#goOn();
  }

  /** `source` is the page that got the key instead, null for the window's own one. */
  add(key: HeldKey, source: ChromiumPage | null): void {
    this.#insert(key, source);
    // The browser may have taken the focus from the page by itself.
    this.#page?.takeKeys();
    // The page that keys are for asks for them, also for those that it could not take.
    if (this.#page && source === this.#page) this.#isReady = false;
    else this.#goOn();
  }

  /** A page that may have had to wait for its keys can take them. */
  async deliver(page: ChromiumPage, offer: number): Promise<void> {
    await this.#arrival;
    // What a command does may begin with a promise.
    await setImmediate();
    if (page !== this.#page || offer < this.#offer) return;
    this.#isReady = true;
    await this.#type();
  }

  #insert(next: HeldKey | Turn, source: ChromiumPage | null = null): void {
    const last = this.#waiting.findLastIndex(
      (one) => one.time <= next.time || (source && "source" in one && one.source === source),
    );
    this.#waiting.splice(last + 1, 0, next);
  }

  async #type(): Promise<void> {
    if (this.#isTyping) return;
    this.#isTyping = true;
    while (!this.#page || this.#isReady) {
      const page = this.#page;
      const next = this.#waiting[0];
      if (!next) {
        page?.releaseKeys();
        this.#copy = { text: "", time: 0 };
        this.#isReady = false;
        break;
      }
      const isKey = "press" in next;
      const isCommand = isKey && !isEditingKey(next.press) && this.#runCommand(next.press);
      if (isKey && !isCommand && !page) break;
      this.#waiting.shift();
      // A page that hangs must not keep the keys from the others, and the browser need not answer a click
      // that opens something.
      const taking = isKey ? !isCommand && page?.type(this.#withCopy(next)) : next.take();
      await Promise.race([taking, wait(PATIENCE, null, { ref: false })]);
      if (!isKey || isCommand) await setImmediate();
      if (page && page === this.#page && !isCommand && !(isKey && isCharacter(next.press))) {
        this.#goOn();
      }
    }
    this.#isTyping = false;
  }

  /** Has a paste bring what was copied before it, though the clipboard got that only afterwards. */
  #withCopy(key: HeldKey): HeldKey {
    const isLate = key.press.key === "Paste" && this.#copy.time > key.time;
    return isLate ? { ...key, text: this.#copy.text } : key;
  }

  /** Goes on as soon as the page is ready: what it has got may lead to another field. */
  #goOn(): void {
    if (!this.#page) return void this.#type();
    this.#isReady = false;
    this.#offer = ++this.#offers;
    this.#page.offerKeys(this.#offer);
  }
}

function isCharacter({ key, ctrl, alt, meta }: KeyPress): boolean {
  return /^\S$/u.test(key) && !(ctrl || alt || meta);
}
