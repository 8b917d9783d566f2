import type { Rectangle } from "../../../desktop-host.ts";
import { afterComposition, keyField } from "./key-field.ts";

const container = document.querySelector<HTMLElement>("#views")!;
const views = new Map<number, HTMLIFrameElement>();
const places = new Map<number, Rectangle>();
let zoom = 1;
let topLevel = 0;
let bottomLevel = 0;
let focused: number | null = null;

/** The views may run their scripts, but neither open windows nor replace this page. */
const sandbox = "allow-scripts allow-same-origin allow-forms allow-downloads allow-modals";

export function createView(id: number): HTMLIFrameElement {
  const view = document.createElement("iframe");
  view.name = `view-${id}`;
  view.title = document.title;
  view.setAttribute("sandbox", sandbox);
  // Whether a page may use it is decided for its document.
  view.allow = "clipboard-write";
  container.append(view);
  views.set(id, view);
  placeView(id, { x: 0, y: 0, width: 0, height: 0 });
  return view;
}

export function removeView(id: number): void {
  views.get(id)?.remove();
  views.delete(id);
  places.delete(id);
  if (focused === id) focused = null;
}

export function loadView(id: number, url: string): void {
  const view = views.get(id);
  if (!view) return;
  // Replacing adds no step to the one history that all frames of a window share.
  if (view.src) view.contentWindow?.location.replace(url);
  else view.src = url;
}

export function placeView(id: number, bounds: Rectangle): void {
  places.set(id, bounds);
  const view = views.get(id);
  if (!view) return;
  // Zoom also magnifies the view's own place and size.
  view.style.zoom = String(zoom);
  view.style.left = `${bounds.x / zoom}px`;
  view.style.top = `${bounds.y / zoom}px`;
  view.style.width = `${bounds.width / zoom}px`;
  view.style.height = `${bounds.height / zoom}px`;
}

export function zoomViews(factor: number): void {
  zoom = factor;
  for (const [id, bounds] of places) placeView(id, bounds);
}

/** Puts a view above or beneath all others. */
export function stackView(id: number, place: "top" | "bottom"): void {
  const view = views.get(id);
  if (view) view.style.zIndex = String(place === "top" ? ++topLevel : --bottomLevel);
}

export function showView(id: number, isVisible: boolean): void {
  const view = views.get(id);
  if (view) view.hidden = !isVisible;
}

export function setClickable(id: number, isClickable: boolean): void {
  const view = views.get(id);
  if (view) view.style.pointerEvents = isClickable ? "" : "none";
}

export function focusView(id: number, isLost: boolean): void {
  const view = views.get(id);
  // Else the browser would take the view for the focused one and do nothing, see `noteFocus`.
  if ((isLost || focused !== id) && document.activeElement === view) view?.blur();
  focused = id;
  returnFocus();
}

/**
 * Remembers which view has the focus, as the view itself reports. This document's active element
 * does not tell: it stays the same when a click moves the focus from one view to another.
 */
export function noteFocus(id: number): void {
  focused = id;
}

export function leaveViews(): void {
  focused = null;
  returnFocus();
}

/** Gives the focus back to the view that had it, unless a menu or a message needs it. */
export function returnFocus(): void {
  if (areCovered()) return;
  if (focused === null) keyField.focus();
  else afterComposition(() => focused !== null && views.get(focused)?.focus());
}

/**
 * Hands the focus on when this page has it though a view should: the process of a view that is just made
 * takes this page for the focused one, and the browser believes it.
 */
export function passOnFocus(): void {
  let hasFocus = false;
  const pass = () => {
    const view = focused === null ? undefined : views.get(focused);
    if (!hasFocus || !view || document.activeElement !== view) return;
    view.blur();
    returnFocus();
  };
  addEventListener("blur", () => {
    hasFocus = false;
  });
  addEventListener("focus", () => {
    hasFocus = true;
    // Whatever here wants the focus for itself has it by then.
    setTimeout(pass);
  });
}

/** Whether a menu, a message or a dialog of the system must be dealt with before the views. */
export function areCovered(): boolean {
  return container.inert || document.querySelector(".menu-layer, dialog") !== null;
}

/** Turns a place inside a view into one in the window. */
export function getWindowPoint(id: number, x: number, y: number): { x: number; y: number } {
  const bounds = places.get(id);
  const { left, top } = container.getBoundingClientRect();
  return { x: left + (bounds?.x ?? 0) + x * zoom, y: top + (bounds?.y ?? 0) + y * zoom };
}
