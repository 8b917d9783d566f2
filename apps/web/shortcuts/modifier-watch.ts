import { createPageValue, type PageValue } from "../page/index.ts";
import { PLATFORM } from "./platform.ts";

/** How long the modifier must be held: nobody who types a shortcut wants to see the hints flash. */
const REVEAL_DELAY = 200;

const revealed = createPageValue(false);
let timer: ReturnType<typeof setTimeout> | undefined;
let watch: AbortController | null = null;
let watchers = 0;

function isModifierHeld({ ctrlKey, metaKey, shiftKey, altKey }: KeyboardEvent): boolean {
  return ctrlKey || (metaKey && PLATFORM === "OSX") || (shiftKey && altKey);
}

function hide(): void {
  clearTimeout(timer);
  timer = undefined;
  revealed.set(false);
}

function followKey(event: KeyboardEvent): void {
  if (!isModifierHeld(event)) hide();
  else timer ??= setTimeout(() => revealed.set(true), REVEAL_DELAY);
}

function startWatch(): AbortController {
  const controller = new AbortController();
  const options = { capture: true, signal: controller.signal };
  document.addEventListener("keydown", followKey, options);
  document.addEventListener("keyup", followKey, options);
  // The key may come up while another window has the keyboard.
  document.addEventListener("visibilitychange", hide, options);
  window.addEventListener("blur", hide, options);
  return controller;
}

/** Whether the user holds a modifier of shortcuts. Followed only while somebody subscribes. */
export const modifierHeld: Pick<PageValue<boolean>, "get" | "subscribe"> = {
  get: revealed.get,
  subscribe(listener) {
    const unsubscribe = revealed.subscribe(listener);
    watchers += 1;
    watch ??= startWatch();
    return () => {
      unsubscribe();
      watchers -= 1;
      if (watchers > 0) return;
      watch?.abort();
      watch = null;
      hide();
    };
  },
};
