import { createHash, randomBytes } from "node:crypto";

/**
 * What the name of a draft's file tells, in four times sixteen hexadecimal digits, so that nobody has to
 * open it: whose it is, when it was written, and which one it took the place of. Older versions named it
 * by the SHA-256 of its content alone: its last part means the same, and the others match nothing.
 */
export interface DraftName {
  tab: string;
  /** Unique; of one tab's, the greatest is the newest. */
  stamp: string;
  /** The stamp of the draft that this one replaced. */
  previous: string;
  content: string;
}

const PART = 16;

export function isDraftName(name: string): boolean {
  return /^[0-9a-f]{64}\.json$/.test(name);
}

export function readDraftName(name: string): DraftName {
  const [tab = "", stamp = "", previous = "", content = ""] = name.match(/[0-9a-f]{16}/g) ?? [];
  return { tab, stamp, previous, content };
}

/** The part of a draft's name that stands for its tab. */
export function getTabPart(tabId: string): string {
  return createHash("sha256").update(tabId).digest("hex").slice(0, PART);
}

/** Names the draft with which a tab goes on; `digest` is the SHA-256 of its content. */
export function createDraftName(tabId: string, replaced: string | null, digest: string): string {
  const tab = getTabPart(tabId);
  const previous = replaced && readDraftName(replaced);
  // A clock that was set back must not make the newer draft the older one.
  const last = previous && previous.tab === tab ? parseInt(previous.stamp.slice(0, 12), 16) : 0;
  const time = Math.max(Date.now(), last + 1)
    .toString(16)
    .padStart(12, "0");
  const stamp = time + randomBytes(2).toString("hex");
  const replacedStamp = previous ? previous.stamp : "0".repeat(PART);
  return `${tab}${stamp}${replacedStamp}${digest.slice(-PART)}.json`;
}

export function haveSameContent(a: string, b: string): boolean {
  return readDraftName(a).content === readDraftName(b).content;
}
