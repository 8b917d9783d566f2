import { createServer } from "node:http";
import type { OwnBackend } from "@sievelab/backend";
import type { SendRequest } from "@sievelab/desktop-host";
import { t } from "@sievelab/translations";
import { edition } from "../app/edition.ts";
import { explainError } from "../files/file-errors.ts";

const { scheme, upstream } = edition.product;

/** The address that means the server inside this program; null when the edition only asks others. */
export const OWN_ORIGIN: string | null = upstream?.startsWith("http://127.0.0.1:")
  ? upstream
  : null;

/** Whether an address is that of the server inside this program. */
export const isOwnServer = (origin: string | null): boolean =>
  origin !== null && origin === OWN_ORIGIN;

/** How long to leave the address to another program before asking for it again, in milliseconds. */
const LISTEN_PAUSE = 10_000;

/** The server of whoever uses this program. It opens at its first request. */
export class OwnServer {
  readonly #folder: string;
  readonly #warn: (text: string) => void;
  #backend: Promise<OwnBackend> | null = null;
  #isFailureKnown = false;

  /** The user is told by `warn` when their saved workspaces could not be opened. */
  constructor(folder: string, warn: (text: string) => void) {
    this.#folder = folder;
    this.#warn = warn;
  }

  /** Sends a request to this server if it is meant, else over the network. */
  readonly send: SendRequest = async (url, options) => {
    if (!isOwnServer(new URL(url).origin)) return fetch(url, options);
    const request = new Request(url, options);
    const { signal } = request;
    const backend = await this.#open();
    return new Promise((resolve, reject) => {
      const abort = () => reject(signal.reason);
      if (signal.aborted) return abort();
      signal.addEventListener("abort", abort);
      backend
        .fetch(request)
        .then(resolve, reject)
        .finally(() => signal.removeEventListener("abort", abort));
    });
  };

  /**
   * Answers browsers at the address that links to workspaces have. Where another user's program already
   * listens, that one gives the same pages for as long as it runs.
   */
  listen(): void {
    if (!OWN_ORIGIN) return;
    const { hostname, port } = new URL(OWN_ORIGIN);
    const server = createServer((request, response) => {
      this.#open().then(
        ({ answerBrowser }) => answerBrowser(request, response),
        () => response.destroy(),
      );
    });
    const listen = () => server.listen(Number(port), hostname).unref();
    server.on("error", () => setTimeout(listen, LISTEN_PAUSE).unref());
    listen();
  }

  async close(): Promise<void> {
    await (await this.#backend)?.close();
  }

  #open(): Promise<OwnBackend> {
    this.#backend ??= import("@sievelab/backend")
      .then(({ openOwnBackend }) => openOwnBackend(this.#folder, scheme))
      .then((backend) => {
        this.#isFailureKnown = false;
        if (backend.warning) this.#warn(backend.warning);
        return backend;
      })
      .catch((error) => {
        // The next request tries again, and the user need not hear of it again.
        this.#backend = null;
        if (!this.#isFailureKnown) {
          const place = `${this.#folder}\n${explainError(error)}`;
          this.#warn(t("Your saved workspaces cannot be opened:\n{1}", place));
        }
        this.#isFailureKnown = true;
        throw error;
      });
    return this.#backend;
  }
}
