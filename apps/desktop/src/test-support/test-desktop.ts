import { mkdtempSync } from "node:fs";
import { rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { MemoryHost, type MemoryPage, type MemoryWindow } from "@sievelab/desktop-host";
import type {
  DesktopBootstrap,
  DesktopDraftCheckpoint,
  DesktopRuntime,
  DesktopTabModel,
  WorkspaceHandoff,
  WorkspaceStatus,
} from "@sievelab/schemas";
import { expect, onTestFinished, vi } from "vitest";
import { runDesktop } from "../app/run-desktop.ts";
import { createDesktopRuntime } from "../preload/desktop-runtime.ts";
import { createDraft } from "./drafts.ts";

/** A folder that goes when the test ends. */
export function createTestFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "sievelab-test-"));
  // A browser that was killed may still be writing.
  onTestFinished(() => rm(folder, { recursive: true, force: true, maxRetries: 20 }));
  return folder;
}

/** A page that speaks to the shell through the real bridge. */
export interface TestPage {
  page: MemoryPage;
  runtime: DesktopRuntime;
  /** What a tab's page was started with. */
  handoff: WorkspaceHandoff<object> | null;
}

export interface TestTab extends TestPage {
  id: string;
  /** What the page holds and sends when the shell asks for it. */
  draft: DesktopDraftCheckpoint | null;
  /** Changes the draft and sends it, as a page does shortly after each change. */
  save(draft: Partial<DesktopDraftCheckpoint>): Promise<void>;
}

export const idleStatus: WorkspaceStatus = {
  pageId: "regex",
  destination: null,
  viewKey: "match",
  canSave: true,
  canExport: true,
  canFind: true,
  canToggleLeft: true,
  canToggleRight: true,
  leftOpen: true,
  rightOpen: true,
  isNavigating: false,
  isLoading: false,
  modalOpen: false,
};

/** The shell on a host in memory, with pages that do what the real ones do at their start. */
export class TestDesktop {
  readonly host = new MemoryHost();
  /** The pages now loaded, by what they are. */
  shell: TestPage | null = null;
  readonly tabs = new Map<string, TestTab>();
  /** How the page of a tab starts; a test can have it fail or stand still. */
  startTab: (tab: TestTab) => void = (tab) => {
    tab.runtime.publishWorkspace(idleStatus);
    tab.runtime.workspaceStarted(true);
  };

  constructor(profile: string) {
    // The bridge reads the page's own address, which a host may show under another origin.
    vi.stubGlobal("location", new URL("http://tab-1.localhost/"));
    this.host.application.folders.userData = profile;
    this.host.answerLoad = (page) => {
      const stop = page.on("documentReady", () => {
        stop();
        void this.#startPage(page);
      });
    };
  }

  get window(): MemoryWindow {
    return this.host.windows[0]!;
  }

  /** The tab that the user sees. */
  get active(): TestTab {
    const { model } = this;
    return this.tabs.get(model.activeId ?? "")!;
  }

  /** What the tab strip was last told. */
  get model(): DesktopTabModel {
    const sent = this.shell?.page.sent.findLast(({ channel }) => channel === "desktop:tabs");
    return (sent?.value ?? this.shell?.runtime.bootstrap.model) as DesktopTabModel;
  }

  /** Starts the application, and waits until a tab is in view, or until it will not come any more. */
  async run(parameters: readonly string[] = []): Promise<this> {
    onTestFinished(() => this.quit());
    this.host.application.arguments = ["node", "main.ts", ...parameters];
    await runDesktop(this.host, "/pages");
    const { application, dialogs } = this.host;
    await this.until(() => this.model?.activeId || dialogs.errors.length || application.hasQuit);
    return this;
  }

  /** Waits until something has come about; fails the test when it does not. */
  async until(condition: () => unknown): Promise<void> {
    await expect.poll(condition, { interval: 2 }).toBeTruthy();
  }

  /** The user quits the application. */
  async quit(): Promise<void> {
    this.host.application.quit();
    await this.until(() => this.host.application.hasQuit);
  }

  async #startPage(page: MemoryPage): Promise<void> {
    const bridge = page.speak();
    const bootstrap = bridge.sendSynchronous("desktop:bootstrap") as DesktopBootstrap;
    const runtime = createDesktopRuntime(bridge, bootstrap);
    // The host in memory lets a document hear on after another one took its place.
    const { documentId } = page;
    const answer = (getDraft: () => DesktopDraftCheckpoint | null) =>
      runtime.onCheckpoint((id) => {
        // The shell, which asked, tells the user when its answer fails.
        if (page.documentId === documentId) runtime.checkpoint(getDraft(), id).catch(() => {});
      });
    if (bootstrap.role === "shell") {
      this.shell = { page, runtime, handoff: null };
      runtime.publishPreferences({ theme: "auto" }, "/");
      answer(() => null);
      runtime.startWorkspaces().then(() => runtime.setShellLayout(40, "workspace"));
    } else if (bootstrap.role === "workspace") {
      const handoff = await runtime.takeWorkspace();
      // One that loads once more, or waits for a tab in vain, gets none.
      if (!handoff) return;
      const tab: TestTab = {
        id: handoff.workspaceId,
        page,
        runtime,
        handoff,
        draft: null,
        save(draft) {
          tab.draft = createDraft({ url: "http://tab-1.localhost/", ...draft });
          return runtime.checkpoint(tab.draft, null);
        },
      };
      this.tabs.set(tab.id, tab);
      answer(() => tab.draft);
      this.startTab(tab);
    }
  }
}
