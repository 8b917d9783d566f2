import { Events } from "../shared/events.ts";
import type { BrowserPipe } from "./browser-pipe.ts";
import type { ProtocolCommands, ProtocolEvents } from "./protocol-types.ts";

interface PendingCommand {
  method: string;
  session: string | undefined;
  resolve: (result: never) => void;
  reject: (error: Error) => void;
}

export interface IncomingMessage {
  id?: number;
  result?: never;
  error?: { message: string };
  method?: string;
  params?: never;
  sessionId?: string;
}

/** A command that Chromium refused, or that ended with the page it was meant for. */
class ProtocolError extends Error {
  override name = "ProtocolError";
}

/** Commands to Chromium and events from it. */
export class Protocol {
  /** The whole browser. */
  readonly browser = new ProtocolSession(this, undefined);
  readonly #sessions = new Map<string, ProtocolSession>();
  readonly #pending = new Map<number, PendingCommand>();
  #lastId = 0;
  #pipe: BrowserPipe | null = null;

  connect(pipe: BrowserPipe): void {
    this.#pipe = pipe;
    void pipe.ended.then(() => this.#rejectPending(() => true));
  }

  receive(message: IncomingMessage): void {
    if (message.id !== undefined) this.#settle(message.id, message);
    else if (message.method) this.#dispatch(message.method, message);
  }

  send(method: string, parameters: unknown, session: string | undefined): Promise<never> {
    const pipe = this.#pipe;
    if (!pipe?.isOpen)
      return Promise.reject(new ProtocolError(`${method}: the browser has ended.`));
    const id = ++this.#lastId;
    if (!pipe.send({ id, method, params: parameters, sessionId: session }))
      return Promise.reject(new ProtocolError(`${method}: too much at once.`));
    return new Promise((resolve, reject) => {
      this.#pending.set(id, { method, session, resolve, reject });
    });
  }

  openSession(id: string): ProtocolSession {
    const session = new ProtocolSession(this, id);
    this.#sessions.set(id, session);
    return session;
  }

  #settle(id: number, { result, error }: IncomingMessage): void {
    const command = this.#pending.get(id);
    if (!command) return;
    this.#pending.delete(id);
    if (error) command.reject(new ProtocolError(`${command.method}: ${error.message}`));
    else command.resolve(result as never);
  }

  #dispatch(method: string, { sessionId, params }: IncomingMessage): void {
    const session = sessionId ? this.#sessions.get(sessionId) : this.browser;
    session?.emit(method as keyof ProtocolEvents, params as never);
    if (method === "Target.detachedFromTarget") this.#closeSession(params as never);
  }

  #closeSession({ sessionId }: ProtocolEvents["Target.detachedFromTarget"]): void {
    this.#sessions.get(sessionId)?.end();
    this.#sessions.delete(sessionId);
    this.#rejectPending((command) => command.session === sessionId);
  }

  #rejectPending(matches: (command: PendingCommand) => boolean): void {
    for (const [id, command] of this.#pending) {
      if (!matches(command)) continue;
      this.#pending.delete(id);
      command.reject(new ProtocolError(`${command.method}: the page has ended.`));
    }
  }
}

/** The browser as a whole, or one page or frame of it. */
export class ProtocolSession extends Events<ProtocolEvents> {
  readonly id: string | undefined;
  readonly #protocol: Protocol;
  /** Resolves when the page or frame is gone, or shown by another process. */
  readonly ended: Promise<void>;
  end: () => void = () => {};

  constructor(protocol: Protocol, id: string | undefined) {
    super();
    this.#protocol = protocol;
    this.id = id;
    this.ended = new Promise((resolve) => {
      this.end = resolve;
    });
  }

  /** The session of a page or frame that this one told about. */
  openChild(id: string): ProtocolSession {
    return this.#protocol.openSession(id);
  }

  send<Method extends keyof ProtocolCommands>(
    method: Method,
    ...[parameters]: Record<string, never> extends ProtocolCommands[Method]["parameters"]
      ? [parameters?: undefined]
      : [parameters: ProtocolCommands[Method]["parameters"]]
  ): Promise<ProtocolCommands[Method]["result"]> {
    return this.#protocol.send(method, parameters ?? {}, this.id);
  }

  /** Sends a command whose failure changes nothing: its page ended, and events tell of that. */
  post<Method extends keyof ProtocolCommands>(
    ...command: Parameters<typeof this.send<Method>>
  ): void {
    this.send(...command).catch(() => {});
  }

  /** The value of an expression in the page's top frame; a thrown error is thrown here again. */
  async evaluate(expression: string, options: { userGesture?: boolean } = {}): Promise<unknown> {
    const { result, exceptionDetails } = await this.send("Runtime.evaluate", {
      expression,
      returnByValue: true,
      awaitPromise: true,
      ...options,
    });
    if (exceptionDetails) {
      throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    }
    return result.value;
  }
}
