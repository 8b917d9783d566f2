import { t } from "@sievelab/translations";
import { type Edition, edition as thisEdition } from "../app/edition.ts";
import { normalizeUpstream } from "../network/upstream.ts";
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
 * Opens the session folder. What cannot be read is set aside with the whole session; `warning` then
 * says where it is.
 */
export async function restoreSession(
  path: string,
  edition = thisEdition,
): Promise<{ session: SessionStore; warning: string | null }> {
  const persistence = new SessionPersistence(path);
  let warning: string | null = null;
  try {
    const { state, isWhole } = readSession(persistence);
    if (!isWhole) {
      const preserved = persistence.preserveSession(state ? "copy" : "move");
      warning = state
        ? t("Some of your tabs are damaged. The whole session is preserved at:\n{1}", preserved)
        : t(
            "The app cannot restore your previous tabs. The original session is preserved at:\n{1}",
            preserved,
          );
    }
    const session = new SessionStore(persistence, state, edition);
    await session.setUpstream(getOwnUpstream(session.state.upstream, edition));
    await session.save();
    return { session, warning };
  } catch (cause) {
    const problem = explainClosedStorage(path);
    throw new Error(warning ? `${problem}\n\n${warning}` : problem, { cause });
  }
}

function readSession(persistence: SessionPersistence): {
  state: SessionState | null;
  isWhole: boolean;
} {
  try {
    return persistence.read() ?? { state: null, isWhole: true };
  } catch (error) {
    console.warn("The saved session cannot be read.", error);
    return { state: null, isWhole: false };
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
    return upstream === publicUpstream ? null : upstream;
  } catch {
    return null;
  }
}
