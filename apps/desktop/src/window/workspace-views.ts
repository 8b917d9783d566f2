import { isDeepStrictEqual } from "node:util";
import type {
  DesktopHost,
  HostPage,
  HostView,
  HostWindow,
  Rectangle,
  TooltipWindow,
  ViewOptions,
} from "@sievelab/desktop-host";
import type {
  DesktopTabModel,
  ShellLayer,
  TabCommand,
  WorkspaceHandoff,
  WorkspaceStatus,
} from "@sievelab/schemas";
import { EDITOR_ORIGIN } from "@sievelab/shared";
import { createDeferred } from "../app/deferred.ts";
import { reportError } from "../crash-reports/report-error.ts";
import type { SessionTab } from "../session/session-records.ts";
import type { SessionStore } from "../session/session-store.ts";
import type { DesktopAppearance } from "./desktop-appearance.ts";
import type { SparePage } from "./spare-page.ts";
import { createActiveTabStatus, createTabEntry } from "./tab-model.ts";
import { type TabPage, TabPages } from "./tab-pages.ts";

/** The settings as the shell page published them; the shell only passes them on. */
export type PublishedSettings = Record<string, unknown>;

type Handoff = WorkspaceHandoff<PublishedSettings> | null;

/** A page of the window, as messages from it are told apart. */
export type DesktopSender =
  | { role: "shell"; views: WorkspaceViews }
  | { role: "workspace"; views: WorkspaceViews; tab: TabPage }
  | { role: "spare"; views: WorkspaceViews; spare: SparePage };

/**
 * One choice of a tab. Choosing takes several steps that wait; only the newest choice goes on
 * after a wait, an older one stops without a word.
 */
interface Selection {
  /** Null while the tab is still being made. */
  id: string | null;
}

export interface WorkspaceViewsOptions {
  host: DesktopHost;
  appearance: DesktopAppearance;
  viewOptions: ViewOptions;
  drafts: SessionStore;
  /** Sets the rules for the page of a new tab. */
  configure: (page: HostPage) => void;
  /** Menus and waiting launches depend on what changed. */
  onWorkspaceChange: () => void;
  /** False while the account changes. */
  canOpenEditor: () => boolean;
}

/**
 * What lies inside the window: the shell page, which draws the tab strip, and the pages of the tabs
 * that were opened. The session store owns the list of tabs; this class decides which is shown.
 */
export class WorkspaceViews {
  readonly window: HostWindow;
  readonly shell: HostView;
  readonly #options: WorkspaceViewsOptions;
  readonly #tabs: TabPages;
  #tooltip: TooltipWindow | null = null;
  #publishedModel: DesktopTabModel | null = null;
  #selected: TabPage | null = null;
  #selection: Selection | null = null;
  /** Resolves when the first tab is shown, or when there is nothing to wait for any more. */
  #firstEditor = createDeferred();
  #settings: PublishedSettings | null = null;
  #settingsKnown = createDeferred();
  #newTabUrl = `${EDITOR_ORIGIN}/`;
  /** The tab's page gets the focus when the shell page goes back beneath it. */
  #focusEditorOnDismiss = true;
  /** The height of the shell page's header, in device-independent pixels. */
  #header = 0;
  #layer: ShellLayer = "overlay";

  constructor(options: WorkspaceViewsOptions) {
    const { host, appearance, viewOptions, drafts, configure } = options;
    this.#options = options;
    this.window = appearance.createWindow();
    this.shell = host.createView(viewOptions);
    this.#tabs = new TabPages({
      host,
      window: this.window,
      viewOptions,
      drafts,
      configure,
      onNavigated: (tab) => {
        if (tab === this.#selected) this.publish();
      },
      onReloaded: (tab) => this.#replaceReloaded(tab),
    });
    this.window.addView(this.shell, "top");
    this.shell.page.on("navigated", () => this.dismissToolbarTooltip());
    this.shell.page.on("tooltipOpened", (tooltip) => this.#showTooltip(tooltip));
    this.window.on("moved", () => this.dismissToolbarTooltip());
    this.window.on("resized", () => this.#layout());
    this.#layout();
  }

  /** The page of the selected tab. */
  get active(): HostPage | null {
    return this.#selected?.view.page ?? null;
  }

  get activeWorkspace(): WorkspaceStatus | null {
    return this.#selected?.status ?? null;
  }

  get hasMultipleTabs(): boolean {
    return this.#options.drafts.state.tabs.length > 1;
  }

  /** Tabs need the settings, and a question of the shell page must not get a new tab over it. */
  get acceptsLaunches(): boolean {
    return this.#settings !== null && this.#layer !== "modal";
  }

  get layer(): ShellLayer {
    return this.#layer;
  }

  /** The page that the user sees in front. */
  get foreground(): HostPage {
    return this.#isShellInFront ? this.shell.page : (this.active ?? this.shell.page);
  }

  /** The shell page, the pages of all tabs, and the one that waits for a tab. */
  get pages(): HostPage[] {
    const { all, spare } = this.#tabs;
    return [this.shell.page, ...[...all, ...(spare ? [spare] : [])].map(({ view }) => view.page)];
  }

  get model(): DesktopTabModel {
    const { tabs } = this.#options.drafts.state;
    const { active, activeWorkspace } = this;
    return {
      tabs: tabs.map((tab) => {
        const status = this.#tabs.get(tab.id)?.status ?? null;
        return createTabEntry(tab, status, this.#selection?.id === tab.id);
      }),
      activeId: this.#selected?.id ?? null,
      activeStatus:
        active && activeWorkspace ? createActiveTabStatus(active, activeWorkspace) : null,
    };
  }

  get #isShellInFront(): boolean {
    return this.#layer !== "workspace";
  }

  /** Tells which page this is; null for every page that is not of this window. */
  identify(page: HostPage): DesktopSender | null {
    if (page === this.shell.page) return { role: "shell", views: this };
    const { all, spare } = this.#tabs;
    if (page === spare?.view.page) return { role: "spare", views: this, spare };
    const tab = all.find(({ view }) => view.page === page);
    return tab ? { role: "workspace", views: this, tab } : null;
  }

  pageOf(id: string): HostPage | null {
    return this.#tabs.get(id)?.view.page ?? null;
  }

  getImportFileUrl(id: string): string | null {
    return this.#tabs.get(id)?.importFile?.fileUrl ?? null;
  }

  dismissToolbarTooltip(): void {
    this.#tooltip?.close();
  }

  /** Resolves when a tab is shown: the one of the last time, or a new one. */
  start(): Promise<void> {
    if (!this.#selection && !this.#selected) void this.#restore(this.#beginSelection());
    return this.#firstEditor.promise;
  }

  /** Loads the tab of the last time already while the shell page, which will ask for it, loads too. */
  startEarly(): void {
    if (this.#options.drafts.state.tabs.length) void this.start();
  }

  /** Shows a tab that the user chose in the tab strip. */
  async select(id: string): Promise<void> {
    const requested = this.#selection ? this.#selection.id : this.#selected?.id;
    if (id !== requested) return this.open(this.#options.drafts.requireTab(id));
    if (this.#selection) this.foreground.focus();
  }

  /** Shows the next or the previous tab; after the last one comes the first. */
  async selectAdjacentTab(offset: 1 | -1): Promise<void> {
    const { tabs } = this.#options.drafts.state;
    const current = this.#selection ? this.#selection.id : this.#selected?.id;
    const index = tabs.findIndex((tab) => tab.id === current);
    if (index < 0 || tabs.length < 2) return;
    await this.open(tabs.at((index + offset) % tabs.length)!);
  }

  /** Shows a tab, which may still be in the making; makes and starts its page when it has none. */
  async open(tab: SessionTab | Promise<SessionTab>): Promise<void> {
    const selection = this.#beginSelection();
    try {
      await this.#load(tab, selection);
    } catch (error) {
      if (this.#selection === selection) {
        if (this.#selected) this.#endSelection();
        else void this.#restore(selection);
      }
      throw error;
    }
  }

  /** Adds a tab at the place where the user wants new ones. */
  createDraft(): Promise<SessionTab> {
    return this.#options.drafts.add(this.#newTabUrl);
  }

  /** Closes tabs for good, with their drafts. */
  async close(ids: readonly string[]): Promise<void> {
    if (!ids.length) return;
    const { page } = this.shell;
    const shellDocument = page.documentId;
    await this.#options.drafts.remove(ids);
    if (this.#selection?.id && ids.includes(this.#selection.id)) this.#selection = null;
    for (const id of ids) {
      const tab = this.#tabs.get(id);
      if (tab) this.discard(tab);
    }
    const isSameShell = !page.isDestroyed && page.documentId === shellDocument;
    if (isSameShell && this.#options.canOpenEditor() && !this.#selected && !this.#selection) {
      await this.#restore(this.#beginSelection());
    } else {
      this.publish();
    }
  }

  /** Ends a tab's page; the tab stays, and gets a new page from its last draft when selected. */
  discard(tab: TabPage): void {
    if (this.#selected === tab) this.#selected = null;
    this.#tabs.discard(tab);
  }

  /** Ends the page that waits for a tab; another one comes after the next tab was shown. */
  dropSpare(): void {
    this.#tabs.dropSpare();
  }

  /** Ends all pages of tabs, because the shell page loads anew or the window has closed. */
  clear(): void {
    this.#selected = null;
    this.#selection = null;
    this.#settings = null;
    this.#settingsKnown = createDeferred();
    this.#firstEditor.resolve();
    this.#firstEditor = createDeferred();
    this.dropSpare();
    for (const tab of this.#tabs.all) this.discard(tab);
    // The next document of the shell page knows nothing of what was sent to this one.
    this.#publishedModel = null;
    this.#layer = "overlay";
    this.#options.onWorkspaceChange();
  }

  /** Hides the tabs while the account changes. */
  lock(): void {
    this.dropSpare();
    this.#selected?.view.setVisible(false);
    this.#selected = null;
    this.#selection = null;
    this.#firstEditor.resolve();
    this.setShellLayout(this.#header, "overlay");
    this.publish();
  }

  /** Gives a tab's page what it starts with, once; the page may have to wait for the settings. */
  take(tab: TabPage): Handoff | Promise<Handoff> {
    const give = () => this.#tabs.take(tab, this.#settings ?? {});
    return this.#settings ? give() : this.#settingsKnown.promise.then(give);
  }

  /** A tab's page reports that it has drawn, or that it cannot start. */
  started(tab: TabPage, success: boolean): void {
    this.#tabs.reportStart(tab, success);
  }

  /** Sends the tab model to the shell page, if it changed. */
  publish(): void {
    const { model } = this;
    const before = this.#publishedModel;
    if (this.window.isDestroyed || isDeepStrictEqual(model, before)) return;
    this.#publishedModel = model;
    this.shell.page.send("desktop:tabs", model);
    if (model.activeId !== before?.activeId || model.tabs.length !== before.tabs.length) {
      this.#options.onWorkspaceChange();
    }
  }

  updateWorkspace(tab: TabPage, status: WorkspaceStatus): void {
    tab.status = status;
    if (tab === this.#selected) this.#options.onWorkspaceChange();
    this.publish();
  }

  updatePreferences(settings: PublishedSettings, newTabUrl: string): void {
    const isFirst = this.#settings === null;
    this.#options.appearance.applyPreference(settings.theme);
    this.#settings = settings;
    this.#newTabUrl = newTabUrl;
    this.#settingsKnown.resolve();
    if (isFirst) this.#options.onWorkspaceChange();
    for (const { initial, view } of this.#tabs.all) {
      // A page that has not started yet finds the settings in its hand-off.
      if (!initial) view.page.send("desktop:preferences", settings);
    }
  }

  /** Has the tab strip rename or close the active tab. */
  requestTabCommand(command: TabCommand): void {
    if (!this.#isShellInFront) this.#focusEditorOnDismiss = this.active?.hasFocus ?? false;
    this.shell.page.send("desktop:tab-command", command);
  }

  /** Takes the height of the shell page's header and whether the page must cover the tabs. */
  setShellLayout(height: number, layer: ShellLayer): void {
    if (height !== this.#header) {
      this.#header = height;
      this.#options.appearance.setTitleBarHeight(this.window, height);
      this.#layout();
    }
    if (layer === this.#layer) return;
    const wasInFront = this.#isShellInFront;
    this.#layer = layer;
    this.#options.onWorkspaceChange();
    if (this.#isShellInFront === wasInFront) return;
    if (this.#isShellInFront) {
      this.window.addView(this.shell, "top");
      this.shell.page.focus();
    } else {
      this.window.addView(this.shell, "bottom");
      (this.#focusEditorOnDismiss ? this.foreground : this.shell.page).focus();
      this.#focusEditorOnDismiss = false;
    }
  }

  #beginSelection(): Selection {
    this.#selection = { id: null };
    return this.#selection;
  }

  #endSelection(): void {
    this.#selection = null;
    this.publish();
  }

  async #load(target: SessionTab | Promise<SessionTab>, selection: Selection): Promise<void> {
    const isCurrent = () => this.#selection === selection;
    if (target instanceof Promise) this.#showProgress();
    const tab = await target;
    if (!isCurrent()) return;
    selection.id = tab.id;
    const present = this.#tabs.get(tab.id);
    const startup = present
      ? present.startup?.promise
      : this.#tabs.open(tab, () => this.#workspaceBounds, isCurrent);
    if (startup) {
      this.#showProgress();
      try {
        await startup;
      } catch (error) {
        if (isCurrent()) throw error;
      }
      if (!isCurrent()) return;
    }
    this.#selection = null;
    this.#show(tab.id);
    this.publish();
    this.#firstEditor.resolve();
    this.#tabs.prepareSpare(() => this.#newTabUrl);
    await this.#options.drafts.select(tab.id);
  }

  /** The tab strip marks the tab as loading meanwhile. */
  #showProgress(): void {
    this.foreground.focus();
    this.publish();
  }

  /** Shows the tab that was active last, or a new one when that cannot be had. */
  async #restore(selection: Selection): Promise<void> {
    const { host, drafts } = this.#options;
    // An earlier selection may have a tab on its way into the session.
    await drafts.waitForWrites();
    if (this.#selection !== selection) return;
    const { activeId, tabs } = drafts.state;
    const saved = tabs.find((tab) => tab.id === activeId);
    if (saved && saved.id !== selection.id) {
      try {
        await this.#load(saved, selection);
        return;
      } catch (error) {
        reportError(host, error);
      }
      if (this.#selection !== selection) return;
    }
    try {
      selection.id = null;
      await this.#load(this.createDraft(), selection);
    } catch (error) {
      if (this.#selection !== selection) return;
      this.#endSelection();
      this.#firstEditor.resolve();
      reportError(host, error);
    }
  }

  #show(id: string): void {
    const tab = this.#tabs.get(id);
    if (!tab) return;
    const previous = this.#selected;
    this.#selected = tab;
    if (tab !== previous) {
      this.window.addView(tab.view, "top");
      tab.view.setVisible(true);
      previous?.view.setVisible(false);
      if (this.#isShellInFront) {
        this.window.addView(this.shell, "top");
        if (!previous) this.#focusEditorOnDismiss = true;
      }
    }
    if (!this.#isShellInFront) tab.view.page.focus();
  }

  /**
   * A page that loads once more has lost its workspace and took its hand-off already. It would
   * start empty and put that in place of the tab's draft, so a new page takes over from the draft.
   */
  #replaceReloaded(tab: TabPage): void {
    const wasShown = this.#selected === tab;
    this.discard(tab);
    if (wasShown && !this.#selection) void this.#restore(this.#beginSelection());
    else this.publish();
  }

  get #workspaceBounds(): Rectangle {
    const { width, height } = this.window.contentSize;
    return { x: 0, y: this.#header, width, height: Math.max(0, height - this.#header) };
  }

  #layout(): void {
    this.dismissToolbarTooltip();
    this.shell.setBounds({ x: 0, y: 0, ...this.window.contentSize });
    for (const { view } of this.#tabs.all) view.setBounds(this.#workspaceBounds);
  }

  #showTooltip(tooltip: TooltipWindow): void {
    this.#tooltip = tooltip;
    tooltip.on("closed", () => {
      if (this.#tooltip === tooltip) this.#tooltip = null;
    });
    tooltip.setZoomFactor(this.shell.page.zoomFactor);
    tooltip.show();
  }
}
