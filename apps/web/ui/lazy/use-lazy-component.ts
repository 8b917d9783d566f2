import { type ComponentType, lazy, useState } from "react";

/** Fetches the code of a component. Its identity is what the fetched code is kept by. */
export type ComponentLoader<Props> = () => Promise<ComponentType<Props>>;

/** One attempt to fetch a component: what failed once stays failed, only a new one tries again. */
interface LazyComponentState<Props> {
  LazyComponent: ComponentType<Props>;
  loadError: { error: unknown } | null;
}

const states = new WeakMap<object, unknown>();

function getState<Props>(load: ComponentLoader<Props>): LazyComponentState<Props> | undefined {
  // Only this file writes entries, each for the component of its own loader.
  return states.get(load) as LazyComponentState<Props> | undefined;
}

function createState<Props>(load: ComponentLoader<Props>): LazyComponentState<Props> {
  const state: LazyComponentState<Props> = {
    loadError: null,
    LazyComponent: lazy(async () => {
      state.loadError = null;
      try {
        return { default: await load() };
      } catch (error) {
        state.loadError = { error };
        if (getState(load) === state) states.delete(load);
        throw error;
      }
    }),
  };
  states.set(load, state);
  return state;
}

/**
 * Makes a loader wait for an event, and fetches the code then: what holds the component opens with it.
 * The event must come before anybody can see the component.
 */
export function loadAfter<Props>(
  event: Promise<unknown>,
  load: ComponentLoader<Props>,
): ComponentLoader<Props> {
  const loadThen = async () => {
    await event;
    return load();
  };
  loadThen().then(
    (component) => {
      const state: LazyComponentState<Props> = { LazyComponent: component, loadError: null };
      states.set(loadThen, state);
    },
    () => {}, // It is fetched again when it is shown.
  );
  return loadThen;
}

/** A component that is fetched when it is first shown, once for all who name the same loader. */
export function useLazyComponent<Props>(load: ComponentLoader<Props>) {
  const [{ state, retryAttempt }, setCurrent] = useState(() => ({
    state: getState(load) ?? createState(load),
    retryAttempt: 0,
  }));
  return {
    LazyComponent: state.LazyComponent,
    /** Whether this is the error that fetching ended with, and not one of the component's own. */
    isLoadError: (error: unknown) => state.loadError !== null && state.loadError.error === error,
    retryAttempt,
    retry: () => setCurrent({ state: createState(load), retryAttempt: retryAttempt + 1 }),
  };
}
