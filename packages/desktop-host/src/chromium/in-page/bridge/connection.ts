import type { BridgeHost } from "../../../desktop-host.ts";
import type { BridgeMessage, SynchronousRequest } from "../../bridge-messages.ts";
import {
  BINDING_NAME,
  type BridgeSettings,
  type HostMessage,
  KEY_HEADER,
  SYNCHRONOUS_PATH,
  type SynchronousAnswer,
} from "../../wire.ts";

type Listener = (value: unknown) => void;

/** This page's line to the host. */
export interface Connection {
  post(message: BridgeMessage): void;
  /** Stands still until the host has answered. */
  ask(request: SynchronousRequest): unknown;
  /** Hears one type of message from the host, which can look at what the listener returns. */
  on<Type extends HostMessage["type"]>(
    type: Type,
    listener: (message: Extract<HostMessage, { type: Type }>) => unknown,
  ): void;
}

/** Takes the line to the host from the page's globals; null in a frame that has none. */
export function connect({ key }: BridgeSettings): Connection | null {
  const send: unknown = Reflect.get(globalThis, BINDING_NAME);
  Reflect.deleteProperty(globalThis, BINDING_NAME);
  // Only the view's own document speaks for it, not a frame inside.
  if (typeof send !== "function" || parent === self || parent !== top) return null;

  const listeners = new Map<string, (message: never) => unknown>();
  Object.defineProperty(globalThis, key, {
    value: (message: HostMessage) => listeners.get(message.type)?.(message as never),
  });
  return {
    post: (message) => send(JSON.stringify(message)),
    ask: (request) => askSynchronously(key, request),
    on: (type, listener) => listeners.set(type, listener),
  };
}

function askSynchronously(key: string, request: SynchronousRequest): unknown {
  const call = new XMLHttpRequest();
  call.open("POST", SYNCHRONOUS_PATH, false);
  call.setRequestHeader(KEY_HEADER, key);
  call.send(JSON.stringify(request));
  const answer: SynchronousAnswer = JSON.parse(call.responseText);
  if ("error" in answer) throw new Error(answer.error);
  return answer.value;
}

/** What the shell's own bridge script works with. */
export function createBridgeHost(
  connection: Connection,
  platform: string,
  holdKeys: BridgeHost["holdKeys"],
): BridgeHost {
  const waiting = new Map<number, { resolve: Listener; reject: (error: Error) => void }>();
  const listeners = new Map<string, Set<Listener>>();
  let lastId = 0;

  connection.on("answer", ({ id, value }) => {
    waiting.get(id)?.resolve(value);
    waiting.delete(id);
  });
  connection.on("failure", ({ id, error }) => {
    waiting.get(id)?.reject(new Error(error));
    waiting.delete(id);
  });
  connection.on("push", ({ channel, value }) => {
    for (const listener of [...(listeners.get(channel) ?? [])]) listener(value);
  });

  return {
    platform,
    holdKeys,
    request(channel, ...values) {
      const id = ++lastId;
      connection.post({ type: "request", id, channel, values });
      return new Promise((resolve, reject) => waiting.set(id, { resolve, reject }));
    },
    sendSynchronous: (channel, ...values) => connection.ask({ type: "message", channel, values }),
    send: (channel, ...values) => connection.post({ type: "send", channel, values }),
    listen(channel, listener) {
      const heard = listeners.get(channel) ?? new Set();
      listeners.set(channel, heard);
      const call: Listener = (value) => listener(value);
      heard.add(call);
      return () => void heard.delete(call);
    },
    expose(name, value) {
      Object.defineProperty(globalThis, name, { value, enumerable: true });
    },
  };
}
