import { type Extension, StateEffect } from "@codemirror/state";
import { type EditorView, type PluginValue, ViewPlugin, type ViewUpdate } from "@codemirror/view";
import { isUserEdit } from "../../text-editor/index.ts";
import { getMatchSpans, matchLookupField } from "../results/match-lookup-field.ts";
import { drawMatches } from "./draw-matches.ts";
import { layOutMatches, type MatchDrawing } from "./match-bands.ts";
import styles from "./match-painter.module.css";
import { type Area, type TextLayout, TextRuler } from "./text-ruler.ts";

/** How far beyond the visible part is painted, in pixels, so that there is something to scroll to. */
const MARGIN = 300;
/** The canvas grows by this many pixels at a time: a panel that is dragged has another height each moment. */
const HEIGHT_STEP = 256;
/** When less than this is left of the margin, the next part is painted. */
const LEAST_MARGIN = 100;

/** How long the matches of the last text stay, in milliseconds, while those of the next are awaited. */
const STALE_DURATION = 100;

/** Has the matches painted anew, because their colours are others now. */
export const repaintMatches = StateEffect.define<null>();

interface Painting {
  area: Area;
  canvasWidth: number;
  canvasHeight: number;
  drawing: MatchDrawing;
  layout: TextLayout;
}

/**
 * Paints the matches of an editor on one canvas beneath its text. The canvas scrolls with the text,
 * so that both move as one, and reaches a little beyond what is visible.
 */
class MatchPainter implements PluginValue {
  readonly #view: EditorView;
  readonly #ruler: TextRuler;
  /** Cuts off what would reach below the text and make the editor scroll further. */
  readonly #layer = document.createElement("div");
  readonly #canvas = document.createElement("canvas");
  readonly #context = this.#canvas.getContext("2d");
  readonly #resizeObserver = new ResizeObserver(() => this.#handleResize());
  readonly #measureRequest = {
    key: this,
    read: () => this.#measure(),
    write: (painting: Painting | null) => this.#paint(painting),
  };
  /** Most new tabs have no matches, and their start would be longer by what a first surface takes. */
  #isUnused = true;
  #painted: Area = { left: 0, right: 0, top: 0, bottom: 0 };
  #width: number;
  #staleTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(view: EditorView) {
    this.#view = view;
    this.#ruler = new TextRuler(view);
    this.#width = view.scrollDOM.offsetWidth;
    this.#layer.className = styles.layer!;
    this.#layer.append(this.#canvas);
    view.scrollDOM.append(this.#layer);
    view.scrollDOM.addEventListener("scroll", this.#handleScroll, { passive: true });
    this.#resizeObserver.observe(view.scrollDOM);
    this.#requestPaint();
  }

  update(update: ViewUpdate): void {
    const { startState, state, transactions } = update;
    if (update.heightChanged) this.#cutToText();
    const isReconfigured = transactions.some(({ reconfigured }) => reconfigured);
    if (isReconfigured) {
      this.#ruler.reset();
      // Lines that wrap from now on end before it, and it would keep the editor scrolled beyond them.
      this.#layer.style.width = "0";
    }
    if (!getMatchSpans(state)) {
      // The matches of another text would mean nothing in this one.
      if (update.docChanged && !isUserEdit(update)) this.#clear();
      this.#staleTimer ??= setTimeout(() => this.#hide(), STALE_DURATION);
      return;
    }
    const needsPaint =
      isReconfigured ||
      update.geometryChanged ||
      update.viewportChanged ||
      startState.field(matchLookupField, false) !== state.field(matchLookupField, false) ||
      transactions.some(({ effects }) => effects.some((effect) => effect.is(repaintMatches)));
    if (needsPaint) this.#requestPaint();
  }

  destroy(): void {
    clearTimeout(this.#staleTimer);
    this.#resizeObserver.disconnect();
    this.#view.scrollDOM.removeEventListener("scroll", this.#handleScroll);
    this.#layer.remove();
  }

  readonly #handleScroll = (): void => {
    const { left, right, top, bottom } = this.#getArea(LEAST_MARGIN);
    const painted = this.#painted;
    const isCovered =
      left >= painted.left &&
      right <= painted.right &&
      top >= painted.top &&
      bottom <= painted.bottom;
    if (!isCovered) this.#requestPaint();
  };

  #handleResize(): void {
    const { offsetWidth } = this.#view.scrollDOM;
    if (offsetWidth === this.#width) {
      this.#handleScroll();
      return;
    }
    this.#width = offsetWidth;
    this.#requestPaint();
    // The browser has wrapped the text anew for the frame that comes. To ask the editor for a place
    // has it measure at once, and so the matches are painted before that frame is.
    this.#view.coordsAtPos(this.#view.viewport.from);
  }

  #hide(): void {
    this.#layer.dataset.hidden = "";
  }

  #clear(): void {
    this.#context?.clearRect(0, 0, this.#canvas.width, this.#canvas.height);
  }

  #requestPaint(): void {
    this.#view.requestMeasure(this.#measureRequest);
  }

  /** The visible part with a margin around it, as far as there is text. */
  #getArea(margin: number): Area {
    const { scrollDOM, contentDOM, contentHeight, lineWrapping } = this.#view;
    const { scrollLeft, scrollTop, clientWidth, clientHeight } = scrollDOM;
    const contentRight = contentDOM.getBoundingClientRect().right;
    const textRight = Math.floor(
      contentRight - scrollDOM.getBoundingClientRect().left + scrollLeft,
    );
    // A canvas beyond the text would keep the editor scrolled to where there is none any more.
    const clampX = (x: number) => Math.min(Math.max(0, x), textRight);
    const clampY = (y: number) => Math.min(Math.max(0, y), contentHeight);
    return {
      left: lineWrapping ? 0 : clampX(Math.floor(scrollLeft) - margin),
      right: lineWrapping ? textRight : clampX(Math.ceil(scrollLeft) + clientWidth + margin),
      top: clampY(Math.floor(scrollTop) - margin),
      bottom: clampY(Math.ceil(scrollTop) + clientHeight + margin),
    };
  }

  #measure(): Painting | null {
    const { state, inView, scrollDOM, lineWrapping } = this.#view;
    const spans = inView && getMatchSpans(state);
    if (!spans) return null;
    const area = this.#getArea(MARGIN);
    const layout = this.#ruler.measure(area);
    return {
      area,
      layout,
      drawing: layOutMatches(spans, layout),
      canvasWidth: scrollDOM.clientWidth + (lineWrapping ? 0 : 2 * MARGIN),
      canvasHeight: Math.ceil((scrollDOM.clientHeight + 2 * MARGIN) / HEIGHT_STEP) * HEIGHT_STEP,
    };
  }

  #paint(painting: Painting | null): void {
    if (!painting || !this.#context) return;
    const { area, drawing, layout, canvasWidth, canvasHeight } = painting;
    this.#painted = area;
    this.#layer.style.translate = `${area.left}px ${area.top}px`;
    this.#layer.style.width = `${area.right - area.left}px`;
    this.#cutToText();
    this.#isUnused &&= drawing.bands.length + drawing.marks.length === 0;
    if (!this.#isUnused) {
      // To set a size makes a new surface, so it depends on nothing that changes often.
      if (this.#canvas.width !== canvasWidth) this.#canvas.width = canvasWidth;
      if (this.#canvas.height !== canvasHeight) this.#canvas.height = canvasHeight;
      drawMatches(this.#context, drawing, { ...layout, origin: { x: area.left, y: area.top } });
    }

    clearTimeout(this.#staleTimer);
    this.#staleTimer = undefined;
    delete this.#layer.dataset.hidden;
  }

  #cutToText(): void {
    const { top, bottom } = this.#painted;
    const end = Math.min(bottom, this.#view.contentHeight);
    this.#layer.style.height = `${Math.max(0, end - top)}px`;
  }
}

/** Shows the matches of `matchLookupField` behind the text. */
export const matchPainting: Extension = ViewPlugin.fromClass(MatchPainter);
