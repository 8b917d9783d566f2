import type { DesktopHost, HostPage, HostView, HostWindow } from "@sievelab/desktop-host";
import type { HistoryCommand, Theme, WorkspaceAction } from "@sievelab/schemas";
import { getEditorUrl } from "@sievelab/shared";
import { reportError } from "../crash-reports/report-error.ts";
import type { DraftCheckpoints } from "../session/draft-checkpoints.ts";
import type { SessionTab } from "../session/session-records.ts";
import type { SessionStore } from "../session/session-store.ts";
import { DesktopAppearance } from "./desktop-appearance.ts";
import { confirmLoss } from "./dialogs.ts";
import { isSafeOutsideLink } from "./outside-links.ts";
import { applyPageRules } from "./page-rules.ts";
import { WindowClosing } from "./window-closing.ts";
import { WindowLoading } from "./window-loading.ts";
import { WorkspaceViews } from "./workspace-views.ts";

/** What the window needs from the rest of the shell. */
export interface WorkspaceWindowActions {
  /** Resolves when no workspace file is being written. */
  waitForFileWrites: () => Promise<void>;
  isQuitting: () => boolean;
  /** The account is being changed. */
  isResetting: () => boolean;
  canOpenEditor: () => boolean;
  /** Something else than a new tab is about to open. */
  hasLaunches: () => boolean;
  openFile: (path: string) => void;
  /** Menus and waiting launches depend on what changed. */
  onWorkspaceChange: () => void;
}

export interface WorkspaceWindowOptions {
  host: DesktopHost;
  drafts: SessionStore;
  checkpoints: DraftCheckpoints;
  actions: WorkspaceWindowActions;
}

/**
 * The application's one main window over its whole life: it may close and open again. No way of
 * closing, quitting or reloading goes on before the drafts of all pages are on disk.
 */
export class WorkspaceWindow {
  readonly closing: WindowClosing;
  readonly loading: WindowLoading;
  readonly #host: DesktopHost;
  readonly #drafts: SessionStore;
  readonly #checkpoints: DraftCheckpoints;
  readonly #actions: WorkspaceWindowActions;
  readonly #appearance: DesktopAppearance;
  #views: WorkspaceViews | null = null;
  /** The window stays hidden until the shell page can draw. */
  #isWaitingForShell = false;

  constructor({ host, drafts, checkpoints, actions }: WorkspaceWindowOptions) {
    this.#host = host;
    this.#drafts = drafts;
    this.#checkpoints = checkpoints;
    this.#actions = actions;
    this.#appearance = new DesktopAppearance(
      host,
      () => this.window,
      (theme) => this.broadcast("desktop:theme", theme),
    );
    this.closing = new WindowClosing({
      host,
      getViews: () => this.#views,
      checkpoints,
      drafts,
      waitForFileWrites: actions.waitForFileWrites,
      onCancel: actions.onWorkspaceChange,
    });
    this.loading = new WindowLoading({
      host,
      getViews: () => this.#views,
      drafts,
      checkpoints,
      closing: this.closing,
      isResetting: actions.isResetting,
      hasLaunches: actions.hasLaunches,
    });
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
    return !this.closing.isClosing && !this.#actions.isQuitting() && !this.#actions.isResetting();
  }

  /** Makes the window, if there is none; it shows once the shell page can draw. */
  async open(): Promise<void> {
    if (this.#views || !this.acceptsLaunches) return;
    const views = new WorkspaceViews({
      host: this.#host,
      appearance: this.#appearance,
      drafts: this.#drafts,
      createView: (role, cloneOf) => this.#createView(role, cloneOf),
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
      this.closing.finish();
      views.clear();
      shell.close();
    });
    await this.loading.load(views);
  }

  /** Opens the window if need be and brings it to the user. */
  async present(): Promise<HostWindow | null> {
    await this.open();
    this.show();
    return this.window;
  }

  show(): void {
    const { window } = this;
    if (!window || this.#isWaitingForShell || this.closing.isClosing) return;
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
    await views.selection.open(tab);
    return tab;
  }

  /** Has a tab's page hand over its newest changes; nothing for a tab without a page. */
  saveDraft(id: string): Promise<void> {
    return this.#checkpoints.request(this.#views?.tabs.get(id)?.view.page ?? null);
  }

  /** Closes tabs, unless one of them has changes that are saved nowhere. */
  async requestClose(ids: readonly string[]): Promise<"needs-confirmation" | "done"> {
    const views = this.#views;
    try {
      await Promise.all(ids.map((id) => this.saveDraft(id)));
    } catch (error) {
      const isGivenUp = views && (await confirmLoss(this.#host, views.window, "close-tabs", error));
      if (isGivenUp) await views.close(ids);
      else views?.layers.returnFocus();
      return "done";
    }
    if (ids.some((id) => this.#drafts.findTab(id)?.isDirty)) return "needs-confirmation";
    await views?.close(ids);
    return "done";
  }

  /** Does something to the active tab, or has its page do it. */
  runWorkspaceAction(action: WorkspaceAction): void {
    const layers = this.#views?.layers;
    const page = layers?.shown?.view.page;
    const status = this.#views?.model.activeStatus;
    if (!page || this.#actions.isResetting()) return;
    if (action === "back" && !status?.canGoBack) return;
    if (action === "forward" && !status?.canGoForward) return;
    layers?.turnToTab();
    if (action === "back") page.goBack();
    else if (action === "forward") page.goForward();
    else page.send("desktop:workspace-action", action);
  }

  /** Tells every page something. */
  broadcast(channel: string, value: unknown): void {
    for (const page of this.#views?.pages ?? []) page.send(channel, value);
  }

  /** Undoes or redoes where the keyboard focus is. */
  editHistory(command: HistoryCommand): void {
    const shell = this.#views?.shell.page;
    const tab = this.#views?.layers.shown?.view.page;
    if (shell?.hasFocus) shell[command]();
    else if (tab?.hasFocus) tab.send("desktop:edit-history", command);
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
    if (editorUrl !== null && fromPage && destination === "current-tab") {
      return fromPage.send("desktop:navigate", editorUrl);
    }
    if (editorUrl === null && !isSafeOutsideLink(target, fromPage !== null)) return;
    // A page that was taken over could open tabs without end, or give away texts in addresses.
    if (fromPage && !(await fromPage.isInUse())) return;
    if (editorUrl === null) await this.#host.system.openAddress(target);
    else await this.#openUrlInTab(editorUrl);
  }

  async #openUrlInTab(url: string): Promise<void> {
    await this.openTab(() => this.#drafts.add(url));
  }

  async #closeWhenSaved(window: HostWindow): Promise<void> {
    if ((await this.closing.prepare("close-window")) && !window.isDestroyed) window.destroy();
  }

  #createView(role: "shell" | "tab", cloneOf?: HostPage): HostView {
    const host = this.#host;
    const view = host.createView({ developerTools: !host.application.isPackaged, cloneOf });
    const { page } = view;
    applyPageRules(page, role, {
      host,
      getUpstream: () => this.#drafts.state.upstream,
      openLink: (...link) => this.openLink(...link),
      openTab: (url) => this.#openUrlInTab(url),
      openFile: (path) => this.#actions.openFile(path),
      dismissTooltip: () => this.#views?.toolbarTooltip.dismiss(),
    });
    page.on("destroyed", () => this.#checkpoints.setReady(page, false));
    page.on("processGone", () => {
      this.#checkpoints.setReady(page, false);
      this.loading.recover(page).catch((error) => reportError(host, error));
    });
    return view;
  }
}
