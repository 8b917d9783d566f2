/*
 * Passes messages from pages to the shell's handlers by channel, in three ways: requests answered
 * by a promise, requests answered at once, and messages that get no answer. Answers go through
 * JSON, so the caller gets a copy, and undefined arrives as null.
 */
import type { HostMessages, MessageSender } from "../desktop-host.ts";
import { Events } from "./events.ts";
import { throughJson } from "./through-json.ts";

type Handler = (sender: MessageSender, ...values: unknown[]) => unknown;

/** The shell's handlers by channel, called with messages whose sender the host knows. */
export class MessageHandlers implements HostMessages {
  readonly #requests = new Map<string, Handler>();
  readonly #synchronous = new Map<string, Handler>();
  readonly #listeners = new Events<
    Record<string, { sender: MessageSender; values: readonly unknown[] }>
  >();

  handleRequest(channel: string, handler: Handler): void {
    // A channel has one handler for requests, and a later one replaces it. Listeners of onMessage
    // add up instead.
    this.#requests.set(channel, handler);
  }

  handleSynchronous(channel: string, handler: Handler): void {
    this.#synchronous.set(channel, handler);
  }

  onMessage(
    channel: string,
    listener: (sender: MessageSender, ...values: unknown[]) => void,
  ): () => void {
    return this.#listeners.on(channel, ({ sender, values }) => listener(sender, ...values));
  }

  async request(
    sender: MessageSender,
    channel: string,
    values: readonly unknown[],
  ): Promise<unknown> {
    // As the method is async, a channel without a handler rejects the promise; answerSynchronously
    // throws at once.
    return throughJson(await find(this.#requests, channel)(sender, ...values));
  }

  /** A promise when the handler's answer is one. */
  answerSynchronously(sender: MessageSender, channel: string, values: readonly unknown[]): unknown {
    const answer = find(this.#synchronous, channel)(sender, ...values);
    // JSON would turn a promise into an empty object, so its result is converted once it is there.
    return answer instanceof Promise ? answer.then(throughJson) : throughJson(answer);
  }

  receive(sender: MessageSender, channel: string, values: readonly unknown[]): void {
    try {
      this.#listeners.emit(channel, { sender, values });
    } catch (error) {
      // Nobody waits for an answer, and no page may end the shell.
      console.error(`A message on ${channel} failed.`, error);
    }
  }
}

function find(handlers: Map<string, Handler>, channel: string): Handler {
  const handler = handlers.get(channel);
  if (!handler) throw new Error(`Nothing answers on ${channel}.`);
  return handler;
}
