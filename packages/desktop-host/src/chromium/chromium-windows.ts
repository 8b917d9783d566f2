/*
 * Starts the browser, opens windows and views in it, and carries what they share: keys, zoom,
 * storage, menus and page files. start() has to succeed before createWindow(), which gives the
 * browser's first window to the first caller and opens another for each later one. Windows and
 * views call back into this class when a process attaches, a key is pressed or a window closes.
 * Whether the browser field is set decides how an ending is taken: stop() clears it first, so that
 * what follows counts as wanted, while a loss finds it still set.
 */
import type {
  HostMenu,
  HostWindow,
  KeyPress,
  PermissionRequest,
  StandardCommand,
  ViewOptions,
  WindowOptions,
} from "../desktop-host.ts";
import type { MessageHandlers } from "../shared/message-handlers.ts";
import { matchesAccelerator } from "./accelerators.ts";
import { FRAME_ORIGIN } from "./addresses.ts";
import { Browser, type BrowserOptions } from "./browser.ts";
import type { DialogWindows } from "./chromium-dialogs.ts";
import type { ChromiumMenus } from "./chromium-menus.ts";
import type { ChromiumPage } from "./chromium-page.ts";
import type { ChromiumTheme } from "./chromium-theme.ts";
import { ChromiumView, type ViewServices } from "./chromium-view.ts";
import { ChromiumWindow, type WindowServices } from "./chromium-window.ts";
import { reportDownloads } from "./downloads.ts";
import type { EditCommand } from "./edit-keys.ts";
import { serveFileFields } from "./file-fields.ts";
import type { FramePage } from "./frame-page.ts";
import { KeyQueue } from "./key-queue.ts";
import { PageFiles } from "./page-files.ts";
import type { ProtocolSession } from "./protocol.ts";
import { RequestServer } from "./request-server.ts";
import type { SharedStorage } from "./shared-storage.ts";
import { ViewNumbers } from "./view-numbers.ts";
import type { FrameMenuItem } from "./wire.ts";
import { getNextZoom } from "./zoom.ts";

export interface WindowsOptions {
  /** The folder of the host's own page files. */
  pageFiles: string;
  browser: BrowserOptions;
  messages: MessageHandlers;
  storage: SharedStorage;
  menus: ChromiumMenus;
  theme: ChromiumTheme;
  answerRequest: (request: Request) => Response | Promise<Response>;
  decidePermission: (request: PermissionRequest) => boolean;
  /** Lets the user choose files for a field of a page; none when he cancels. */
  chooseFiles: (window: HostWindow, isMultiple: boolean) => Promise<string[]>;
  quit: () => void;
  /**
   * Called when the last window closes while the browser still runs, and not after stop() or a
   * loss.
   */
  onAllClosed: () => void;
  /** The browser ended though nobody asked it to. */
  onLost: (reason: string) => void;
}

/** The application's windows, what they share, and the browser behind them. */
export class ChromiumWindows implements ViewServices, WindowServices, DialogWindows {
  readonly messages: MessageHandlers;
  readonly storage: SharedStorage;
  /**
   * The arrow function reads the options only when a key comes; they are not set yet when this
   * field is made.
   */
  readonly keys = new KeyQueue((press) => this.pressKey(press));
  zoomFactor = 1;
  readonly #options: WindowsOptions;
  readonly #pageFiles: PageFiles;
  readonly #numbers = new ViewNumbers();
  /**
   * Null before start() and again after stop() or a loss.
   */
  #browser: Browser | null = null;
  /** Resolves when a browser that lost its window is gone. */
  #ending: Promise<void> = Promise.resolve();
  #requests: RequestServer | null = null;
  /** The window that the browser opened with its start, until the shell asks for one. */
  #spareFrame: Promise<FramePage> | null = null;
  /**
   * In the order of their creation; commands and F10 go to the last one.
   */
  #windows: ChromiumWindow[] = [];

  constructor(options: WindowsOptions) {
    this.#options = options;
    this.#pageFiles = new PageFiles(options.pageFiles, options.browser.name);
    this.messages = options.messages;
    this.storage = options.storage;
  }

  async start(): Promise<void> {
    const { theme } = this.#options;
    const browser = new Browser(this.#options.browser, theme.source, (frame) =>
      theme.addFrame(frame),
    );
    this.#browser = browser;
    this.#requests = new RequestServer(browser.session, {
      pageFiles: this.#pageFiles,
      findPage: (frameId) => this.#findPage(frameId),
      findOwner: (url) => this.#pages().find((page) => page.owns(url)) ?? null,
      answer: async (request) => this.#options.answerRequest(request),
    });
    reportDownloads(browser.session, (frameId) => this.#findPage(frameId));
    this.#pageFiles.warmUp();
    void browser.ended.then((reason) => this.#lose(reason));
    // Kept as a promise, so connecting the first window goes on while the version is checked.
    this.#spareFrame = this.#prepare(browser.firstFrame);
    // A browser that cannot start never opens its window.
    const failure = browser.ended.then((reason) => Promise.reject(new Error(reason)));
    const opened = Promise.all([browser.requireVersion(), this.#spareFrame]);
    try {
      // The race also handles a rejection of the promise that loses, so a browser that ends much
      // later causes no unhandled rejection here.
      await Promise.race([opened, failure]);
    } catch (error) {
      // Its window could not tell of the error.
      await this.stop();
      throw error;
    }
  }

  async stop(): Promise<void> {
    const browser = this.#browser;
    // Cleared before the windows go, or onClosed() would report the last of them as closed by the
    // user and #lose() would report a loss.
    this.#browser = null;
    for (const window of [...this.#windows]) window.destroy();
    // When the browser was lost before, this waits for the closing that onVanished() began.
    await (browser?.close() ?? this.#ending);
  }

  createWindow(options: WindowOptions): ChromiumWindow {
    if (!this.#browser) throw new Error("The application is not ready for windows.");
    // The frame is still a promise here, so the window can be returned and used at once; its calls
    // wait for the page.
    const frame = this.#spareFrame ?? this.#prepare(this.#browser.openFrame());
    this.#spareFrame = null;
    const window = new ChromiumWindow(this, frame, options);
    this.#windows.push(window);
    return window;
  }

  createView(options: ViewOptions): ChromiumView {
    return new ChromiumView(this, options, this.#numbers.take());
  }

  get wasAnyShown(): boolean {
    return this.#windows.some((window) => window.wasShown);
  }

  /** The framing page of a window, or of the newest one for null. */
  getFrame(window: HostWindow | null): Promise<FramePage> | null {
    // A window that has closed is not in the list, so it gets the spare frame, or null once that
    // has been given away.
    const found = window ? this.#windows.find((other) => other === window) : this.#windows.at(-1);
    return found?.page ?? this.#spareFrame;
  }

  showMenuBar(items: FrameMenuItem[]): void {
    for (const window of this.#windows) window.tell("setMenuBar", items);
  }

  runCommand(command: StandardCommand): void {
    const window = this.#windows.at(-1);
    // Gives back a function, so that building the table edits nothing. The edit goes to the page
    // that has the keys, which need not be in the newest window.
    const edit = (editCommand: EditCommand) => () => this.keys.page?.edit(editCommand);
    const commands: Record<StandardCommand, () => void> = {
      undo: edit("undo"),
      redo: edit("redo"),
      cut: edit("cut"),
      copy: edit("copy"),
      paste: edit("paste"),
      selectAll: edit("selectAll"),
      resetZoom: () => this.#zoom(1),
      zoomIn: () => this.#zoom(getNextZoom(this.zoomFactor, "in")),
      zoomOut: () => this.#zoom(getNextZoom(this.zoomFactor, "out")),
      toggleFullScreen: () => window?.toggleFullScreen(),
      toggleDeveloperTools: () => this.keys.page?.toggleDeveloperTools(),
      minimise: () => window?.minimise(),
      quit: this.#options.quit,
    };
    commands[command]();
  }

  // What views and their pages need

  /** Writing to the clipboard is the only permission that views can have at all. */
  applyPermissions(page: ChromiumPage): void {
    const { address, origin } = page;
    const permission = "clipboard-sanitized-write";
    const isGranted = this.#options.decidePermission({
      page,
      permission,
      isMainFrame: true,
      address,
    });
    // The setting belongs to a pair of origins, the framing page's and the view's, so one view's
    // grant does not extend to a view with another origin.
    this.#browser?.session.post("Browser.setPermission", {
      permission: { name: "clipboard-write" },
      setting: isGranted ? "granted" : "denied",
      origin: FRAME_ORIGIN,
      embeddedOrigin: origin,
    });
  }

  /** Answers whether the keys belong to a command. */
  pressKey(press: KeyPress): boolean {
    // The menus come first, so F10 opens the menu bar only when they do not take it.
    if (this.#options.menus.pressKey(press)) return true;
    const opensMenus = matchesAccelerator("F10", press);
    if (opensMenus) this.#windows.at(-1)?.tell("openMenuBar");
    return opensMenus;
  }

  store(source: ChromiumPage, key: string | null, value: string | null): void {
    this.storage.store(key, value);
    for (const page of this.#pages()) {
      // The source made the change itself and is left out: of pages A, B and C, a change in A is
      // posted to B and C, whichever window they are in.
      if (page !== source) page.bridge.post({ type: "stored", key, value });
    }
  }

  showMenu(menu: HostMenu): FrameMenuItem[] {
    return this.#options.menus.showPopup(menu);
  }

  releaseNumber(number: number): void {
    // From now on a new view may get this number, and with it the same origin.
    this.#numbers.release(number);
  }

  // What windows need

  async connectPage(view: ChromiumView, session: ProtocolSession, frameId: string): Promise<void> {
    // The window lets the new process run only once this is done, so the bridge and the watching
    // of requests are asked for before the document's own scripts can start.
    const { page } = view;
    const settings = { key: page.bridge.key, platform: process.platform };
    // The only wait, placed before anything is attached. If it fails, the window reports the error
    // to the page's navigation.
    const script = await this.#pageFiles.createBridgeScript(settings);
    page.follow(session, frameId);
    page.bridge.attach(session, frameId, script);
    serveFileFields(session, async (isMultiple) => {
      // Looked up when a field asks, not when the page connects. A page whose window is gone by
      // then gets no files.
      const window = this.#windows.find(({ pages }) => pages.includes(page));
      return window ? this.#options.chooseFiles(window, isMultiple) : [];
    });
    this.#requests?.watch(session);
  }

  addIcon(path: string): string {
    return this.#pageFiles.addIcon(path);
  }

  onClosed(window: ChromiumWindow): void {
    this.#windows = this.#windows.filter((other) => other !== window);
    if (!this.#windows.length && this.#browser) this.#options.onAllClosed();
  }

  /** The framing page crashed, or the browser closes all that it has before it ends. */
  onVanished(): void {
    // Has to come before #lose(), which clears the field. A second call finds no browser and keeps
    // the promise of the first closing.
    this.#ending = this.#browser?.close() ?? this.#ending;
    this.#lose("A window of the browser ended by itself.");
  }

  /** Connects a new window's framing page with what all windows share. */
  async #prepare(opening: Promise<FramePage>): Promise<FramePage> {
    const { menus, theme } = this.#options;
    const frame = await opening;
    frame.on("menuItem", ({ item }) => menus.click(item));
    frame.on("heldKey", ({ key }) => this.keys.add(key, null));
    frame.session.on("Inspector.targetCrashed", () => this.onVanished());
    // A new framing page knows none of this and gets the present state. Once it belongs to a
    // window, showMenuBar() and #zoom() bring it later changes.
    void frame.call("setTheme", theme.shown);
    void frame.call("setMenuBar", menus.getBar());
    void frame.call("zoomViews", this.zoomFactor);
    return frame;
  }

  #lose(reason: string): void {
    // Both this and hadWindows are read before the lines that change them, as each end() takes its
    // window off the list. A second call, when the browser's own end follows a vanished window,
    // finds the field null and reports nothing.
    const wasStopped = !this.#browser;
    this.#browser = null;
    this.#spareFrame = null;
    const hadWindows = this.#windows.length > 0;
    // end() and not destroy(), since there is no use in asking a lost browser to close a page.
    for (const window of [...this.#windows]) window.end();
    // The browser ends by itself after its last window.
    if (!wasStopped && hadWindows) this.#options.onLost(reason);
  }

  #zoom(factor: number): void {
    // One factor holds for the whole application; it is kept for windows that open later.
    this.zoomFactor = factor;
    for (const window of this.#windows) window.tell("zoomViews", factor);
  }

  #findPage(frameId: string): ChromiumPage | null {
    // Windows know only the frames made for their views, so the id of any other frame gives null.
    const views = this.#windows.map((window) => window.findView(frameId));
    return views.find((view) => view !== null)?.page ?? null;
  }

  #pages(): ChromiumPage[] {
    return this.#windows.flatMap((window) => window.pages);
  }
}
