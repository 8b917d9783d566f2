type Content = Record<string, unknown>;

/** What was stored, with the version that it had then; the first one is not written down. */
interface Stored {
  contentVersion?: unknown;
}

/**
 * What leads stored workspaces along when the schema of their content changes: each step takes content of
 * one version and gives it as the next one has it, the first step that of version 1. It gets whole files
 * and drafts, and what is saved on a server, where a text pipeline comes without a pattern.
 */
const steps: readonly ((content: Content) => Content)[] = [];

/** The version of what this program writes. */
export const CONTENT_VERSION = steps.length + 1;

/** Has content say which version it is. */
export function markVersion<Marked extends object>(content: Marked): Marked {
  return CONTENT_VERSION === 1 ? content : { contentVersion: CONTENT_VERSION, ...content };
}

/** Whether content was written by a newer program, which alone can read it. */
export function isNewerContent({ contentVersion = 1 }: Stored): boolean {
  return Number(contentVersion) > CONTENT_VERSION;
}

/** Gives content of this or an earlier version as this program has it; nothing is checked yet. */
export function renewContent({ contentVersion = 1, ...content }: Stored): unknown {
  return steps
    .slice(Number(contentVersion) - 1)
    .reduce<Content>((renewed, step) => step(renewed), content);
}
