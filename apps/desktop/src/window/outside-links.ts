/**
 * Whether a link may open in the system's own program. Pages may also lead to unencrypted sites and
 * mail programs; links from outside the application may not.
 */
export function isSafeOutsideLink(target: string, isFromPage: boolean): boolean {
  if (!URL.canParse(target)) return false;
  const { protocol, username, password } = new URL(target);
  const allowed = isFromPage ? ["https:", "http:", "mailto:"] : ["https:"];
  return allowed.includes(protocol) && !username && !password;
}
