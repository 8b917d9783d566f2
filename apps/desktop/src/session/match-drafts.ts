import { randomUUID } from "node:crypto";
import type { DesktopWorkspace } from "@sievelab/schemas";
import { createEditorPath, EDITOR_ORIGIN } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { type DraftName, getTabPart, readDraftName } from "./draft-name.ts";
import { getDrafts, type SessionTab } from "./session-records.ts";

export interface MatchedDrafts {
  /** The tabs of the index, each with the newest of its drafts. */
  tabs: SessionTab[];
  /** A tab for every other draft that nobody closed or replaced. */
  found: SessionTab[];
  /** What was replaced, and is still there because the program was killed. */
  needless: string[];
}

interface Draft extends DraftName {
  name: string;
  workspace: DesktopWorkspace;
}

/**
 * Brings the tabs of an index together with the drafts that lie beside it. Either may be older than the
 * other: somebody restored a backup, another computer uses the folder too, or the program was killed
 * between two writes. Only drafts that the index doesn't name are opened; usually there are none.
 * `names` has all drafts, those written last first; `read` gives null for one that cannot be used.
 */
export async function matchDrafts(
  tabs: readonly SessionTab[],
  names: readonly string[],
  read: (name: string) => Promise<DesktopWorkspace | null>,
): Promise<MatchedDrafts> {
  const open = async (name: string): Promise<Draft[]> => {
    const workspace = await read(name);
    return workspace ? [{ ...readDraftName(name), name, workspace }] : [];
  };
  const named = getDrafts(tabs);
  const free = new Set<Draft>();
  for (const name of names) {
    if (!named.has(name)) for (const draft of await open(name)) free.add(draft);
  }

  const matched: SessionTab[] = [];
  for (const tab of tabs) {
    const current = tab.snapshotFileName ?? "";
    const part = getTabPart(tab.id);
    const own = [...free].filter((draft) => draft.tab === part);
    if (own.length && names.includes(current)) {
      for (const draft of await open(current)) {
        free.add(draft);
        if (own.every(({ previous }) => previous !== draft.stamp)) own.push(draft);
      }
    }
    const [newest] = own.sort((a, b) => rank(b, part) - rank(a, part));
    if (newest) free.delete(newest);
    const isKept = !newest || newest.name === current;
    matched.push(isKept ? tab : { ...tab, ...describeDraft(newest, tab) });
  }

  const needless = [...free].filter((draft) =>
    matched.some(({ id, snapshotFileName }) => {
      const part = getTabPart(id);
      const { tab, previous, content } = readDraftName(snapshotFileName ?? "");
      // The tab has replaced it, or an older version has given it another name.
      return (
        (tab === part && previous === draft.stamp) ||
        (draft.tab === part && content === draft.content)
      );
    }),
  );
  const found = [...free]
    .filter((draft) => !needless.includes(draft))
    .sort((a, b) => names.indexOf(a.name) - names.indexOf(b.name))
    .map((draft) => ({ id: randomUUID(), name: t("Found again"), ...describeDraft(draft) }));
  return { tabs: matched, found, needless: needless.map(({ name }) => name) };
}

/** Orders the drafts of a tab by their time. An older version's tells none, but was the last in use. */
function rank({ tab, stamp }: Draft, part: string): number {
  return tab === part ? Number.parseInt(stamp, 16) : Number.POSITIVE_INFINITY;
}

/** What the index would say of a draft, as far as the draft itself tells. */
function describeDraft({ name, workspace }: Draft, tab?: SessionTab) {
  const { fragment = null, version = null } = "permalink" in workspace ? workspace.permalink : {};
  const editorMode = workspace.persistedEditorMode;
  const path = createEditorPath({ permalinkFragment: fragment, version, editorMode });
  const destination = fragment ? "cloud" : tab?.destination === "file" ? "file" : null;
  return {
    url: EDITOR_ORIGIN + path,
    pageId: undefined,
    destination,
    filePath: destination === "file" ? tab?.filePath : undefined,
    isDirty: true,
    snapshotFileName: name,
  } satisfies Partial<SessionTab>;
}
