import type { HeldKey } from "../../wire.ts";
import { getTime, plainKey } from "../held-keys.ts";

/**
 * The field that has the focus while no view has it. Accents and the letters of other scripts take
 * several keys, which the browser puts together only in a field.
 */
export const keyField = document.querySelector<HTMLTextAreaElement>("#keys")!;

let isComposing = false;

export function collectText(pass: (key: HeldKey) => void): void {
  let time = 0;
  keyField.addEventListener("keydown", (event) => {
    time = getTime(event);
  });
  keyField.addEventListener("compositionstart", () => {
    isComposing = true;
  });
  keyField.addEventListener("compositionend", ({ data }) => {
    isComposing = false;
    keyField.value = "";
    if (data) pass({ press: { ...plainKey, key: "" }, code: "", keyCode: 0, text: data, time });
  });
}

/** Runs an action once no letter is half typed: a change of the focus would lose it. */
export function afterComposition(action: () => void): void {
  if (isComposing)
    keyField.addEventListener("compositionend", () => setTimeout(action), { once: true });
  else action();
}
