import type { HostApplication, JumpListCategory } from "@sievelab/desktop-host";
import { DESKTOP_ACTIONS } from "../app/launches.ts";
import type { RecentDocuments, RecentEntry } from "../files/recent-documents.ts";
import type { RecentSection } from "./open-menus.ts";

/**
 * Forgets the documents that the user took out of the jump list and gives the number of entries
 * that it shows; null where there is no such list.
 */
export function prepareWindowsJumpList(
  { isPackaged, jumpList }: HostApplication,
  documents: RecentDocuments,
): number | null {
  if (!jumpList || !isPackaged) return null;
  const { slots, removedArguments } = jumpList.readSettings();
  documents.removePaths(removedArguments.flatMap((text) => /^"([^"]*)"$/.exec(text)?.[1] ?? []));
  return slots;
}

/** Files and workspaces share the slots; what one kind leaves free goes to the other. */
export function publishWindowsJumpList(
  { jumpList }: HostApplication,
  slots: number,
  sections: readonly RecentSection[],
): void {
  const [files, workspaces] = sections;
  if (!files || !workspaces) return;
  const fileSlots = Math.max(Math.ceil(slots / 2), slots - workspaces.entries.length);
  const shownFiles = files.entries.slice(0, fileSlots);
  const shownWorkspaces = workspaces.entries.slice(0, slots - shownFiles.length);
  jumpList?.publish([
    toCategory(files.label, shownFiles),
    toCategory(workspaces.label, shownWorkspaces),
    {
      name: null,
      tasks: DESKTOP_ACTIONS.map(({ id, getLabel }) => ({ title: getLabel(), arguments: id })),
    },
  ]);
}

function toCategory(name: string, entries: readonly RecentEntry[]): JumpListCategory {
  const tasks = entries.map(({ path, label }) => ({ title: label, arguments: `"${path}"` }));
  return { name, tasks };
}
