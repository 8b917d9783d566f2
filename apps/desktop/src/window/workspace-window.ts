import {
  type DesktopHost,
  type HostPage,
  type HostWindow,
  LoadError,
  type ViewOptions,
} from "@sievelab/desktop-host";
import type { HistoryCommand, Theme, WorkspaceAction } from "@sievelab/schemas";
import { EDITOR_ORIGIN, getEditorUrl, TOOLBAR_TOOLTIP_WINDOW } from "@sievelab/shared";
import { reportError } from "../crash-reports/report-error.ts";
import type { DraftCheckpoints } from "../session/draft-checkpoints.ts";
import type { SessionTab } from "../session/session-records.ts";
import type { SessionStore } from "../session/session-store.ts";
import { showContextMenu } from "./context-menu.ts";
import { DesktopAppearance } from "./desktop-appearance.ts";
import { confirmRendererReload } from "./dialogs.ts";
import { WorkspaceViews } from "./workspace-views.ts";

/** The height of the strip in which the toolbar's tooltips are drawn, in CSS pixels. */
const TOOLTIP_STRIP_HEIGHT = 128;

/** What the window needs from the rest of the shell. */
export interface WorkspaceWindowActions {
  /** Resolves when no workspace file is being written. */
  waitForFileWrites(): Promise<void>;
  isQuitting(): boolean;
  /** The account is being changed. */
  isResetting(): boolean;
  canOpenEditor(): boolean;
  openFile(path: string): void;
  /** Menus and waiting launches depend on what changed. */
  onWorkspaceChange(): void;
}

export interface WorkspaceWindowOptions {
  host: DesktopHost;
  drafts: SessionStore;
  checkpoints: DraftCheckpoints;
  actions: WorkspaceWindowActions;
}

/** "hidden" is a window that only waits for its drafts before it goes. */
type CloseState = "open" | "closing" | "hidden";

/**
 * The application's one main window over its whole life: it may close and open again. No way of
 * closing, quitting or reloading goes on before the drafts of all pages are on disk.
 */
export class WorkspaceWindow {
  readonly #host: DesktopHost;
  readonly #drafts: SessionStore;
  readonly #checkpoints: DraftCheckpoints;
  readonly #actions: WorkspaceWindowActions;
  readonly #viewOptions: ViewOptions;
  readonly #appearance: DesktopAppearance;
  #pendingFlush: Promise<void> | null = null;
  #closeState: CloseState = "open";
  /** The question after a crash is on the screen, or its reload runs. */
  #isRecovering = false;
  /** The window stays hidden until the shell page can draw. */
  #isWaitingForShell = false;
  #isReloading = false;
  #views: WorkspaceViews | null = null;

  constructor({ host, drafts, checkpoints, actions }: WorkspaceWindowOptions) {
    this.#host = host;
    this.#drafts = drafts;
    this.#checkpoints = checkpoints;
    this.#actions = actions;
    this.#viewOptions = { developerTools: !host.application.isPackaged };
    this.#appearance = new DesktopAppearance(
      host,
      () => this.window,
      (theme) => this.broadcast("desktop:theme", theme),
    );
    drafts.onTabListChange = () => this.#views?.publish();
  }

  /** Null while no window exists. */
  get views(): WorkspaceViews | null {
    return this.#views;
  }

  get window(): HostWindow | null {
    return this.#views?.window ?? null;
  }

  get theme(): Theme {
    return this.#appearance.theme;
  }

  get acceptsLaunches(): boolean {
    return (
      this.#closeState === "open" && !this.#actions.isQuitting() && !this.#actions.isResetting()
    );
  }

  // Opening

  /** Makes the window, if there is none; it shows once the shell page can draw. */
  async open(): Promise<void> {
    if (this.#views || !this.acceptsLaunches) return;
    const views = new WorkspaceViews({
      host: this.#host,
      appearance: this.#appearance,
      viewOptions: this.#viewOptions,
      drafts: this.#drafts,
      configure: (page) => this.#configurePage(page),
      onWorkspaceChange: () => this.#actions.onWorkspaceChange(),
      canOpenEditor: () => this.#actions.canOpenEditor(),
    });
    this.#views = views;
    this.#isWaitingForShell = true;
    const shell = views.shell.page;
    const removeListener = shell.on("documentReady", () => {
      removeListener();
      this.#isWaitingForShell = false;
      this.#actions.onWorkspaceChange();
      this.show();
    });
    views.window.on("closeRequested", (event) => {
      if (this.#actions.isQuitting()) return;
      event.cancel();
      this.#closeWhenSaved(views.window).catch((error) => reportError(this.#host, error));
    });
    views.window.on("closed", () => {
      this.#views = null;
      this.#closeState = "open";
      views.clear();
      shell.close();
    });
    this.#configurePage(shell);
    const shellLoaded = this.restoreShell();
    views.startEarly();
    await shellLoaded;
  }

  /** Opens the window if need be and brings it to the user. */
  async present(): Promise<HostWindow | null> {
    await this.open();
    this.show();
    return this.window;
  }

  show(): void {
    const { window } = this;
    if (!window || this.#isWaitingForShell || this.#closeState !== "open") return;
    if (window.isMinimised) window.restore();
    window.show();
  }

  async newTab(): Promise<void> {
    await this.openTab((views) => views.createDraft());
  }

  /** Opens a tab that `resolveTab` gives or makes; null when no tab can be opened now. */
  async openTab(
    resolveTab: (views: WorkspaceViews) => SessionTab | Promise<SessionTab>,
  ): Promise<SessionTab | null> {
    await this.open();
    const views = this.#views;
    if (!views || !this.#actions.canOpenEditor()) return null;
    const tab = resolveTab(views);
    this.show();
    await views.open(tab);
    return tab;
  }

  async openUrlInTab(url: string): Promise<void> {
    await this.openTab(() => this.#drafts.add(url));
  }

  // Closing and reloading

  /** Hides the window and saves all drafts; after that it may go, or `cancelClose` shows it again. */
  prepareClose(): Promise<void> {
    if (this.#closeState === "open") this.#closeState = "closing";
    this.#views?.dropSpare();
    return this.#flushDrafts();
  }

  cancelClose(): void {
    const wasHidden = this.#closeState === "hidden";
    this.#closeState = "open";
    if (wasHidden) this.window?.show();
    this.#actions.onWorkspaceChange();
  }

  /** Asks one tab's page, or all pages, for the newest draft; resolves when it is written. */
  checkpoint(tabId?: string): Promise<void> {
    if (tabId === undefined) return this.#checkpoints.requestAll();
    return this.#checkpoints.request(this.#views?.pageOf(tabId) ?? null);
  }

  /** Closes tabs, unless one of them has changes that are saved nowhere. */
  async requestClose(ids: readonly string[]): Promise<"needs-confirmation" | "done"> {
    await Promise.all(ids.map((id) => this.checkpoint(id)));
    if (ids.some((id) => this.#drafts.findTab(id)?.isDirty)) return "needs-confirmation";
    await this.#views?.close(ids);
    return "done";
  }

  /** Saves all drafts, then loads the shell page anew, which opens the tabs again. */
  async reload(): Promise<void> {
    const views = this.#views;
    if (!views || this.#isReloading || this.#actions.isResetting()) return;
    this.#isReloading = true;
    views.window.setEnabled(false);
    try {
      await this.#flushDrafts();
      if (this.#views !== views || this.#actions.isResetting()) return;
      this.#checkpoints.setReady(views.shell.page, false);
      views.clear();
      await this.restoreShell();
    } finally {
      this.#isReloading = false;
      if (!views.window.isDestroyed) views.window.setEnabled(true);
    }
  }

  async restoreShell(): Promise<void> {
    const page = this.#views?.shell.page;
    if (!page) return;
    try {
      await page.load(`${EDITOR_ORIGIN}/`);
    } catch (error) {
      const isReplaced = error instanceof LoadError && error.aborted;
      if (!page.isDestroyed && !isReplaced) reportError(this.#host, error);
    }
  }

  /** Empties the window before the account changes. */
  async clearEditor(): Promise<void> {
    const views = this.#views;
    if (!views) return;
    const { page } = views.shell;
    this.#checkpoints.setReady(page, false);
    views.clear();
    try {
      await page.load("about:blank");
    } catch (error) {
      if (!page.isDestroyed && !page.isCrashed) throw error;
    }
  }

  async #closeWhenSaved(window: HostWindow): Promise<void> {
    await this.prepareClose();
    if (!window.isDestroyed) window.destroy();
  }

  /** Closing, quitting and reloading at the same time share one flush. */
  #flushDrafts(): Promise<void> {
    this.#pendingFlush ??= this.#saveBeforeCloseOrReload().finally(() => {
      this.#pendingFlush = null;
    });
    return this.#pendingFlush;
  }

  async #saveBeforeCloseOrReload(): Promise<void> {
    try {
      await this.#actions.waitForFileWrites();
      if (this.#closeState === "closing" && this.window?.isVisible) {
        this.#closeState = "hidden";
        this.window.hide();
      }
      await this.checkpoint();
      await this.#drafts.waitForWrites();
    } catch (error) {
      this.cancelClose();
      throw error;
    }
  }

  // Speaking to the pages

  broadcast(channel: string, value: unknown): void {
    for (const page of this.#views?.pages ?? []) page.send(channel, value);
  }

  /** Does something to the active tab, or has its page do it. */
  runWorkspaceAction(action: WorkspaceAction): void {
    const page = this.#views?.active;
    const status = this.#views?.model.activeStatus;
    if (!page || this.#actions.isResetting()) return;
    if (action === "back" && !status?.canGoBack) return;
    if (action === "forward" && !status?.canGoForward) return;
    if (action !== "save" && action !== "save-as") page.focus();
    if (action === "back") page.goBack();
    else if (action === "forward") page.goForward();
    else page.send("desktop:workspace-action", action);
  }

  /** Undoes or redoes where the keyboard focus is. */
  editHistory(command: HistoryCommand): void {
    const { shell, active } = this.#views ?? {};
    if (shell?.page.hasFocus) shell.page[command]();
    else if (active?.hasFocus) active.send("desktop:edit-history", command);
  }

  /**
   * Follows a link: inside the application when it is one of its own, else in the system's program.
   * `fromPage` is the page with the link, null for one that came from outside the application.
   */
  async openLink(
    target: string,
    fromPage: HostPage | null,
    destination: "new-tab" | "current-tab" = "new-tab",
  ): Promise<void> {
    const editorUrl = getEditorUrl(target, this.#drafts.state.upstream);
    if (editorUrl === null) {
      if (isSafeOutsideLink(target, fromPage)) await this.#host.system.openAddress(target);
    } else if (fromPage && destination === "current-tab") {
      fromPage.send("desktop:navigate", editorUrl);
    } else {
      await this.openUrlInTab(editorUrl);
    }
  }

  /** Sets what a page may do by itself: it never leaves its address and opens no windows. */
  #configurePage(page: HostPage): void {
    const report = (error: unknown) => reportError(this.#host, error);
    const isShell = page === this.#views?.shell.page;
    page.on("navigationRequested", (event) => {
      event.cancel();
      this.openLink(event.address, page, "current-tab").catch(report);
    });
    page.on("windowRequested", (request) => {
      const { address, frameName } = request;
      if (isShell && address === "about:blank" && frameName === TOOLBAR_TOOLTIP_WINDOW) {
        request.allowTooltip({ height: Math.ceil(TOOLTIP_STRIP_HEIGHT * page.zoomFactor) });
      } else {
        this.openLink(address, page).catch(report);
      }
    });
    page.on("keyPressed", ({ key, composing }) => {
      if (key === "Escape" && !composing) this.#views?.dismissToolbarTooltip();
    });
    page.on("filesDropped", ({ paths }) => {
      for (const path of paths) this.#actions.openFile(path);
    });
    page.on("contextMenuRequested", (request) => {
      const { upstream } = this.#drafts.state;
      showContextMenu(this.#host, request, upstream, (url) => this.openUrlInTab(url));
    });
    page.on("destroyed", () => this.#checkpoints.setReady(page, false));
    page.on("processGone", () => {
      this.#checkpoints.setReady(page, false);
      const sender = this.#views?.identify(page);
      // Nobody misses it.
      if (sender?.role === "spare") return sender.views.dropSpare();
      if (sender?.role === "workspace") {
        sender.views.discard(sender.tab);
        sender.views.publish();
      }
      this.#recoverEditor().catch(report);
    });
  }

  /** Asks once, however many pages crashed, whether to reload. */
  async #recoverEditor(): Promise<void> {
    const { window } = this;
    if (this.#isRecovering || !window || window.isDestroyed || !this.acceptsLaunches) return;
    this.#isRecovering = true;
    try {
      if (await confirmRendererReload(this.#host, window)) await this.reload();
    } finally {
      this.#isRecovering = false;
    }
  }
}

/** Pages may also lead to unencrypted sites and mail programs; links from outside may not. */
function isSafeOutsideLink(target: string, fromPage: HostPage | null): boolean {
  if (!URL.canParse(target)) return false;
  const { protocol, username, password } = new URL(target);
  const allowed = fromPage ? ["https:", "http:", "mailto:"] : ["https:"];
  return allowed.includes(protocol) && !username && !password;
}
