import { randomBytes } from "node:crypto";
import { Events } from "../shared/events.ts";
import { type BridgeMessage, readBridgeMessage } from "./bridge-messages.ts";
import type { ProtocolSession } from "./protocol.ts";
import { BINDING_NAME, type HostMessage } from "./wire.ts";

type BridgeEvents = {
  [Type in BridgeMessage["type"]]: Extract<BridgeMessage, { type: Type }>;
};

/** The line between the host and the script that it runs in one view. */
export class PageBridge extends Events<BridgeEvents> {
  /** Names the page's receiving function; only the host and its script know it. */
  readonly key = `host_${randomBytes(16).toString("hex")}`;
  #session: ProtocolSession | null = null;

  /** Puts the script into every document that this session of the view will show. */
  attach(session: ProtocolSession, frameId: string, script: string): void {
    this.#session = session;
    // A message names the script context that it came from; only the view's own document counts.
    const contexts = new Map<number, string | undefined>();
    session.on("Runtime.executionContextCreated", ({ context }) =>
      contexts.set(context.id, context.auxData.frameId),
    );
    session.on("Runtime.executionContextDestroyed", ({ executionContextId }) =>
      contexts.delete(executionContextId),
    );
    session.on("Runtime.executionContextsCleared", () => contexts.clear());
    session.on("Runtime.bindingCalled", ({ name, payload, executionContextId }) => {
      if (name !== BINDING_NAME || contexts.get(executionContextId) !== frameId) return;
      const message = readBridgeMessage(payload);
      if (message) this.emit(message.type, message as never);
    });
    session.post("Runtime.enable");
    // Else the page would parse its whole script again for each error that it makes while it starts.
    session.post("Runtime.setMaxCallStackSizeToCapture", { size: 0 });
    session.post("Runtime.addBinding", { name: BINDING_NAME });
    session.post("Page.addScriptToEvaluateOnNewDocument", { source: script, runImmediately: true });
  }

  post(message: HostMessage): void {
    this.#session?.post("Runtime.evaluate", { expression: this.#toExpression(message) });
  }

  /** What the page's script returns for a message; undefined when the page has ended. */
  async ask(message: HostMessage): Promise<unknown> {
    return this.#session?.evaluate(this.#toExpression(message)).catch(() => undefined);
  }

  /** The paths of the files that were dropped on the page last. */
  async readDroppedPaths(count: number): Promise<string[]> {
    const session = this.#session;
    if (!session) return [];
    const readPath = async (_: unknown, index: number) => {
      const expression = this.#toExpression({ type: "showDroppedFile", index });
      const { result } = await session.send("Runtime.evaluate", { expression });
      const { path } = await session.send("DOM.getFileInfo", { objectId: result.objectId ?? "" });
      return path;
    };
    return Promise.all(Array.from({ length: count }, readPath));
  }

  #toExpression(message: HostMessage): string {
    return `globalThis.${this.key}?.(${JSON.stringify(message)})`;
  }
}
