import type { Store } from "@reduxjs/toolkit";
import type { RootState } from "./root-state.ts";

/** Calls back whenever what is selected is another value; returns the function that ends it. */
export function watchState<Value>(
  store: Pick<Store<RootState>, "getState" | "subscribe">,
  select: (state: RootState) => Value,
  onChange: (value: Value) => void,
): () => void {
  let value = select(store.getState());
  return store.subscribe(() => {
    const present = select(store.getState());
    if (present === value) return;
    value = present;
    onChange(present);
  });
}
