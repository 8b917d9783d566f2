import type { HostMenu, HostView, Rectangle, ViewOptions } from "../desktop-host.ts";
import { getViewOrigin } from "./addresses.ts";
import { ChromiumPage, type PageFrame, type PageServices } from "./chromium-page.ts";
import type { ChromiumWindow } from "./chromium-window.ts";
import { BLANK_PATH, type FrameMenuItem } from "./wire.ts";

export interface ViewServices extends PageServices {
  /** Keeps the menu at hand, so that a click on one of its items can be carried out. */
  showMenu(menu: HostMenu): FrameMenuItem[];
  /** The view's number may be given to another one. */
  releaseNumber(number: number): void;
}

/** One frame in a window's framing page. */
export class ChromiumView implements HostView, PageFrame {
  readonly number: number;
  readonly options: ViewOptions;
  readonly page: ChromiumPage;
  readonly #services: ViewServices;
  #window: ChromiumWindow | null = null;
  #bounds: Rectangle = { x: 0, y: 0, width: 0, height: 0 };
  #isVisible = true;
  /** The address to load as soon as a window has the view. */
  #waitingUrl: string | null = null;

  constructor(services: ViewServices, options: ViewOptions, number: number) {
    this.number = number;
    this.options = options;
    this.#services = services;
    this.page = new ChromiumPage(services, this, getViewOrigin(number));
  }

  /** A view stays in its first window: the browser would load its page anew in another. */
  enter(window: ChromiumWindow): void {
    if (this.#window === window) return;
    if (this.#window) throw new Error("A view cannot move to another window.");
    this.#window = window;
    this.setBounds(this.#bounds);
    this.setVisible(this.#isVisible);
    if (this.#waitingUrl !== null) this.load(this.#waitingUrl);
  }

  get isVisible(): boolean {
    return this.#isVisible;
  }

  setBounds(bounds: Rectangle): void {
    this.#bounds = bounds;
    this.#window?.tell("placeView", this.number, bounds);
  }

  setVisible(visible: boolean): void {
    this.#isVisible = visible;
    this.#window?.tell("showView", this.number, visible);
  }

  setClickable(clickable: boolean): void {
    this.#window?.tell("setClickable", this.number, clickable);
  }

  load(url: string): void {
    if (this.#window) this.#window.loadView(this, url);
    else this.#waitingUrl = url;
  }

  focus(isLost: boolean): void {
    this.#window?.tell("focusView", this.number, isLost);
  }

  async noteFocus(): Promise<void> {
    await this.#window?.noteFocus(this);
  }

  remove(): void {
    this.#window?.dropView(this);
    this.#services.releaseNumber(this.number);
  }

  showContextMenu(menu: HostMenu, x: number, y: number): void {
    const items = this.#services.showMenu(menu);
    this.#window?.tell("showContextMenu", items, this.number, x, y);
  }

  prepareTooltip(): void {
    this.#window?.tell("createTooltip", this.number, this.page.origin + BLANK_PATH);
  }

  showTooltip(height: number, zoomFactor: number): void {
    this.#window?.tell("showTooltip", this.number, height, zoomFactor);
  }

  hideTooltip(): void {
    this.#window?.tell("hideTooltip", this.number);
  }

  async isInUse(): Promise<boolean> {
    return (await this.#window?.isInUse()) ?? false;
  }

  toggleDeveloperTools(): void {
    if (this.options.developerTools) this.#window?.toggleDeveloperTools(this);
  }
}
