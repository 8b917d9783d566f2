import { Compartment, type EditorState, StateEffect } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { useEffect, useMemo, useSyncExternalStore } from "react";

type Selector<Value> = (state: EditorState, view: EditorView) => Value;

/**
 * Reads a value from an editor and draws the component again whenever it changes. Selector and
 * equality must be stable; without an editor the value is null.
 */
export function useEditorSelector<Value>(
  view: EditorView | null,
  selector: Selector<Value>,
  isEqual: (a: Value, b: Value) => boolean = Object.is,
): Value | null {
  const source = useMemo(
    () => (view ? createSource(view, selector, isEqual) : null),
    [view, selector, isEqual],
  );
  useEffect(() => source?.connect(), [source]);
  return useSyncExternalStore(source?.subscribe ?? subscribeToNothing, source?.get ?? getNull);
}

const getNull = () => null;
const subscribeToNothing = () => () => {};

function createSource<Value>(
  view: EditorView,
  selector: Selector<Value>,
  isEqual: (a: Value, b: Value) => boolean,
) {
  let current = selector(view.state, view);
  const compartment = new Compartment();
  const subscribers = new Set<() => void>();

  function refresh() {
    const value = selector(view.state, view);
    if (isEqual(current, value)) return;
    current = value;
    for (const notify of [...subscribers]) notify();
  }

  return {
    get: () => current,
    subscribe(notify: () => void) {
      subscribers.add(notify);
      return () => {
        subscribers.delete(notify);
      };
    },
    /** Listens to the editor by an extension of its own, until the returned function is called. */
    connect() {
      const listener = EditorView.updateListener.of(refresh);
      view.dispatch({
        effects: compartment.get(view.state)
          ? compartment.reconfigure(listener)
          : StateEffect.appendConfig.of(compartment.of(listener)),
      });
      // The editor may have changed since the component was drawn.
      refresh();
      return () => view.dispatch({ effects: compartment.reconfigure([]) });
    },
  };
}
