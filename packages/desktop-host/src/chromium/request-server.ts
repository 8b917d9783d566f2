import { getErrorMessage } from "../shared/json.ts";
import { FRAME_ORIGIN, toAddress } from "./addresses.ts";
import type { ChromiumView } from "./chromium-view.ts";
import type { FrameFiles } from "./frame-files.ts";
import { fetchOutside } from "./outside-requests.ts";
import type { ProtocolSession } from "./protocol.ts";
import type { PausedRequest } from "./protocol-types.ts";
import { BLANK_PATH, KEY_HEADER, SYNCHRONOUS_PATH } from "./wire.ts";

export interface RequestServices {
  frameFiles: FrameFiles;
  findView(frameId: string): ChromiumView | null;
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
    const { requestId, networkId = requestId, frameId, resourceType } = paused;
    const { url } = paused.request;
    const isDocument = resourceType === "Document";
    const view = this.#services.findView(frameId);
    if (
      isDocument &&
      !url.startsWith(`${FRAME_ORIGIN}/`) &&
      !view?.page.admitDocument(url, networkId)
    ) {
      // The page stays as it is.
      this.#browser.post("Fetch.failRequest", { requestId, errorReason: "Aborted" });
      return;
    }
    const cancelling = new AbortController();
    this.#running.set(networkId, cancelling);
    try {
      const response = await this.#getResponse(paused, view, cancelling.signal);
      await this.#fulfil(requestId, response, isDocument);
    } catch (error) {
      if (isDocument) view?.page.failDocument(networkId, getErrorMessage(error));
      this.#browser.post("Fetch.failRequest", { requestId, errorReason: "Failed" });
    } finally {
      this.#running.delete(networkId);
    }
  }

  async #getResponse(
    paused: PausedRequest,
    view: ChromiumView | null,
    signal: AbortSignal,
  ): Promise<Response> {
    const { url } = paused.request;
    const isOfFrame = url.startsWith(`${FRAME_ORIGIN}/`);
    if (isOfFrame && !view) return this.#services.frameFiles.read(new URL(url));
    if (!view) throw new Error("No view asked for this.");
    const address = toAddress(url);
    if (address === url) return fetchOutside(createRequest(url, paused, signal));
    // A page that names another view's site would speak in that one's name.
    if (!view.page.owns(url)) throw new Error("This address belongs to another view.");
    const { pathname } = new URL(url);
    if (pathname === SYNCHRONOUS_PATH) return answerSynchronously(paused, view);
    if (pathname === BLANK_PATH)
      return new Response("", { headers: { "content-type": "text/html" } });
    return this.#services.answer(createRequest(address, paused, signal));
  }

  async #fulfil(requestId: string, response: Response, isDocument: boolean): Promise<void> {
    const body = Buffer.from(await response.arrayBuffer()).toString("base64");
    const responseHeaders = [...response.headers].map(([name, value]) => ({
      name,
      value: isDocument && name === "content-security-policy" ? allowFraming(value) : value,
    }));
    const responseCode = response.status;
    this.#browser.post("Fetch.fulfillRequest", { requestId, responseCode, responseHeaders, body });
  }
}

function createRequest(url: string, { request }: PausedRequest, signal: AbortSignal): Request {
  const { method, headers } = request;
  const hasBody = method !== "GET" && method !== "HEAD";
  const body = hasBody ? readBody(request) : undefined;
  return new Request(url, { method, headers, body, signal });
}

function readBody({ postDataEntries = [] }: PausedRequest["request"]): Buffer<ArrayBuffer> {
  return Buffer.concat(postDataEntries.map(({ bytes = "" }) => Buffer.from(bytes, "base64")));
}

function answerSynchronously({ request }: PausedRequest, { page }: ChromiumView): Response {
  const key = Object.entries(request.headers).find(
    ([name]) => name.toLowerCase() === KEY_HEADER,
  )?.[1];
  if (key !== page.bridge.key) return new Response("", { status: 403 });
  return Response.json(page.answerSynchronously(JSON.parse(readBody(request).toString())));
}

/** The shell's pages refuse to be framed; in this host, every page stands in a frame of the host's. */
function allowFraming(policy: string): string {
  return policy.replace(/frame-ancestors [^;]*/, `frame-ancestors ${FRAME_ORIGIN}`);
}
