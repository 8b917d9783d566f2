import { t } from "@sievelab/translations";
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
 * Opens the session folder. A session that cannot be read is set aside whole; `warning` then says
 * where it is.
 */
export async function restoreSession(
  path: string,
): Promise<{ session: SessionStore; warning: string | null }> {
  const persistence = new SessionPersistence(path);
  let saved: SessionState | null = null;
  let warning: string | null = null;
  try {
    try {
      saved = persistence.read();
    } catch (error) {
      console.warn("The saved session cannot be read.", error);
      const preserved = persistence.preserveUnreadableSession();
      warning = t(
        "The app cannot restore your previous tabs. The original session is preserved at:\n{1}",
        preserved,
      );
    }
    const session = new SessionStore(persistence, saved);
    await session.save();
    return { session, warning };
  } catch (cause) {
    const problem = explainClosedStorage(path);
    throw new Error(warning ? `${problem}\n\n${warning}` : problem, { cause });
  }
}
