import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import {
  APP_ROOT_SELECTOR,
  BUILD_TIME,
  firstView,
  formatRelativeTime,
  getDesktopRuntime,
  installErrorHandlers,
  loadStartLanguage,
  localStore,
  skipNewsForNewUser,
  TEMP_STORAGE_KEY,
  VERSION_TEXT,
} from "../../page/index.ts";
import type { AppStore } from "../../store/index.ts";
import { createPageStore, isDesktopWorkspace } from "../store/page-store.ts";
import { syncDocumentAppearance } from "./document-appearance.ts";
import { removeLoadingScreen, showLoadingError } from "./loading-screen.ts";
import { RootProviders } from "./root-providers.tsx";

declare global {
  interface Window {
    /** Set once the first view of the page has loaded. */
    __APP_READY__?: true;
  }
}

/** Brings the page from its empty document to its first view, or says that it cannot start. */
export async function startApplication(): Promise<void> {
  installErrorHandlers();
  try {
    skipNewsForNewUser();
    // Fetched while the store is made.
    const rootElement = loadRootElement();
    logVersion();
    const store = await createPageStore();
    syncDocumentAppearance(store);
    const [createRootElement] = await Promise.all([rootElement, prepareTexts(store)]);
    render(store, createRootElement(store));
    await firstView;
    window.__APP_READY__ = true;
    if (isDesktopWorkspace()) {
      removeLoadingScreen();
      await nextPaint();
      getDesktopRuntime().workspaceStarted(true);
    } else {
      // The header has drawn the tabs by then. A fade would only keep the user from the first tab.
      requestAnimationFrame(removeLoadingScreen);
    }
  } catch (error) {
    console.error("Unable to start application", error);
    showLoadingError();
    // The shell's bridge itself may be what is missing.
    if (window.desktopRuntime?.bootstrap.role === "workspace") {
      window.desktopRuntime.workspaceStarted(false);
    }
  }
}

/** The two kinds of page share little beyond this file; each loads its own code only. */
async function loadRootElement(): Promise<(store: AppStore) => ReactNode> {
  if (isDesktopWorkspace()) {
    const { createEditorRoot } = await import("../routes/create-editor-root.tsx");
    return createEditorRoot;
  }
  const { ShellPage } = await import("../header/shell-page.tsx");
  return () => <ShellPage />;
}

/** A spare page has no tab yet: what its first formatted number takes is over when the user wants one. */
function logVersion(): void {
  console.info("Begin SieveLab %s initialization...", VERSION_TEXT);
  console.debug(
    "Build created at %s (%s)",
    BUILD_TIME.toISOString(),
    formatRelativeTime(BUILD_TIME),
  );
}

async function prepareTexts(store: AppStore): Promise<void> {
  localStore.delete(TEMP_STORAGE_KEY);
  await loadStartLanguage(location.search, store.getState().settings.language);
}

function render(store: AppStore, rootElement: ReactNode): void {
  const container = document.querySelector(APP_ROOT_SELECTOR);
  if (!container) throw new Error(`Unable to find root element "${APP_ROOT_SELECTOR}"`);
  createRoot(container).render(<RootProviders store={store}>{rootElement}</RootProviders>);
}

/** How long a page that is not in view waits for frames that do not come, in milliseconds. */
const NO_FRAMES_LIMIT = 100;

/** Resolves when what has been rendered is on the screen, or at once where nothing is painted. */
function nextPaint(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => requestAnimationFrame(() => resolve()));
    setTimeout(resolve, NO_FRAMES_LIMIT);
  });
}
