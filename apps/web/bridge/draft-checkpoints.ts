import type { DesktopDraftCheckpoint } from "@sievelab/schemas";
import { getDesktopRuntime } from "../page/index.ts";
import { shallowEqual, watchState } from "../store/index.ts";
import type { DesktopEditorBridge } from "./desktop-editor-bridge.ts";
import { selectDraftSource } from "./draft-content.ts";

/** How long changes gather before they are sent, in milliseconds. */
const GATHERING_TIME = 500;
/** How long the page may then stay busy before they are sent all the same, in milliseconds. */
const IDLE_LIMIT = 500;

/** What the shell must hear of a draft: all of it, its metadata alone, or nothing. */
function diffDraftCheckpoint(
  previous: DesktopDraftCheckpoint | null,
  next: DesktopDraftCheckpoint,
): DesktopDraftCheckpoint | null {
  if (shallowEqual(previous, next)) return null;
  const { workspace, ...metadata } = next;
  const isSameContent =
    previous?.workspace === workspace && previous?.workspaceId === next.workspaceId;
  return isSameContent ? metadata : next;
}

/**
 * Sends the page's draft shortly after every change, and at once when the shell asks for it. The
 * first change of a burst sets the time: whoever goes on typing is saved again and again. Nothing waits
 * for an answer, which the browser leaves for later while the page is busy with key presses. The shell sees
 * to what it could not write, and tells the user. Returns the function that ends it.
 */
export function startDraftCheckpoints(bridge: DesktopEditorBridge): () => void {
  const runtime = getDesktopRuntime();
  let hasChanges = false;
  let isStopped = false;
  let timer: ReturnType<typeof setTimeout> | null = null;
  let idleRequest: number | null = null;
  /** When the changes have gathered, by the clock of the page. */
  let due = 0;

  function stopWaiting(): void {
    if (timer !== null) clearTimeout(timer);
    if (idleRequest !== null) cancelIdleCallback(idleRequest);
    timer = null;
    idleRequest = null;
  }

  function schedule(): void {
    if (isStopped || !hasChanges) return;
    const now = performance.now();
    if (timer !== null) {
      // While the page is busy with key presses, the browser leaves timers for later.
      if (now > due + IDLE_LIMIT) void send(null);
      return;
    }
    timer = setTimeout(
      () => {
        idleRequest = requestIdleCallback(() => void send(null));
        timer = setTimeout(() => void send(null), IDLE_LIMIT);
      },
      Math.max(0, due - now),
    );
  }

  function noteChange(): void {
    if (!hasChanges) due = performance.now() + GATHERING_TIME;
    hasChanges = true;
    schedule();
  }

  async function send(requestId: string | null): Promise<void> {
    stopWaiting();
    hasChanges = false;
    const next = await bridge.checkpointDraft(requestId !== null);
    const record = next && diffDraftCheckpoint(bridge.submittedDraft, next);
    if (!record && requestId === null) return;
    if (next) bridge.submittedDraft = next;

    try {
      await runtime.checkpoint(record, requestId);
    } catch {
      // The shell may hold anything: the next time it gets the whole draft.
      bridge.submittedDraft = null;
    }
  }

  const { store, router } = bridge;
  let { location } = router.state;
  const stops = [
    watchState(store, selectDraftSource, noteChange),
    router.subscribe((state) => {
      if (state.location === location) return;
      location = state.location;
      noteChange();
    }),
    runtime.onCheckpoint((requestId) => void send(requestId)),
  ];
  noteChange();
  return () => {
    isStopped = true;
    stopWaiting();
    for (const stop of stops) stop();
  };
}
