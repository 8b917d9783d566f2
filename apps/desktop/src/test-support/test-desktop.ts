import { mkdtempSync } from "node:fs";
import { rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { MemoryHost, type MemoryPage, type MemoryWindow } from "@sievelab/desktop-host";
import type {
  DesktopBootstrap,
  DesktopDraftCheckpoint,
  DesktopRuntime,
  WorkspaceHandoff,
  WorkspaceStatus,
} from "@sievelab/schemas";
import { onTestFinished, vi } from "vitest";
import { runDesktop } from "../app/run-desktop.ts";
import { createDesktopRuntime } from "../preload/desktop-runtime.ts";
import { createDraft } from "./drafts.ts";

/** A folder that goes when the test ends. */
export function createTestFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "sievelab-test-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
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
  /** Sends what the page now holds, as it does shortly after each change. */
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
        this.#startPage(page);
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
  get model() {
    const sent = this.shell?.page.sent.findLast(({ channel }) => channel === "desktop:tabs");
    return (sent?.value ?? this.shell?.runtime.bootstrap.model) as DesktopBootstrap["model"];
  }

  async run(parameters: readonly string[] = []): Promise<this> {
    this.host.application.arguments = ["node", "main.ts", ...parameters];
    await runDesktop(this.host, { pagesFolder: "/pages", bridgeScript: "preload.js" });
    await this.settle();
    return this;
  }

  /** Waits for everything under way, file writes included. */
  async settle(): Promise<void> {
    let before = "";
    let now = JSON.stringify(this.model ?? null);
    for (let quiet = 0; quiet < 5; quiet = now === before ? quiet + 1 : 0) {
      before = now;
      await new Promise((resolve) => setTimeout(resolve, 5));
      now = JSON.stringify(this.model ?? null);
    }
  }

  #startPage(page: MemoryPage): void {
    const bridge = page.speak();
    const bootstrap = bridge.sendSynchronous("desktop:bootstrap") as DesktopBootstrap;
    const runtime = createDesktopRuntime(bridge, bootstrap);
    if (bootstrap.role === "shell") {
      this.shell = { page, runtime, handoff: null };
      runtime.publishPreferences({ theme: "auto" }, "/");
      runtime.onCheckpoint((id) => void runtime.checkpoint(null, id));
      runtime.startWorkspaces().then(() => runtime.setShellLayout(40, "workspace"));
    } else if (bootstrap.role === "workspace") {
      const { workspaceId: id } = bootstrap;
      let latest: DesktopDraftCheckpoint | null = null;
      const tab: TestTab = {
        id,
        page,
        runtime,
        handoff: runtime.takeWorkspace(),
        save(draft) {
          latest = createDraft({ url: "http://tab-1.localhost/", ...draft });
          return runtime.checkpoint(latest, null);
        },
      };
      this.tabs.set(id, tab);
      runtime.onCheckpoint((requestId) => void runtime.checkpoint(latest, requestId));
      this.startTab(tab);
    }
  }
}
