import { EditorView } from "@codemirror/view";
import { useEffect } from "react";
import { getDesktopRuntime } from "../page/index.ts";
import { isModalLayerOpen, subscribeModalLayers } from "./modal-layers.tsx";

/*
 * What one types must have somewhere to go. When the field or button that had the keyboard goes away,
 * a text field near it gets it. Until a view that the user has asked for is there, the keys meant for it
 * wait in the host, which cannot know of views.
 */

/** A view that has not come by then never will, in milliseconds. */
const LONGEST_WAIT = 10_000;

const editors = ".cm-content:not([aria-readonly='true'])";
const textFields = `input:enabled, textarea:enabled, ${editors}`;

/** What was used last in the main part of the page, and all around it, the innermost first. */
let lastPlaces: readonly Element[] = [];
/** Ends the wait for a view that is still to come; null while none is. */
let endWait: (() => void) | null = null;
let limit: ReturnType<typeof setTimeout> | undefined;
/** The path of the page that is to come; null when it is only a view of the present one. */
let awaitedPath: string | null = null;
/** What the user did last was to write a character, and not to give a command. */
let isWriting = false;

/** Has keys wait until another view is there: to be called by the command that brings it. */
export function holdKeyboard(): void {
  endWait ??= getDesktopRuntime().holdKeys();
  awaitedPath = null;
  clearTimeout(limit);
  limit = setTimeout(giveUp, LONGEST_WAIT);
  const { activeElement } = document;
  if (activeElement instanceof HTMLElement && activeElement.matches(textFields)) {
    activeElement.blur();
  }
}

/** The same until the page at a path stands, which has `useKeyboardAtStart`. */
export function holdKeyboardForPage(path: string): void {
  // A tab that starts beneath the one in view gets no keys yet.
  if (!document.hasFocus()) return;
  holdKeyboard();
  awaitedPath = path;
}

/** The way to a page is over; null when it has led to none. */
export function releaseKeyboardUnlessFor(path: string | null): void {
  if (awaitedPath !== null && awaitedPath !== path) giveUp();
}

/** Nothing comes: typing goes on near where it was. */
function giveUp(): void {
  awaitedPath = null;
  releaseKeyboard();
}

/** For commands that take away what the user is busy with: typing goes on near where it was. */
export function passKeyboardOn(): void {
  holdKeyboard();
  const finish = () => {
    if (isModalLayerOpen()) return;
    unsubscribe();
    // The dialog or menu of the command first gives the focus back.
    requestAnimationFrame(releaseKeyboard);
  };
  const unsubscribe = subscribeModalLayers(finish);
  finish();
}

/** Whether a new text field is the one that the user waits for, which then takes the focus. */
export function isKeyboardHeld(): boolean {
  return endWait !== null && awaitedPath === null;
}

/** Lets typing go on near where it was, when a new view has no field of its own. */
export function releaseKeyboard(): void {
  if (awaitedPath !== null) return;
  if (endWait) focusNextField();
  endHold();
}

/** Ends the wait where the focus is, also where no text field has come. */
export function endHold(): void {
  clearTimeout(limit);
  endWait?.();
  endWait = null;
  awaitedPath = null;
}

/** A page without an editor marks what one does first there. */
const starts = `${editors}, [data-page-start]`;

function findNextField(): HTMLElement | null {
  for (const place of [...lastPlaces, document.querySelector("main")]) {
    if (!place?.isConnected) continue;
    const field = place.matches(textFields) ? place : place.querySelector(starts);
    if (field instanceof HTMLElement && field.checkVisibility()) return field;
  }
  return null;
}

function focusNextField(): void {
  const field = isModalLayerOpen() ? null : findNextField();
  // An editor also knows where its cursor was.
  if (field) (EditorView.findFromDOM(field) ?? field).focus();
}

/** Finds an owner where there is none. */
function fillIn(): void {
  if (document.activeElement !== document.body) return;
  if (document.hasFocus()) focusNextField();
  // Where a click brings the focus, the browser says what was clicked only after this.
  else window.addEventListener("focus", () => setTimeout(fillIn), { once: true });
}

/**
 * For the main part of a page: when it comes, one can type into it at once. A page that starts beneath
 * the one in view leaves that one the focus.
 */
export function useKeyboardAtStart(): void {
  useEffect(() => {
    // The page before is drawn once more with the new page's workspace.
    if (awaitedPath !== null && awaitedPath !== location.pathname) return;
    const { activeElement } = document;
    if (!activeElement?.matches(textFields) && !isModalLayerOpen()) {
      // It is still on the link that led here.
      if (activeElement instanceof HTMLElement) activeElement.blur();
      fillIn();
    }
    endHold();
  }, []);
}

function handleKeyDown({ key, ctrlKey, altKey, metaKey }: KeyboardEvent): void {
  isWriting = key.length === 1 && !(ctrlKey || altKey || metaKey);
}

function handlePointerDown(): void {
  isWriting = false;
  endHold();
}

function handleFocusIn(event: FocusEvent): void {
  const path = event.composedPath().filter((place) => place instanceof Element);
  const end = path.findIndex((place) => place.matches("main"));
  if (end !== -1) lastPlaces = path.slice(0, end);
  if (path[0]?.matches(textFields)) endHold();
}

function handleFocusOut({ target, relatedTarget }: FocusEvent): void {
  // A field that breaks down while one writes into it must not spill the rest into another.
  if (relatedTarget || isWriting || !(target instanceof Element)) return;
  // By then whoever closed something has given the focus back.
  requestAnimationFrame(() => {
    if (!target.isConnected || !target.checkVisibility()) fillIn();
  });
}

/** Keeps the keyboard in use; each page has one. */
export function KeyboardOwner() {
  useEffect(() => {
    const listeners = new AbortController();
    const { signal } = listeners;
    document.addEventListener("keydown", handleKeyDown, { capture: true, signal });
    document.addEventListener("pointerdown", handlePointerDown, { capture: true, signal });
    document.addEventListener("focusin", handleFocusIn, { signal });
    document.addEventListener("focusout", handleFocusOut, { signal });
    // What opens in front gets the keys.
    const unsubscribe = subscribeModalLayers(() => isModalLayerOpen() && endHold());
    return () => {
      listeners.abort();
      unsubscribe();
      endHold();
    };
  }, []);
  return null;
}
