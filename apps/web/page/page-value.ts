import { useSyncExternalStore } from "react";

/** One value per page that is too large or too short-lived for the store. */
export interface PageValue<Value> {
  get(): Value;
  /** Tells every subscriber at once, unless it is the value already. */
  set(value: Value): void;
  subscribe(listener: () => void): () => void;
}

/** Makes a value of the page; components read it with `usePageValue`. */
export function createPageValue<Value>(initial: Value): PageValue<Value> {
  const listeners = new Set<() => void>();
  let current = initial;
  return {
    get: () => current,
    set(value) {
      if (Object.is(value, current)) return;
      current = value;
      // A copy: a listener may end its own subscription.
      for (const listener of [...listeners]) listener();
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
  };
}

/** Draws the component again whenever the value changes. */
export function usePageValue<Value>({ subscribe, get }: PageValue<Value>): Value {
  return useSyncExternalStore(subscribe, get, get);
}
