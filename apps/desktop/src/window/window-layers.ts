import type { HostPage, HostView, HostWindow, Rectangle } from "@sievelab/desktop-host";
import type { ShellLayer } from "@sievelab/schemas";
import type { TabPage } from "./tab-pages.ts";

/**
 * What lies over what in the window. The shell page fills it, and the tab in view covers all of that
 * but the header, until the shell page comes to the front with a menu or a question.
 */
export class WindowLayers {
  readonly #window: HostWindow;
  readonly #shell: HostView;
  readonly #onLayerChange: () => void;
  #shown: TabPage | null = null;
  #layer: ShellLayer = "overlay";
  /** The tab's page gets the focus when the shell page goes back beneath it. */
  #focusTabOnDismiss = true;
  /** The height of the shell page's header, in device-independent pixels. */
  headerHeight = 0;

  constructor(window: HostWindow, shell: HostView, onLayerChange: () => void) {
    this.#window = window;
    this.#shell = shell;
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

  get #isShellInFront(): boolean {
    return this.#layer !== "workspace";
  }

  /** Puts a tab in the place of the one in view. */
  showTab(tab: TabPage): void {
    const previous = this.shown;
    this.#shown = tab;
    if (tab !== previous) {
      this.#window.addView(tab.view, "top");
      tab.view.setVisible(true);
      previous?.view.setVisible(false);
      if (this.#isShellInFront) {
        this.#window.addView(this.#shell, "top");
        if (!previous) this.#focusTabOnDismiss = true;
      }
    }
    if (!this.#isShellInFront) tab.view.page.focus();
  }

  hideTab(): void {
    this.shown?.view.setVisible(false);
    this.#shown = null;
  }

  /** Gives the focus to the page in front, and to the tab once that is in front again. */
  returnFocus(): void {
    this.#focusTabOnDismiss = true;
    this.foreground.focus();
  }

  /** Brings the shell page to the front, or puts it back beneath the tab in view. */
  setLayer(layer: ShellLayer): void {
    if (layer === this.#layer) return;
    const wasInFront = this.#isShellInFront;
    if (!wasInFront) this.#focusTabOnDismiss = !this.#shell.page.hasFocus;
    this.#layer = layer;
    this.#onLayerChange();
    if (this.#isShellInFront === wasInFront) return;
    if (this.#isShellInFront) {
      this.#window.addView(this.#shell, "top");
      this.#shell.page.focus();
    } else {
      this.#window.addView(this.#shell, "bottom");
      (this.#focusTabOnDismiss ? this.foreground : this.#shell.page).focus();
      this.#focusTabOnDismiss = false;
    }
  }

  /** The shell page loads anew, and first covers the window. */
  reset(): void {
    this.#shown = null;
    this.#layer = "overlay";
  }
}
