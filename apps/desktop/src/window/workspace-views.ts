import { isDeepStrictEqual } from "node:util";
import type { DesktopHost, HostPage, HostView, HostWindow } from "@sievelab/desktop-host";
import type {
  DesktopTabModel,
  ShellLayer,
  TabCommand,
  WorkspaceHandoff,
  WorkspaceStatus,
} from "@sievelab/schemas";
import type { SessionTab } from "../session/session-records.ts";
import type { SessionStore } from "../session/session-store.ts";
import type { DesktopAppearance } from "./desktop-appearance.ts";
import { PublishedSettings } from "./published-settings.ts";
import type { SparePage } from "./spare-page.ts";
import { createActiveTabStatus, createTabEntry } from "./tab-model.ts";
import { type TabPage, TabPages } from "./tab-pages.ts";
import { TabSelection } from "./tab-selection.ts";
import { ToolbarTooltip } from "./toolbar-tooltip.ts";
import { WindowLayers } from "./window-layers.ts";

/** A page of the window, as messages from it are told apart. */
export type DesktopSender =
  | { role: "shell"; views: WorkspaceViews }
  | { role: "workspace"; views: WorkspaceViews; tab: TabPage }
  | { role: "spare"; views: WorkspaceViews; spare: SparePage };

/** Makes a view whose page keeps to the rules; one like another page shares what that has loaded. */
type CreateView = (role: "shell" | "tab", cloneOf?: HostPage) => HostView;

export interface WorkspaceViewsOptions {
  host: DesktopHost;
  appearance: DesktopAppearance;
  drafts: SessionStore;
  createView: CreateView;
  /** Menus and waiting launches depend on what changed. */
  onWorkspaceChange: () => void;
  /** False while the account changes. */
  canOpenEditor: () => boolean;
}

/**
 * What lies inside the window: the shell page, which draws the tab strip, and the pages of the tabs
 * that were opened. The session store owns the list of tabs.
 */
export class WorkspaceViews {
  readonly window: HostWindow;
  readonly shell: HostView;
  readonly tabs: TabPages;
  readonly layers: WindowLayers;
  readonly selection: TabSelection;
  readonly toolbarTooltip: ToolbarTooltip;
  readonly #options: WorkspaceViewsOptions;
  readonly #settings = new PublishedSettings();
  /** What the shell page knows of the tabs. */
  #publishedModel: DesktopTabModel | null = null;

  constructor(options: WorkspaceViewsOptions) {
    const { host, appearance, drafts, createView, onWorkspaceChange } = options;
    this.#options = options;
    this.window = appearance.createWindow();
    this.shell = createView("shell");
    this.tabs = new TabPages({
      host,
      window: this.window,
      drafts,
      createView: (cloneOf) => createView("tab", cloneOf),
      onNavigated: (tab) => {
        if (tab === this.layers.shown) this.publish();
      },
      onReloaded: (tab) => this.#replaceReloaded(tab),
    });
    const isTabAwaited = () => !this.selection.isSettled;
    this.layers = new WindowLayers(this.window, this.shell, isTabAwaited, onWorkspaceChange);
    this.selection = new TabSelection({
      host,
      drafts,
      tabs: this.tabs,
      layers: this.layers,
      getNewTabUrl: () => this.#settings.newTabUrl,
      finishKeys: () => this.window.finishKeys(this.shell.page),
      onChange: () => this.publish(),
    });
    this.toolbarTooltip = new ToolbarTooltip(this.window, this.shell.page);
    this.window.on("resized", () => this.#layout());
    this.#layout();
  }

  get hasMultipleTabs(): boolean {
    return this.#options.drafts.state.tabs.length > 1;
  }

  /** Tabs need the settings, and a question of the shell page must not get a new tab over it. */
  get acceptsLaunches(): boolean {
    return this.#settings.areKnown && this.layers.layer !== "modal";
  }

  /** The shell page, the pages of all tabs, and the one that waits for a tab. */
  get pages(): HostPage[] {
    const { all, spare } = this.tabs;
    return [this.shell.page, ...[...all, ...(spare ? [spare] : [])].map(({ view }) => view.page)];
  }

  get model(): DesktopTabModel {
    const { shown } = this.layers;
    return {
      tabs: this.#options.drafts.state.tabs.map((tab) => {
        const status = this.tabs.get(tab.id)?.status ?? null;
        return createTabEntry(tab, status, this.selection.openingId === tab.id);
      }),
      activeId: shown && (this.selection.currentId ?? shown.id),
      activeStatus: shown?.status ? createActiveTabStatus(shown.view.page, shown.status) : null,
    };
  }

  /** Tells which page this is; null for every page that is not of this window. */
  identify(page: HostPage): DesktopSender | null {
    if (page === this.shell.page) return { role: "shell", views: this };
    const { all, spare } = this.tabs;
    if (page === spare?.view.page) return { role: "spare", views: this, spare };
    const tab = all.find(({ view }) => view.page === page);
    return tab ? { role: "workspace", views: this, tab } : null;
  }

  /** Adds a tab at the place where the user wants new ones. */
  createDraft(): Promise<SessionTab> {
    return this.#options.drafts.add(this.#settings.newTabUrl);
  }

  /** Closes tabs for good, with their drafts. */
  async close(ids: readonly string[]): Promise<void> {
    if (!ids.length) return;
    const { page } = this.shell;
    const shellDocument = page.documentId;
    await this.#options.drafts.remove(ids);
    this.selection.giveUp(ids);
    for (const id of ids) {
      const tab = this.tabs.get(id);
      if (tab) this.tabs.discard(tab);
    }
    const isSameShell = !page.isDestroyed && page.documentId === shellDocument;
    if (isSameShell && this.#options.canOpenEditor() && this.selection.isEmpty) {
      await this.selection.restore();
    } else {
      this.publish();
      this.layers.returnFocus();
    }
  }

  /** Ends all pages of tabs, because the shell page loads anew or the window has closed. */
  clear(): void {
    this.selection.reset();
    this.#settings.forget();
    this.tabs.dropSpare();
    for (const tab of this.tabs.all) this.tabs.discard(tab);
    // The next document of the shell page knows nothing of what was sent to this one.
    this.#publishedModel = null;
    this.layers.reset();
    this.#options.onWorkspaceChange();
  }

  /** Hides the tabs while the account changes. */
  lock(): void {
    this.tabs.dropSpare();
    this.layers.hideTab();
    this.selection.reset();
    this.layers.setLayer("loading");
    this.publish();
  }

  /** Gives a tab's page what it starts with, once; the page may have to wait for the settings. */
  async take(tab: TabPage): Promise<WorkspaceHandoff<Record<string, unknown>> | null> {
    return this.tabs.take(tab, await this.#settings.get());
  }

  /** Sends the tab model to the shell page, if it changed. */
  publish(): void {
    if (this.window.isDestroyed) return;
    const { model } = this;
    if (!isDeepStrictEqual(model, this.#publishedModel)) {
      this.#publishedModel = model;
      this.shell.page.send("desktop:tabs", model);
    }
    // The menus follow what the tab in view can do, which the model doesn't say.
    this.#options.onWorkspaceChange();
  }

  updateWorkspace(tab: TabPage, status: WorkspaceStatus): void {
    tab.status = status;
    this.publish();
  }

  updatePreferences(settings: Record<string, unknown>, newTabUrl: string): void {
    const isFirst = !this.#settings.areKnown;
    this.#options.appearance.applyPreference(settings.theme);
    this.#settings.newTabUrl = newTabUrl;
    this.#settings.set(settings);
    if (isFirst) this.#options.onWorkspaceChange();
    for (const { initial, view } of this.tabs.all) {
      // A page that has not started yet finds the settings in its hand-off.
      if (!initial) view.page.send("desktop:preferences", settings);
    }
  }

  /** Has the tab strip rename or close the active tab. */
  async requestTabCommand(command: TabCommand): Promise<void> {
    this.layers.awaitQuestion();
    if (this.selection.made) await this.selection.made;
    this.shell.page.send("desktop:tab-command", command);
  }

  /** Takes the height of the shell page's header and whether the page must cover the tabs. */
  setShellLayout(height: number, layer: ShellLayer): void {
    if (height !== this.layers.headerHeight) {
      this.layers.headerHeight = height;
      this.#options.appearance.setTitleBarHeight(this.window, height);
      this.#layout();
    }
    this.layers.setLayer(layer);
  }

  /**
   * A page that loads once more has lost its workspace and took its hand-off already. It would
   * start empty and put that in place of the tab's draft, so a new page takes over from the draft.
   */
  #replaceReloaded(tab: TabPage): void {
    const wasShown = this.layers.shown === tab;
    this.tabs.discard(tab);
    if (wasShown && this.selection.isEmpty) void this.selection.restore();
    else this.publish();
  }

  #layout(): void {
    this.toolbarTooltip.dismiss();
    this.shell.setBounds({ x: 0, y: 0, ...this.window.contentSize });
    for (const { view } of this.tabs.all) view.setBounds(this.layers.tabBounds);
  }
}
