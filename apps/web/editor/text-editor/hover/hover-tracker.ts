import type { EditorView, PluginValue, ViewUpdate } from "@codemirror/view";
import { findCharacterAtPoint, type HoverFragment, type Point } from "./hover-fragment.ts";
import {
  type HoverData,
  type HoverStore,
  isSameHoverToken,
  type ScreenRect,
} from "./hover-store.ts";

/** The editor's own signs, which stand for one character each. */
const signs = "[data-role='eol-widget'], [data-role='special-char']";

/**
 * Follows the pointer over an editor and keeps what it hovers in a store. Subclasses say what stands
 * at a position. Layout is only read in the editor's measure cycle, and the store is written once
 * per task at most.
 */
export abstract class HoverTracker<Token extends object = object> implements PluginValue {
  readonly view: EditorView;
  readonly hoverStore: HoverStore<Token>;
  readonly #listeners = new AbortController();
  /** A newer request under this key takes the place of one that was not served yet. */
  readonly #measureKey = { label: "hover-measure" };
  /** Raised to make everything void that was asked for before. */
  #epoch = 0;
  /** Where the last hovered position was drawn. */
  #place: { pos: number; coords: ScreenRect | null } = { pos: 0, coords: null };
  /** What the next dispatch brings; undefined while none is on its way. */
  #pending: HoverData<Token> | null | undefined;

  constructor(view: EditorView, hoverStore: HoverStore<Token>) {
    this.view = view;
    this.hoverStore = hoverStore;
    const { signal } = this.#listeners;
    const { dom, contentDOM, scrollDOM } = view;
    const clear = () => this.clearHover();
    dom.addEventListener("mousemove", (event) => this.#handleMove(event), { signal });
    dom.addEventListener("mousedown", () => this.#cancelPendingHoverWork(), {
      signal,
      capture: true,
    });
    dom.addEventListener("mouseleave", clear, { signal });
    scrollDOM.addEventListener("scroll", clear, { signal, passive: true });
    // What covers the editor, such as a menu, takes the pointer without the editor being left.
    const handlePointer = ({ target }: Event) => {
      if (target instanceof Node && (dom.contains(target) || contentDOM.contains(target))) return;
      clear();
    };
    document.addEventListener("pointermove", handlePointer, { signal, passive: true });
    document.addEventListener("visibilitychange", () => document.hidden && clear(), { signal });
    window.addEventListener("blur", clear, { signal });
    window.addEventListener("resize", clear, { signal, passive: true });
  }

  /** What the pointer hovers at a position of the text, or null for nothing. */
  abstract getHoverData(pos: number, fragment: HoverFragment): HoverData<Token> | null;

  update(update: ViewUpdate): void {
    if (update.docChanged || update.selectionSet) this.clearHover();
    else if (update.geometryChanged) this.#clearHoverIfMoved();
  }

  destroy(): void {
    this.#listeners.abort();
    this.#cancelPendingHoverWork();
  }

  clearHover(): void {
    this.#cancelPendingHoverWork();
    this.#queueHoverStoreUpdate(null);
  }

  /**
   * Not every change of the layout moves the hovered text. The outline itself makes a line that does
   * not wrap a hair wider, and would otherwise remove itself.
   */
  #clearHoverIfMoved(): void {
    const { pos, coords } = this.#place;
    if (!coords || !this.hoverStore.getActiveHoverToken(this.view.state)) return;
    this.view.requestMeasure({
      key: this.#place,
      read: (view) => {
        const now = view.coordsAtPos(pos, 1);
        return !now || Math.hypot(now.left - coords.left, now.top - coords.top) > 1;
      },
      write: (hasMoved) => {
        if (hasMoved) this.clearHover();
      },
    });
  }

  #cancelPendingHoverWork(): void {
    this.#epoch++;
  }

  #canMeasure(): boolean {
    const { dom, contentDOM } = this.view;
    return !this.#listeners.signal.aborted && dom.isConnected && contentDOM.isConnected;
  }

  #handleMove(event: MouseEvent): void {
    if (!this.#canMeasure()) return;
    const isSelecting = (event.buttons & 1) !== 0;
    if (isSelecting) {
      this.clearHover();
      return;
    }
    const point = { x: event.clientX, y: event.clientY };
    const { target } = event;
    const epoch = this.#epoch;
    this.view.requestMeasure({
      key: this.#measureKey,
      read: (view) => {
        const data = this.#measureHover(point, target);
        if (data) {
          const pos = data.matchPos;
          this.#place = { pos, coords: view.coordsAtPos(pos, 1) };
        }
        return data;
      },
      write: (data) => {
        if (this.#epoch !== epoch || !this.#canMeasure()) return;
        if (data) this.#queueHoverStoreUpdate(data);
        else this.clearHover();
      },
    });
  }

  #measureHover(point: Point, target: EventTarget | null): HoverData<Token> | null {
    const { view } = this;
    if (!this.#canMeasure() || view.state.doc.length === 0) return null;
    const element =
      target instanceof Element && target.isConnected
        ? target
        : document.elementFromPoint(point.x, point.y);
    if (!element || !view.contentDOM.contains(element)) return null;

    const sign = element.closest(signs);
    if (sign) {
      const pos = view.posAtDOM(sign);
      return this.getHoverData(pos, { kind: "widget", rect: sign.getBoundingClientRect(), pos });
    }
    const fragment = findCharacterAtPoint(view, point);
    return fragment && this.getHoverData(fragment.pos, fragment);
  }

  #queueHoverStoreUpdate(data: HoverData<Token> | null): void {
    const isQueued = this.#pending !== undefined;
    this.#pending = data;
    if (!isQueued) queueMicrotask(() => this.#writePendingHover());
  }

  #writePendingHover(): void {
    const { view, hoverStore } = this;
    const pending = this.#pending;
    this.#pending = undefined;
    if (this.#listeners.signal.aborted || pending === undefined) return;
    if (isSameHoverToken(hoverStore.getActiveHoverToken(view.state), pending)) return;
    // A dispatch in the middle of a composition would end it.
    if (view.composing || view.compositionStarted) return;
    view.dispatch({ effects: hoverStore.setActiveHoverToken.of(pending) });
  }
}
