import type { Cancellable, EventSource } from "../desktop-host.ts";

type Listeners<Map> = { [Name in keyof Map]?: Set<(event: Map[Name]) => void> };

/** Keeps listeners by event name and calls them in the order in which they were added. */
export class Events<Map> implements EventSource<Map> {
  /** Without a prototype, since names can come from pages. */
  #listeners: Listeners<Map> = Object.create(null);

  on<Name extends keyof Map>(name: Name, listener: (event: Map[Name]) => void): () => void {
    const listeners = this.#listeners[name] ?? new Set();
    this.#listeners[name] = listeners;
    // Wrapped, so that one function added twice is also removed one at a time.
    const call = (event: Map[Name]) => listener(event);
    listeners.add(call);
    return () => void listeners.delete(call);
  }

  isHeard(name: keyof Map): boolean {
    return (this.#listeners[name]?.size ?? 0) > 0;
  }

  emit<Name extends keyof Map>(name: Name, event: Map[Name]): void {
    for (const listener of [...(this.#listeners[name] ?? [])]) listener(event);
  }
}

/** Calls `emit` with an event that can be cancelled and says whether a listener did so. */
export function wasCancelled(emit: (event: Cancellable) => void): boolean {
  let cancelled = false;
  emit({
    cancel() {
      cancelled = true;
    },
  });
  return cancelled;
}
