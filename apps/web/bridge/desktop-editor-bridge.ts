import { redo, undo } from "@codemirror/commands";
import { searchPanelOpen } from "@codemirror/search";
import { type Command, EditorView } from "@codemirror/view";
import type {
  DesktopDraftCheckpoint,
  HistoryCommand,
  RouteId,
  WorkspaceStatus,
} from "@sievelab/schemas";
import { createEditorPath, resolveEditorLocation } from "@sievelab/shared";
import { createPath, type DataRouter } from "react-router";
import { createPageValue, getDesktopRuntime } from "../page/index.ts";
import {
  isCommandAvailable,
  isModalLayerOpen,
  subscribeModalLayers,
  subscribeShortcuts,
} from "../shortcuts/index.ts";
import {
  type AppStore,
  getFlushedState,
  type RouteHandle,
  selectWorkspaceDirty,
  shallowEqual,
  type WorkspaceState,
  watchState,
} from "../store/index.ts";
import { describeTab, selectCheckpointWorkspace } from "./draft-content.ts";
import { saveWorkspaceFile } from "./save-workspace-file.ts";
import { isDesktopFileImporting } from "./workspace-handoff.ts";

/** How the side panels of the page stand. */
interface PanelState {
  leftOpen: boolean;
  /** Null for a page without a right panel that can be toggled. */
  rightOpen: boolean | null;
  canToggleLeft: boolean;
  canToggleRight: boolean;
}

/** The route that the page's drafts describe. */
export interface RecoveryRoute {
  /** The whole address. */
  url: string;
  pageId: RouteId | null;
  /** The workspace that the store held there. */
  identity: string | null;
}

declare global {
  interface Window {
    /** Only editor pages have one. */
    desktopEditor?: DesktopEditorBridge;
  }
}

/** The page's one bridge; only for what editor pages show. */
export function getDesktopEditor(): DesktopEditorBridge {
  if (!window.desktopEditor) throw new Error("This page is no editor's.");
  return window.desktopEditor;
}

/** Tells this page from every other that the same tab has had. */
const PAGE_INSTANCE_ID = crypto.randomUUID();

/** An editor page's side of its conversation with the shell. */
export class DesktopEditorBridge {
  readonly store: AppStore;
  readonly router: DataRouter;
  /** The draft as the shell has it. */
  submittedDraft: DesktopDraftCheckpoint | null = null;
  /** The save to a file that is under way. */
  readonly fileSave = createPageValue<Promise<boolean> | null>(null);
  readonly #searchEditors = new Set<EditorView>();
  #pendingLoads = 0;
  #panels: PanelState | null = null;
  #lastStatus: WorkspaceStatus | null = null;
  #isPublishing = false;
  #recoveryRoute: RecoveryRoute | null = null;

  constructor(store: AppStore, router: DataRouter) {
    this.store = store;
    this.router = router;
  }

  /** Keeps the shell informed until the function that it returns is called. */
  observe(): () => void {
    const update = () => {
      this.#noteRoute();
      this.publish();
    };
    const stops = [
      watchState(this.store, ({ workspace }) => workspace, update),
      this.router.subscribe(update),
      subscribeShortcuts(this.publish),
      subscribeModalLayers(this.publish),
    ];
    update();
    return () => {
      for (const stop of stops) stop();
    };
  }

  /** What the innermost route that names its page says about it. */
  get pageHandle(): RouteHandle | null {
    const handles: (RouteHandle | undefined)[] = this.router.state.matches.map(
      ({ route }) => route.handle,
    );
    return handles.findLast((handle) => handle?.routeId) ?? null;
  }

  /** The store's workspace, if it is the one that the address names; not while another one loads. */
  get currentWorkspace(): WorkspaceState | null {
    const { workspace } = this.store.getState();
    if (!this.#hasRoute || workspace.identity === null) return null;
    const place = resolveEditorLocation(this.router.state.location);
    return place?.identity === workspace.identity ? workspace : null;
  }

  get status(): WorkspaceStatus {
    const { pageHandle, currentWorkspace } = this;
    const pageId = pageHandle?.routeId ?? null;
    const modalOpen = isModalLayerOpen();
    const panels = this.#panels;
    return {
      ...describeTab(pageId, currentWorkspace),
      viewKey: pageHandle?.editorMode ?? pageId,
      canSave: isCommandAvailable("saveWorkspace"),
      canExport: currentWorkspace !== null && !modalOpen,
      canFind: this.#searchEditors.size > 0 && !modalOpen,
      canToggleLeft: panels?.canToggleLeft === true && !modalOpen,
      canToggleRight: panels?.canToggleRight === true && !modalOpen,
      leftOpen: panels?.leftOpen ?? false,
      rightOpen: panels?.rightOpen ?? null,
      isNavigating: this.router.state.navigation.state !== "idle",
      isLoading: this.#pendingLoads > 0,
      modalOpen,
    };
  }

  /** Tells the shell how the page stands, once for all that changes in one go. */
  readonly publish = (): void => {
    if (!this.router.state.initialized || this.#isPublishing) return;
    this.#isPublishing = true;
    queueMicrotask(() => {
      this.#isPublishing = false;
      const { status } = this;
      if (shallowEqual(status, this.#lastStatus)) return;
      this.#lastStatus = status;
      getDesktopRuntime().publishWorkspace(status);
    });
  };

  /** Shows the tab as loading until the function that it returns is called. */
  beginLoading(): () => void {
    this.#pendingLoads++;
    this.publish();
    return () => {
      this.#pendingLoads--;
      this.publish();
    };
  }

  setPanels(panels: PanelState | null): void {
    this.#panels = panels;
    this.publish();
  }

  /** Makes the find commands of the menus reach an editor, until the result is called. */
  registerSearchEditor(view: EditorView): () => void {
    this.#searchEditors.add(view);
    this.publish();
    return () => {
      this.#searchEditors.delete(view);
      this.publish();
    };
  }

  /** Runs a find command on the editor with the focus, else on one that shows its find panel. */
  runSearch(command: Command): void {
    if (isModalLayerOpen()) return;
    const editors = [...this.#searchEditors];
    const editor =
      editors.find(({ dom }) => dom.contains(document.activeElement)) ??
      editors.find(({ state }) => searchPanelOpen(state)) ??
      editors[0];
    if (editor) command(editor);
  }

  /** Undoes or redoes in the editor with the focus; all other fields are the browser's own affair. */
  readonly editHistory = (command: HistoryCommand): void => {
    const focused = document.activeElement;
    const editor = focused instanceof HTMLElement ? EditorView.findFromDOM(focused) : null;
    if (editor?.hasFocus) (command === "undo" ? undo : redo)(editor);
    else getDesktopRuntime().editHistory(command);
  };

  /**
   * Writes the workspace to a file, one save at a time. False when another save is under way, when
   * there is nothing to save or when the user cancelled.
   */
  async saveFile(saveAs: boolean): Promise<boolean> {
    if (this.fileSave.get()) return false;
    const save = saveWorkspaceFile(this, saveAs);
    this.fileSave.set(save);
    try {
      return await save;
    } finally {
      this.fileSave.set(null);
    }
  }

  /** The workspace has left its permalink for a file: drafts and address follow it. */
  async moveToFileRoute(route: RecoveryRoute): Promise<void> {
    this.#recoveryRoute = route;
    if (!this.#hasRoute || this.router.state.navigation.state !== "idle") return;
    const { editorMode } = this.store.getState().workspace;
    await this.router.navigate(createEditorPath({ editorMode }), { replace: true });
  }

  /** The draft of the present moment, once a save that is under way has ended. */
  async checkpointDraft(flush: boolean): Promise<DesktopDraftCheckpoint | null> {
    await this.fileSave.get()?.catch(() => {});
    return this.draft(flush);
  }

  /** Null while the address and the store name different workspaces. */
  draft(flush: boolean): DesktopDraftCheckpoint | null {
    const state = flush ? getFlushedState(this.store) : this.store.getState();
    const route = this.#recoveryRoute;
    if (!route || route.identity !== state.workspace.identity) return null;
    const hasWorkspace = route.identity !== null;
    return {
      ...describeTab(route.pageId, hasWorkspace ? state.workspace : null),
      url: route.url,
      workspaceId: `${PAGE_INSTANCE_ID}:${state.regexEditor.routeLoadId}`,
      isDirty: selectWorkspaceDirty(state),
      workspace: hasWorkspace ? selectCheckpointWorkspace(state) : null,
      leftSidebarWidth: state.view.leftSidebar.width,
      rightSidebarWidth: state.view.rightSidebar.width,
      leftSidebarVisible: state.view.leftSidebar.visible,
      detailsOrder: state.view.rightSidebar.sectionOrder,
      visibleDetails: state.view.rightSidebar.visibleSections,
      ...(isDesktopFileImporting() && { isImporting: true }),
    };
  }

  get #hasRoute(): boolean {
    const { initialized, errors } = this.router.state;
    return initialized && !errors;
  }

  /**
   * Remembers the present route for drafts. While a workspace loads, the address names it already
   * and the store does not: the route before stays, so that no draft mixes the two.
   */
  #noteRoute(): void {
    const { location, navigation } = this.router.state;
    const { identity } = this.store.getState().workspace;
    if (!this.#hasRoute || navigation.state !== "idle") return;
    if (identity !== null && !this.currentWorkspace) return;
    this.#recoveryRoute = {
      url: new URL(createPath(location), window.location.href).href,
      pageId: this.pageHandle?.routeId ?? null,
      identity,
    };
  }
}
