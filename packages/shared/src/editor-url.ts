/** The origin of every page of the application. */
export const EDITOR_ORIGIN = "svlb://editor";

/**
 * Gives the address on the editor's origin that a link means, or null when the link is not the
 * application's own. Links to the backend `upstream` count as own ones; null means no backend.
 */
export function getEditorUrl(input: string, upstream: string | null): string | null {
  const base = `${EDITOR_ORIGIN}/`;
  if (!URL.canParse(input, base)) return null;
  const url = new URL(input, base);
  if (url.username || url.password) return null;
  // `svlb:` is no special scheme: its serialised origin is always "null", so the host decides.
  const isLocal = url.protocol === "svlb:" && url.host === "editor";
  // The scheme is asked too: a "blob:" address has its creator's origin, but no path of it.
  const isUpstream = /^https?:$/.test(url.protocol) && url.origin === upstream;
  if (!isLocal && !isUpstream) return null;
  return EDITOR_ORIGIN + url.pathname + url.search + url.hash;
}
