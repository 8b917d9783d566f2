import type { DesktopHost } from "@sievelab/desktop-host";
import { createDeferred } from "../app/deferred.ts";
import { reportError } from "../crash-reports/report-error.ts";
import type { SessionTab } from "../session/session-records.ts";
import type { SessionStore } from "../session/session-store.ts";
import type { TabPages } from "./tab-pages.ts";
import type { WindowLayers } from "./window-layers.ts";

/**
 * One choice of a tab. Choosing takes several steps that wait; only the newest choice goes on
 * after a wait, an older one stops without a word.
 */
interface Choice {
  /** Null while the tab is still being made. */
  id: string | null;
}

export interface TabSelectionOptions {
  host: DesktopHost;
  drafts: SessionStore;
  tabs: TabPages;
  layers: WindowLayers;
  /** Where the user wants new tabs. */
  getNewTabUrl: () => string;
  /** Resolves when the tab in view, or the one on its way, has what was typed for it. */
  finishKeys: () => Promise<void>;
  /** Another tab is chosen or shown. */
  onChange: () => void;
}

/** Decides which tab is in view: the one that the user chose, that of the last time, or a new one. */
export class TabSelection {
  readonly #options: TabSelectionOptions;
  /** The newest tab while it is being made. */
  #making: Promise<unknown> | null = null;
  /** The tab that the user clicked while keys for the one before are still on their way. */
  #clickedId: string | null = null;
  /** The choice that is not in view yet. */
  #choice: Choice | null = null;
  /** Resolves when the first tab is shown, or when there is nothing to wait for any more. */
  #firstShown = createDeferred();

  constructor(options: TabSelectionOptions) {
    this.#options = options;
  }

  /** The tab that is on its way into view. */
  get openingId(): string | null {
    return this.#choice?.id ?? null;
  }

  /** No tab is on its way. */
  get isSettled(): boolean {
    return this.#choice === null;
  }

  /** No tab is in view, and none on its way. */
  get isEmpty(): boolean {
    return !this.#choice && !this.#options.layers.shown;
  }

  /** Resolves when a tab is shown: the one of the last time, or a new one. */
  start(): Promise<void> {
    if (this.isEmpty) void this.restore();
    return this.#firstShown.promise;
  }

  /** Shows a tab that the user chose in the tab strip, once the one before has what was typed for it. */
  async select(id: string): Promise<void> {
    const { drafts, layers, finishKeys, onChange } = this.#options;
    this.#clickedId = drafts.requireTab(id).id;
    onChange();
    await finishKeys();
    if (this.#clickedId !== id) return;
    this.#clickedId = null;
    if (id !== this.currentId) return this.open(drafts.requireTab(id));
    // The click took the focus.
    layers.returnFocus();
  }

  /** Shows the next or the previous tab; after the last one comes the first. */
  async selectAdjacent(offset: 1 | -1): Promise<void> {
    await this.made;
    const { tabs } = this.#options.drafts.state;
    const index = tabs.findIndex((tab) => tab.id === this.currentId);
    if (index < 0 || tabs.length < 2) return;
    await this.open(tabs.at((index + offset) % tabs.length)!);
  }

  /** Resolves when the chosen tab is one of the session's; null when it is. */
  get made(): Promise<unknown> | null {
    return this.#making;
  }

  /** Shows a tab, which may still be in the making; makes and starts its page when it has none. */
  async open(tab: SessionTab | Promise<SessionTab>): Promise<void> {
    const isNew = tab instanceof Promise;
    const choice = this.#beginChoice(isNew ? null : tab.id);
    if (isNew) this.#awaitNew(tab);
    try {
      await this.#load(tab, choice);
    } catch (error) {
      if (this.#choice === choice) {
        if (this.#options.layers.shown) this.#endChoice();
        else void this.#restore(choice);
      }
      throw error;
    }
  }

  /** Shows the tab that was active last, or a new one when that cannot be had. */
  restore(): Promise<void> {
    return this.#restore(this.#beginChoice());
  }

  /** Gives up the tab on its way when it is one of these. */
  giveUp(ids: readonly string[]): void {
    if (this.#clickedId && ids.includes(this.#clickedId)) this.#clickedId = null;
    if (this.#choice?.id && ids.includes(this.#choice.id)) this.#endChoice();
  }

  /** Gives up the tab on its way, and whoever waits for the first one need not wait any more. */
  reset(): void {
    this.#clickedId = null;
    this.#choice = null;
    this.#options.layers.returnFocus();
    this.#firstShown.resolve();
    this.#firstShown = createDeferred();
  }

  /** The tab that the user chose last, whether it is in view yet or not. */
  get currentId(): string | null {
    const { shown } = this.#options.layers;
    return this.#clickedId ?? (this.#choice ? this.#choice.id : (shown?.id ?? null));
  }

  #beginChoice(id: string | null = null): Choice {
    this.#choice = { id };
    this.#options.layers.turnToTab();
    return this.#choice;
  }

  #awaitNew(tab: Promise<SessionTab>): void {
    const end = () => {
      if (this.#making === making) this.#making = null;
    };
    const making = tab.then(end, end);
    this.#making = making;
  }

  #endChoice(): void {
    this.#choice = null;
    this.#options.layers.returnFocus();
    this.#options.onChange();
  }

  async #load(target: SessionTab | Promise<SessionTab>, choice: Choice): Promise<void> {
    const { drafts, tabs, layers, getNewTabUrl } = this.#options;
    const isCurrent = () => this.#choice === choice;
    const tab = await target;
    if (!isCurrent()) return;
    choice.id = tab.id;
    const present = tabs.get(tab.id);
    const startup = present
      ? present.startup?.promise
      : tabs.open(tab, () => layers.tabBounds, isCurrent);
    if (startup) {
      // The tab strip marks the tab as loading meanwhile.
      this.#options.onChange();
      try {
        await startup;
      } catch (error) {
        if (isCurrent()) throw error;
      }
      if (!isCurrent()) return;
    }
    this.#choice = null;
    const page = tabs.get(tab.id);
    if (page) layers.showTab(page);
    drafts.opening.end();
    this.#options.onChange();
    this.#firstShown.resolve();
    tabs.prepareSpare(getNewTabUrl);
    await drafts.select(tab.id);
  }

  async #restore(choice: Choice): Promise<void> {
    const { host, drafts, getNewTabUrl } = this.#options;
    // An earlier choice may have a tab on its way into the session.
    await drafts.waitForWrites();
    if (this.#choice !== choice) return;
    const { activeId, tabs } = drafts.state;
    const saved = tabs.find((tab) => tab.id === activeId);
    if (saved && saved.id !== choice.id && saved.id !== drafts.opening.unopenedId) {
      drafts.opening.begin(saved.id);
      try {
        await this.#load(saved, choice);
        return;
      } catch (error) {
        reportError(host, error);
      }
      if (this.#choice !== choice) return;
    }
    try {
      choice.id = null;
      await this.#load(drafts.add(getNewTabUrl()), choice);
    } catch (error) {
      if (this.#choice !== choice) return;
      this.#endChoice();
      this.#firstShown.resolve();
      reportError(host, error);
    }
  }
}
