import type { HostPage } from "./pages.ts";

/** Messages carry JSON values: what is undefined arrives as null, or not at all inside a record. */
export interface HostMessages {
  /** Answers requests on a channel; an error's message reaches the page as an error. */
  handleRequest(
    channel: string,
    handler: (sender: MessageSender, ...values: unknown[]) => unknown,
  ): void;
  /** Answers messages for which the page stands still until the value, or its promise, is there. */
  handleSynchronous(
    channel: string,
    handler: (sender: MessageSender, ...values: unknown[]) => unknown,
  ): void;
  /** Hears messages that have no answer. */
  onMessage(
    channel: string,
    listener: (sender: MessageSender, ...values: unknown[]) => void,
  ): () => void;
}

/** Who sent a message, as the host knows it; nothing of it comes from the page. */
export interface MessageSender {
  readonly page: HostPage;
  /** False when a frame inside the page sent the message. */
  readonly isMainFrame: boolean;
  /** The address of the sending frame. */
  readonly address: string;
}

/** Runs in every page of a view before the page's own scripts; the host is built with it. */
export type BridgeScript = (host: BridgeHost) => void;

/** What the host offers to the bridge script inside a page. */
export interface BridgeHost {
  readonly platform: string;
  request(channel: string, ...values: unknown[]): Promise<unknown>;
  sendSynchronous(channel: string, ...values: unknown[]): unknown;
  send(channel: string, ...values: unknown[]): void;
  /** Hears what the shell sends on a channel; returns the operation that removes the listener. */
  listen(channel: string, listener: (value: unknown) => void): () => void;
  /** Has keys wait while the page brings the field that they are for; returns what ends that. */
  holdKeys(): () => void;
  /** Makes a value a global of the page that the page cannot replace. */
  expose(name: string, value: unknown): void;
}
