import { isEditingKey, isPasteKey, modifierKeys } from "../../browser-keys.ts";
import type { HeldKey } from "../../wire.ts";
import { afterEvent } from "../held-default.ts";
import { getTime, holdKeys, isTypedByHost, plainKey } from "../held-keys.ts";
import { readKeyPress } from "../key-guard.ts";
import type { Connection } from "./connection.ts";
import { passWaitingClicks } from "./waiting-clicks.ts";

/**
 * A page that just got the focus may have keys on their way that were pressed before, and a command
 * may be about to lead to another page. Keys that are pressed then go to the host, which types them
 * into the right page and lets this one have its keys again. Returns how the page itself has them wait.
 */
export function passWaitingKeys(connection: Connection): () => () => void {
  /** Without the focus too: the browser may bring keys before it tells of the focus. */
  let isWaiting = true;
  /** How many events the page has not answered yet that may move the focus. */
  let unsettled = 0;
  let passed = 0;
  /** Keys went to the host, or come from there, which has not said since that none is left. */
  let areOnTheirWay = false;
  /** The newest offer of the host. */
  let offer = 0;
  /** When the paste that comes next was asked for; null when it is this page's own. */
  let pasteTime: number | null = null;
  /** What has come so far of a text that the host pastes. */
  let pasted = "";
  /** The key that the page answers comes from the host. */
  let isTyped = false;

  const isSettled = () => unsettled === 0 && document.hasFocus();
  const askForKeys = () => {
    if (isSettled()) connection.post({ type: "wantKeys", passed, offer });
  };
  const hold = () => {
    isWaiting = true;
    unsettled++;
    return () => {
      unsettled--;
      askForKeys();
    };
  };
  const wait = () => {
    const end = hold();
    // The page may choose a field, or report a command, only after it has heard of the event.
    afterEvent(() => afterEvent(end));
  };

  const pass = (key: HeldKey) => {
    passed++;
    areOnTheirWay = true;
    connection.post({ type: "heldKey", key });
    askForKeys();
  };

  addEventListener("focus", wait);
  // What a click does may lead to another page.
  addEventListener("pointerup", wait, true);
  addEventListener("blur", () => {
    isWaiting = true;
    areOnTheirWay = false;
  });
  // The host would refuse to paste at a page's word; it takes the text that the browser gave.
  holdKeys((press, keyCode) => isWaiting && !isPasteKey(press, keyCode), pass);
  addEventListener(
    "paste",
    (event) => {
      const { clipboardData } = event;
      if (pasteTime === null || !event.isTrusted || !clipboardData) return;
      const text = clipboardData.getData("text/plain");
      // Files are for this page. An empty clipboard may wait for a key before this one to copy something.
      if (!text && clipboardData.types.length > 0) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      pass({ press: { ...plainKey, key: "Paste" }, code: "", keyCode: 0, text, time: pasteTime });
      pasteTime = null;
    },
    true,
  );
  for (const type of ["copy", "cut"] as const) {
    addEventListener(type, ({ clipboardData }) => {
      const text = clipboardData?.getData("text/plain") || String(getSelection());
      if (isTyped) connection.post({ type: "copied", text });
    });
  }
  connection.on("paste", (piece) => {
    pasted += piece.text;
    if (!piece.isLast) return;
    const text = pasted;
    pasted = "";
    if (document.hasFocus()) paste(text);
    else pass({ press: { ...plainKey, key: "Paste" }, code: "", keyCode: 0, text, time: 0 });
  });
  addEventListener(
    "keydown",
    (event) => {
      const press = readKeyPress(event);
      isTyped = isTypedByHost(event);
      areOnTheirWay ||= isTyped;
      const isPassed = isWaiting && isPasteKey(press, event.keyCode) && !isTyped;
      pasteTime = isPassed ? getTime(event) : null;
      // What Escape closes may give the keys back to another page.
      const isEditing = isEditingKey(press) && press.key !== "Escape";
      if (!modifierKeys.test(press.key) && !isEditing) wait();
    },
    true,
  );
  connection.on("offerKeys", (next) => {
    offer = next.offer;
    askForKeys();
  });
  connection.on("holdKeys", () => {
    isWaiting = true;
  });
  connection.on("releaseKeys", (release) => {
    if (isSettled() && release.passed === passed) isWaiting = areOnTheirWay = false;
  });
  passWaitingClicks(connection, () => areOnTheirWay && document.hasFocus());
  return hold;
}

/** Does what the browser does with the text of the clipboard. */
function paste(text: string): void {
  const clipboardData = new DataTransfer();
  clipboardData.setData("text/plain", text);
  const options = { clipboardData, bubbles: true, cancelable: true, composed: true };
  const isLeftToBrowser = document.activeElement?.dispatchEvent(
    new ClipboardEvent("paste", options),
  );
  if (isLeftToBrowser) document.execCommand("insertText", false, text);
}
