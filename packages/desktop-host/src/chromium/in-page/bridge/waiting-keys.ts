import { isEditingKey, isPasteKey, modifierKeys } from "../../browser-keys.ts";
import { afterEvent } from "../held-default.ts";
import { holdKeys } from "../held-keys.ts";
import { readKeyPress } from "../key-guard.ts";
import type { Connection } from "./connection.ts";

/**
 * A page that just got the focus may have keys on their way that were pressed before, and a command
 * may be about to lead to another page. Keys that are pressed then go to the host, which types them
 * into the right page and lets this one have its keys again.
 */
export function passWaitingKeys(connection: Connection): void {
  let isWaiting = false;
  /** How many events the page has not answered yet that may move the focus. */
  let unsettled = 0;
  let passed = 0;

  const askForKeys = () => {
    if (unsettled === 0) connection.post({ type: "wantKeys", passed });
  };
  const wait = () => {
    isWaiting = true;
    unsettled++;
    // The page may choose a field, or report a command, only after it has heard of the event.
    afterEvent(() =>
      afterEvent(() => {
        unsettled--;
        askForKeys();
      }),
    );
  };

  addEventListener("focus", wait);
  // The host would refuse to paste at a page's word.
  holdKeys(
    (press, keyCode) => isWaiting && !isPasteKey(press, keyCode),
    (key) => {
      passed++;
      connection.post({ type: "heldKey", key });
      askForKeys();
    },
  );
  addEventListener(
    "keydown",
    (event) => {
      const press = readKeyPress(event);
      if (!modifierKeys.test(press.key) && !isEditingKey(press)) wait();
    },
    true,
  );
  connection.on("releaseKeys", (release) => {
    if (unsettled === 0 && release.passed === passed) isWaiting = false;
  });
}
