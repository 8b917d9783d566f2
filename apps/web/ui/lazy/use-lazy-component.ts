import { type ComponentType, type LazyExoticComponent, lazy, useState } from "react";

/** Fetches the code of a component. Its identity is what the fetched code is kept by. */
export type ComponentLoader<Props> = () => Promise<ComponentType<Props>>;

/** One attempt to fetch a component: what failed once stays failed, only a new one tries again. */
interface LazyComponentState<Props> {
  LazyComponent: LazyExoticComponent<ComponentType<Props>>;
  loadError: { error: unknown } | null;
}

const states = new WeakMap<object, unknown>();

function getState<Props>(load: ComponentLoader<Props>): LazyComponentState<Props> | undefined {
  // Only createState writes entries, each for the component of its own loader.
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
