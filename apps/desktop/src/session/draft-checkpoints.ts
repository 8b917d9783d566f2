import { randomUUID } from "node:crypto";
import type { HostPage, UnwrittenFiles } from "@sievelab/desktop-host";
import {
  check,
  type DesktopDraftCheckpoint,
  desktopDraftCheckpointSchema,
} from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { DraftTexts } from "./draft-texts.ts";
import { explainUnsavedDraft, type SessionStore } from "./session-store.ts";

/** How long a page may take to answer with its draft; writing it may take longer. */
const ANSWER_LIMIT_MS = 10_000;

interface DraftRequest {
  page: HostPage;
  /** The page answered, and this is the write of its answer. */
  complete(write: Promise<void>): void;
}

/** Collects the drafts of the pages: those they send by themselves, and those they are asked for. */
export class DraftCheckpoints {
  readonly #session: SessionStore;
  readonly #unwritten: UnwrittenFiles;
  /** The pages that answer requests. */
  readonly #ready = new Set<HostPage>();
  /** The last write that each page's drafts started. */
  readonly #writes = new WeakMap<HostPage, Promise<void>>();
  /** What a page sent while its last write was under way: only the newest of it is written. */
  readonly #waiting = new WeakMap<HostPage, { draft: DesktopDraftCheckpoint }>();
  readonly #pending = new Map<string, DraftRequest>();
  readonly #texts = new WeakMap<HostPage, DraftTexts>();

  constructor(session: SessionStore, unwritten: UnwrittenFiles) {
    this.#session = session;
    this.#unwritten = unwritten;
  }

  /** A page starts or stops answering requests. */
  setReady(page: HostPage, ready: boolean): void {
    if (ready) {
      this.#ready.add(page);
      return;
    }
    this.#ready.delete(page);
    this.#unwritten.drop(page);
    for (const request of this.#pending.values()) {
      if (request.page === page) request.complete(this.#lastWrite(page));
    }
  }

  /** Asks a page for its draft; resolves when that is written, at once when the page has none. */
  request(page: HostPage | null): Promise<void> {
    if (!page || !this.#ready.has(page)) return Promise.resolve();
    const id = randomUUID();
    return new Promise((resolve, reject) => {
      const end = () => {
        clearTimeout(timer);
        this.#pending.delete(id);
      };
      const timer = setTimeout(() => {
        end();
        reject(
          new Error(
            t("An editor did not return its current draft. Keep the tab open and try again."),
          ),
        );
      }, ANSWER_LIMIT_MS);
      this.#pending.set(id, {
        page,
        complete(write) {
          end();
          resolve(write);
        },
      });
      page.send("desktop:checkpoint-request", id);
    });
  }

  async requestAll(): Promise<void> {
    await Promise.all([...this.#ready].map((page) => this.request(page)));
  }

  /** Resolves when everything that a page has sent is written, or cannot be. */
  async finish(page: HostPage): Promise<void> {
    await this.#lastWrite(page).catch(() => {});
  }

  /** The long texts that the page and the shell both have. */
  textsOf(page: HostPage): DraftTexts {
    const texts = this.#texts.get(page) ?? new DraftTexts();
    this.#texts.set(page, texts);
    return texts;
  }

  /**
   * Takes what a page sends, by itself or to answer a request, and resolves when it is written.
   * A null draft means that nothing changed; the shell page has no tab and no drafts.
   */
  async receive(
    page: HostPage,
    tabId: string | null,
    draft: unknown,
    requestId: unknown,
  ): Promise<void> {
    const request = typeof requestId === "string" ? this.#pending.get(requestId) : undefined;
    if (requestId !== null && request?.page !== page) throw new Error(t("Unknown draft request."));
    const write = this.#write(page, tabId, this.textsOf(page).insertInto(draft));
    this.#writes.set(page, write);
    request?.complete(write);
    return write;
  }

  #write(page: HostPage, tabId: string | null, draft: unknown): Promise<void> {
    const previous = this.#lastWrite(page);
    if (draft === null) return previous;
    const isSound = check(desktopDraftCheckpointSchema, draft);
    // What comes without content belongs to the one before it.
    const isOrphan = isSound && draft.workspace === undefined && this.#unwritten.has(page);
    if (tabId === null || !isSound || isOrphan) {
      return Promise.reject(this.#refuse(page));
    }
    this.#unwritten.finish(page);
    const waiting = this.#waiting.get(page);
    if (waiting) {
      const { workspace } = waiting.draft;
      waiting.draft = draft.workspace === undefined ? { ...draft, workspace } : draft;
      return previous;
    }
    const next = { draft };
    this.#waiting.set(page, next);
    const write = () => {
      this.#waiting.delete(page);
      return this.#session.checkpoint(tabId, next.draft);
    };
    return previous.then(write, write);
  }

  /** Asks the page again later, unless it is gone. */
  #refuse(page: HostPage): Error {
    const error = new Error(t("Invalid draft checkpoint."));
    const askAgain = () => this.request(page).catch(() => {});
    if (this.#ready.has(page)) this.#unwritten.add(page, explainUnsavedDraft(error), askAgain);
    return error;
  }

  #lastWrite(page: HostPage): Promise<void> {
    return this.#writes.get(page) ?? Promise.resolve();
  }
}
