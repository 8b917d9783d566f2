import type { HostPage, HostView, HostWindow, Rectangle } from "@sievelab/desktop-host";
import type { ShellLayer } from "@sievelab/schemas";
import type { TabPage } from "./tab-pages.ts";

/**
 * What lies over what in the window, and with it who gets what the user does. The shell page fills the
 * window, and the tab in view covers all of that but the header, until the shell page comes to the front
 * with a menu or a question.
 *
 * Where the keys go follows from the present state alone and is applied after each change of it: nobody
 * has to give them back.
 */
export class WindowLayers {
  readonly #window: HostWindow;
  readonly #shell: HostView;
  readonly #isTabAwaited: () => boolean;
  readonly #onLayerChange: () => void;
  #shown: TabPage | null = null;
  #layer: ShellLayer = "loading";
  /** The tab strip works on a command that may lead to a question. */
  #isQuestionAwaited = false;
  /** The user has gone from the tab into the header by keyboard. */
  #isInHeader = false;
  /** The height of the shell page's header, in device-independent pixels. */
  headerHeight = 0;

  /** `isTabAwaited` tells whether the user has chosen a tab that is not in view yet. */
  constructor(
    window: HostWindow,
    shell: HostView,
    isTabAwaited: () => boolean,
    onLayerChange: () => void,
  ) {
    this.#window = window;
    this.#shell = shell;
    this.#isTabAwaited = isTabAwaited;
    this.#onLayerChange = onLayerChange;
    window.addView(shell, "top");
  }

  /** The tab in view; null when there is none or its page has ended. */
  get shown(): TabPage | null {
    return this.#shown?.view.page.isDestroyed ? null : this.#shown;
  }

  get layer(): ShellLayer {
    return this.#layer;
  }

  /** The page that the user sees in front. */
  get foreground(): HostPage {
    const shell = this.#shell.page;
    return this.#isShellInFront ? shell : (this.shown?.view.page ?? shell);
  }

  /** Where the pages of tabs lie. */
  get tabBounds(): Rectangle {
    const { width, height } = this.#window.contentSize;
    return { x: 0, y: this.headerHeight, width, height: Math.max(0, height - this.headerHeight) };
  }

  /** Puts a tab in the place of the one in view. */
  showTab(tab: TabPage): void {
    const previous = this.shown;
    this.#shown = tab;
    if (tab !== previous) {
      this.#window.addView(tab.view, "top");
      tab.view.setVisible(true);
      previous?.view.setVisible(false);
      if (this.#isShellInFront) this.#window.addView(this.#shell, "top");
    }
    this.returnFocus();
  }

  hideTab(): void {
    this.shown?.view.setVisible(false);
    this.#shown = null;
  }

  /** Brings the shell page to the front, or puts it back beneath the tab in view. */
  setLayer(layer: ShellLayer): void {
    if (layer === this.#layer) return;
    const wasInFront = this.#isShellInFront;
    if (!wasInFront) this.#isInHeader = this.#shell.page.hasFocus;
    // The command closes a menu before its question comes.
    if (this.#layer !== "overlay") this.#isQuestionAwaited = false;
    this.#layer = layer;
    this.#onLayerChange();
    if (this.#isShellInFront !== wasInFront) {
      this.#window.addView(this.#shell, wasInFront ? "bottom" : "top");
    }
    this.#placeFocus();
  }

  /** Has what is typed next go to a question that a command of the tab strip may lead to. */
  awaitQuestion(): void {
    this.#dismissMenu();
    this.#isQuestionAwaited = true;
    this.#placeFocus();
  }

  /** The user goes on in the tab, or in the one on its way, as soon as nothing lies before it. */
  returnFocus(): void {
    this.#isInHeader = false;
    this.#isQuestionAwaited = false;
    this.#placeFocus();
  }

  /** The same for a command, which may come while a menu of the tab strip is open. */
  turnToTab(): void {
    this.#dismissMenu();
    this.returnFocus();
  }

  /** The shell page loads anew, and first covers the window. */
  reset(): void {
    this.#shown = null;
    this.#layer = "loading";
    this.#isQuestionAwaited = false;
  }

  get #isShellInFront(): boolean {
    return this.#layer !== "workspace";
  }

  #dismissMenu(): void {
    if (this.#layer === "overlay") this.#shell.page.send("desktop:dismiss-menu");
  }

  #placeFocus(): void {
    const shell = this.#shell.page;
    const { shown } = this;
    const isCovered = this.#layer === "overlay" || this.#layer === "modal";
    const isTabAwaited = this.#isTabAwaited();
    const isNextAwaited = isTabAwaited || this.#isQuestionAwaited;
    // The user has left this one.
    shown?.view.setClickable(!isTabAwaited);
    // A page beneath may still take the focus, for a field that has just loaded.
    if (isCovered) this.#window.holdKeys(shell);
    else if (isNextAwaited || (shown && this.#layer === "loading")) this.#window.holdKeys(null);
    else (this.#isInHeader ? shell : this.foreground).focus();
  }
}
