import {
  type DesktopHost,
  type HostPage,
  type HostView,
  type HostWindow,
  LoadError,
  type Rectangle,
} from "@sievelab/desktop-host";
import type { TabRestoreState, WorkspaceHandoff, WorkspaceStatus } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { createDeferred, type Deferred } from "../app/deferred.ts";
import { reportError } from "../crash-reports/report-error.ts";
import { explainUnopenedFile } from "../files/file-errors.ts";
import { type FileImport, openFileImport } from "../network/file-import.ts";
import type { SessionTab } from "../session/session-records.ts";
import type { SessionStore } from "../session/session-store.ts";
import { SparePage } from "./spare-page.ts";

/** A tab that was opened, with the page that it got. */
export interface TabPage {
  readonly id: string;
  readonly view: HostView;
  /** What the page is to start with; null once the page took it. */
  initial: TabRestoreState | null;
  readonly importFile: FileImport | null;
  /** Settles when the page has started; null from then on. */
  startup: Deferred | null;
  status: WorkspaceStatus | null;
}

export interface TabPagesOptions {
  host: DesktopHost;
  window: HostWindow;
  drafts: SessionStore;
  /** Makes a view whose page keeps to the rules and shares what another one has loaded. */
  createView: (cloneOf?: HostPage) => HostView;
  /** A started page shows another address of its own document. */
  onNavigated: (tab: TabPage) => void;
  /** A started page loaded anew, and so lost its workspace. */
  onReloaded: (tab: TabPage) => void;
}

/** How long after a tab was shown the next page is made ready, in milliseconds: the shown one comes first. */
const SPARE_DELAY = 1500;

/** Makes the pages of tabs, hands each what it starts with, and ends them. */
export class TabPages {
  readonly #options: TabPagesOptions;
  readonly #byId = new Map<string, TabPage>();
  #spare: SparePage | null = null;
  #sparing: NodeJS.Timeout | undefined;

  constructor(options: TabPagesOptions) {
    this.#options = options;
  }

  get all(): TabPage[] {
    return [...this.#byId.values()];
  }

  get(id: string): TabPage | undefined {
    return this.#byId.get(id);
  }

  /** The page that waits for a tab. */
  get spare(): SparePage | null {
    return this.#spare;
  }

  /** Soon has a page ready for the next tab at an address. */
  prepareSpare(getUrl: () => string): void {
    clearTimeout(this.#sparing);
    this.#sparing = setTimeout(() => {
      const url = getUrl();
      if (this.#options.window.isDestroyed || this.#spare?.url === url) return;
      this.dropSpare();
      const view = this.#createView();
      view.setVisible(false);
      this.#spare = new SparePage(view, url);
    }, SPARE_DELAY).unref();
  }

  dropSpare(): void {
    clearTimeout(this.#sparing);
    const spare = this.#spare;
    const { window } = this.#options;
    this.#spare = null;
    if (!spare) return;
    if (!window.isDestroyed) window.removeView(spare.view);
    spare.end();
  }

  /**
   * Makes the page of a tab, beneath the others, and resolves when it has started. Nothing is made
   * when the tab is no longer wanted once its draft is read.
   */
  async open(tab: SessionTab, bounds: () => Rectangle, isWanted: () => boolean): Promise<void> {
    const { window, drafts } = this.#options;
    const [initial, importFile] = await Promise.all([drafts.loadTab(tab), this.#openImport(tab)]);
    if (!isWanted()) return;
    const spare = this.#takeSpare(tab.url);
    const view = spare?.view ?? this.#createView();
    const startup = createDeferred();
    const entry: TabPage = { id: tab.id, view, initial, importFile, startup, status: null };
    this.#byId.set(tab.id, entry);
    view.setBounds(bounds());
    // Not hidden: the browser would hold its timers and frames back, and it could not draw ahead.
    view.setVisible(true);
    window.addView(view, "bottom");
    void this.#follow(entry, spare?.loaded ?? view.page.load(tab.url));
    spare?.assign(entry);
    await startup.promise;
    if (!isWanted()) view.setVisible(false);
  }

  /** Gives a page what it starts with, once. */
  take<Settings>(tab: TabPage, preferences: Settings): WorkspaceHandoff<Settings> | null {
    const { initial, importFile } = tab;
    if (!initial) return null;
    tab.initial = null;
    return {
      workspaceId: tab.id,
      tab: initial,
      preferences,
      fileImport: importFile?.metadata ?? null,
    };
  }

  /** A page reports that it has drawn, or that it cannot start. */
  reportStart(tab: TabPage, success: boolean): void {
    if (!tab.startup) return;
    if (success) {
      tab.startup.resolve();
      tab.startup = null;
    } else {
      this.discard(tab);
    }
  }

  /** Ends a tab's page; the tab stays, and gets a new page from its last draft when selected. */
  discard(tab: TabPage): void {
    const { window } = this.#options;
    if (this.#byId.get(tab.id) === tab) this.#byId.delete(tab.id);
    tab.startup?.reject(new Error(t("The workspace did not finish opening.")));
    tab.startup = null;
    if (!window.isDestroyed) window.removeView(tab.view);
    tab.view.page.close();
  }

  async #openImport({ id, importPath }: SessionTab): Promise<FileImport | null> {
    if (!importPath) return null;
    const { host } = this.#options;
    try {
      return await openFileImport(host.sessions.default, importPath, id);
    } catch (error) {
      reportError(host, new Error(explainUnopenedFile(importPath, error), { cause: error }));
      return null;
    }
  }

  #createView(): HostView {
    const { window, createView } = this.#options;
    const view = createView(this.all[0]?.view.page);
    const { page } = view;
    window.addView(view, "bottom");
    page.on("rightButtonPressed", () => {
      if (!page.hasFocus) page.focus();
    });
    return view;
  }

  #takeSpare(url: string): SparePage | null {
    const spare = this.#spare;
    if (spare?.url !== url || spare.view.page.isDestroyed) return null;
    this.#spare = null;
    return spare;
  }

  async #follow(tab: TabPage, loaded: Promise<void>): Promise<void> {
    const { page } = tab.view;
    try {
      await loaded;
    } catch (error) {
      const isClosed = error instanceof LoadError && error.aborted;
      if (!isClosed) console.warn("The page of a tab could not be loaded.", error);
      this.reportStart(tab, false);
      return;
    }
    if (page.isDestroyed) return;
    // "Back" must never lead before the tab's first page.
    page.clearHistory();
    const { onNavigated, onReloaded } = this.#options;
    onNavigated(tab);
    page.on("navigated", ({ withinDocument }) => (withinDocument ? onNavigated : onReloaded)(tab));
  }
}
