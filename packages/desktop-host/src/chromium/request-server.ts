import { getErrorMessage } from "@sievelab/shared";
import { FRAME_ORIGIN, toAddress } from "./addresses.ts";
import { readSynchronousRequest } from "./bridge-messages.ts";
import type { ChromiumPage } from "./chromium-page.ts";
import { fetchOutside } from "./outside-requests.ts";
import type { PageFiles } from "./page-files.ts";
import type { ProtocolSession } from "./protocol.ts";
import type { PausedRequest } from "./protocol-types.ts";
import { BLANK_PATH, KEY_HEADER, SYNCHRONOUS_PATH } from "./wire.ts";

export interface RequestServices {
  pageFiles: PageFiles;
  /** The page that a frame of the browser shows; null for frames inside pages and beside views. */
  findPage(frameId: string): ChromiumPage | null;
  /** The page whose site an address belongs to. */
  findOwner(url: string): ChromiumPage | null;
  /** The shell's answer to a request for one of its own addresses. */
  answer(request: Request): Promise<Response>;
}

/**
 * Answers every request of the browser. The browser itself reaches neither the network nor any
 * other program.
 */
export class RequestServer {
  readonly #browser: ProtocolSession;
  readonly #services: RequestServices;
  /** By the name that the browser's network events use. */
  readonly #running = new Map<string, AbortController>();

  constructor(browser: ProtocolSession, services: RequestServices) {
    this.#browser = browser;
    this.#services = services;
    browser.on("Fetch.requestPaused", (paused) => void this.#answer(paused));
  }

  /** Lets a page's own cancelling reach whoever works on its request. */
  watch(session: ProtocolSession): void {
    session.on("Network.loadingFailed", ({ requestId, canceled }) => {
      if (canceled) this.#running.get(requestId)?.abort();
    });
    session.post("Network.enable", { maxTotalBufferSize: 0, maxPostDataSize: 0 });
  }

  async #answer(paused: PausedRequest): Promise<void> {
    const { requestId, networkId = requestId, frameId, resourceType, request } = paused;
    const page = this.#services.findPage(frameId);
    const isDocument = resourceType === "Document";
    const admission = isDocument ? this.#admitDocument(page, request.url) : null;
    if (isDocument && !admission) {
      // What was shown before stays.
      this.#browser.post("Fetch.failRequest", { requestId, errorReason: "Aborted" });
      return;
    }
    const cancelling = new AbortController();
    this.#running.set(networkId, cancelling);
    try {
      const response = await this.#getResponse(paused, page, cancelling.signal);
      if (admission === "document" && page) {
        page.isolation = response.headers.get("document-isolation-policy");
      }
      await this.#fulfil(requestId, admission === "download" ? asDownload(response) : response);
    } catch (error) {
      if (isDocument && page) {
        page.navigation.failDocument(request.url, getErrorMessage(error));
        await this.#fulfil(requestId, createBlankDocument(page));
      } else {
        const isClosed = page ? page.isDestroyed : this.#services.findOwner(request.url) === null;
        // The browser reports no error where nobody waits for the answer any more.
        const isMissed = !isClosed && !(error instanceof Error && error.name === "AbortError");
        const errorReason = isMissed ? "Failed" : "Aborted";
        this.#browser.post("Fetch.failRequest", { requestId, errorReason });
      }
    } finally {
      this.#running.delete(networkId);
    }
  }

  #admitDocument(page: ChromiumPage | null, url: string): "document" | "download" | null {
    if (page) return page.navigation.admitDocument(url);
    const isOwn = url.startsWith(`${FRAME_ORIGIN}/`) || url.endsWith(BLANK_PATH);
    return isOwn ? "document" : null;
  }

  async #getResponse(
    paused: PausedRequest,
    page: ChromiumPage | null,
    signal: AbortSignal,
  ): Promise<Response> {
    const { url, method } = paused.request;
    if (!page && url.startsWith(`${FRAME_ORIGIN}/`))
      return this.#services.pageFiles.readFrameFile(new URL(url));
    const address = toAddress(url);
    if (page && address === url) return fetchOutside(createRequest(url, paused, signal));
    const owner = this.#services.findOwner(url);
    // Nobody speaks in the name of another page; frames inside a page only load what they show.
    if (!owner || (page ? owner !== page : method !== "GET"))
      throw new Error("Not for this frame.");
    const { pathname } = new URL(url);
    if (pathname === BLANK_PATH) return createBlankDocument(owner);
    if (pathname === SYNCHRONOUS_PATH) return answerSynchronously(paused, owner);
    return this.#services.answer(createRequest(address, paused, signal));
  }

  async #fulfil(requestId: string, response: Response): Promise<void> {
    const body = Buffer.from(await response.arrayBuffer());
    const responseHeaders = [...response.headers].map(([name, value]) => ({
      name,
      value: name === "content-security-policy" ? allowFraming(value) : value,
    }));
    const responseCode = response.status;
    const answer = { requestId, responseCode, responseHeaders, body };
    // What is too long for one message must not leave the page waiting.
    this.#browser
      .send("Fetch.fulfillRequest", answer)
      .catch(() => this.#browser.post("Fetch.failRequest", { requestId, errorReason: "Failed" }));
  }
}

function createRequest(url: string, { request }: PausedRequest, signal: AbortSignal): Request {
  const { method, headers } = request;
  const hasBody = method !== "GET" && method !== "HEAD";
  const body = hasBody ? readBody(request) : undefined;
  return new Request(url, { method, headers, body, signal });
}

function readBody({ postDataEntries = [] }: PausedRequest["request"]): Buffer<ArrayBuffer> {
  return Buffer.concat(postDataEntries.map(({ bytes = Buffer.of() }) => bytes));
}

/** The browser saves it, whatever it is, and never shows it in the page's place. */
function asDownload(response: Response): Response {
  const headers = new Headers(response.headers);
  headers.set("content-disposition", "attachment");
  return new Response(response.body, { status: response.status, headers });
}

function createBlankDocument({ isolation }: ChromiumPage): Response {
  const headers = new Headers({ "content-type": "text/html" });
  if (isolation) headers.set("document-isolation-policy", isolation);
  return new Response("<!doctype html>", { headers });
}

async function answerSynchronously(
  { request }: PausedRequest,
  page: ChromiumPage,
): Promise<Response> {
  const key = Object.entries(request.headers).find(([name]) => name.toLowerCase() === KEY_HEADER);
  if (key?.[1] !== page.bridge.key) return new Response("", { status: 403 });
  const question = readSynchronousRequest(readBody(request).toString());
  if (!question) return new Response("", { status: 400 });
  return Response.json(await page.answerSynchronously(question));
}

/** The shell's pages refuse to be framed; in this host, every page stands in a frame of the host's. */
function allowFraming(policy: string): string {
  return policy.replace(/frame-ancestors [^;]*/, `frame-ancestors ${FRAME_ORIGIN}`);
}
