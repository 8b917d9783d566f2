import type { HeldKey } from "../../wire.ts";
import { getTime } from "../held-keys.ts";

/**
 * The field that has the focus while no view has it. Accents and the letters of other scripts take
 * several keys, which the browser puts together only in a field.
 */
export const keyField = document.querySelector<HTMLTextAreaElement>("#keys")!;

let isComposing = false;

export function collectText(pass: (key: HeldKey) => void): void {
  keyField.addEventListener("compositionstart", () => {
    isComposing = true;
  });
  keyField.addEventListener("compositionend", (event) => {
    isComposing = false;
    keyField.value = "";
    const press = { key: "", ctrl: false, alt: false, shift: false, meta: false, composing: false };
    if (event.data) pass({ press, code: "", keyCode: 0, text: event.data, time: getTime(event) });
  });
}

/** Runs an action once no letter is half typed, which a change of the focus would lose. */
export function afterComposition(action: () => void): void {
  if (isComposing)
    keyField.addEventListener("compositionend", () => setTimeout(action), { once: true });
  else action();
}
