/*
 * Turns a session folder into a running session, together with the warnings that the user should
 * see. The index is read first, and a damaged session is copied before anything else touches the
 * folder. Then drafts from older preserved folders come back, and all drafts are matched with
 * tabs. A failure in any of these steps ends in one error that names the folder.
 */
import { existsSync } from "node:fs";
import { UnwrittenFiles } from "@sievelab/desktop-host";
import { t } from "@sievelab/translations";
import { type Edition, edition as thisEdition } from "../app/edition.ts";
import { normalizeUpstream } from "../network/upstream.ts";
import { DraftFiles } from "./draft-files.ts";
import { preserveSession, takeBackDrafts } from "./preserved-sessions.ts";
import { hasIndex, readIndex } from "./session-index.ts";
import { SessionPersistence } from "./session-persistence.ts";
import type { SessionState } from "./session-records.ts";
import { SessionStore } from "./session-store.ts";

export function explainClosedStorage(path: string): string {
  return t(
    "SieveLab cannot open local draft storage. Check free space and write permissions for:\n{1}",
    path,
  );
}

/**
 * Opens the session folder. When its index cannot be read, or not all of it, the session is kept as it
 * was under another name too; `warning` then says where. Drafts that no tab has get tabs of their own.
 */
export async function restoreSession(
  path: string,
  unwritten = new UnwrittenFiles(),
  edition = thisEdition,
): Promise<{ session: SessionStore; warning: string | null }> {
  const warnings: string[] = [];
  try {
    const saved = readSession(path);
    if (!saved.isWhole) {
      const preserved = preserveSession(path);
      warnings.push(
        saved.state.tabs.length
          ? t("Some of your tabs are damaged. The whole session is preserved at:\n{1}", preserved)
          : t(
              "The app cannot restore your previous tabs. The original session is preserved at:\n{1}",
              preserved,
            ),
      );
    }
    // Must come before the drafts are matched, which lists the files in the folder. A copy
    // preserved just above is skipped, as it already holds the mark.
    takeBackDrafts(path);
    const persistence = new SessionPersistence(path);
    const { tabs, found } = await persistence.matchDrafts(saved.state.tabs);
    if (found.length) warnings.push(explainFoundDrafts());
    const all = [...tabs, ...found];
    // Without saved tabs `activeId` is null, so with two found drafts the first of them becomes
    // active; it stays null only when there is no tab.
    const activeId = saved.state.activeId ?? all[0]?.id ?? null;
    const state = { ...saved.state, activeId, tabs: all };
    const session = new SessionStore(persistence, state, unwritten, edition);
    await session.setUpstream(getOwnUpstream(session.state.upstream, edition));
    await session.save();
    return { session, warning: warnings.join("\n\n") || null };
  } catch (cause) {
    // Earlier warnings go along, so the user still learns where a preserved copy lies.
    throw new Error([explainClosedStorage(path), ...warnings].join("\n\n"), { cause });
  }
}

function explainFoundDrafts(): string {
  return t(
    "Drafts were found that belonged to no tab. They are open again in tabs named “{1}”.",
    t("Found again"),
  );
}

function readSession(path: string): { state: SessionState; isWhole: boolean } {
  const state = { upstream: null, activeId: null, tabs: [] };
  // Neither index nor drafts folder means a new session, not a damaged one. Drafts without an
  // index go on to `readIndex`, which throws, and the session is then preserved.
  if (!hasIndex(path) && !existsSync(new DraftFiles(path).folder)) return { state, isWhole: true };
  try {
    return readIndex(path);
  } catch (error) {
    console.warn("The saved session cannot be read.", error);
    return { state, isWhole: false };
  }
}

/** The server that a saved session goes on with: its own one only where the user chooses the server. */
function getOwnUpstream(
  saved: string | null,
  { isEnterprise, publicUpstream }: Edition,
): string | null {
  if (!isEnterprise) return publicUpstream;
  try {
    const upstream = saved && normalizeUpstream(saved);
    // The public server counts as no choice here, and so does an address that cannot be
    // normalized.
    return upstream === publicUpstream ? null : upstream;
  } catch {
    return null;
  }
}
