import type { ComponentType } from "react";
import { firstView } from "./first-view.ts";
import { createPageValue, type PageValue } from "./page-value.ts";

/**
 * Fetches a component once the first view stands, so that it is there before anybody opens what holds
 * it. Null until then.
 */
export function createLateComponent<Props>(
  load: () => Promise<ComponentType<Props>>,
): PageValue<ComponentType<Props> | null> {
  const component = createPageValue<ComponentType<Props> | null>(null);
  void firstView.then(load).then(component.set);
  return component;
}
