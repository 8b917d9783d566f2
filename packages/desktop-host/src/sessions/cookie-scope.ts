import type { Cookie } from "../desktop-host.ts";

/** Whether a cookie belongs to a request for this address. */
export function isSentTo(cookie: Cookie, url: URL): boolean {
  return (
    (cookie.hostOnly
      ? url.hostname === cookie.domain
      : isWithinDomain(url.hostname, cookie.domain)) &&
    isWithinPath(url.pathname, cookie.path) &&
    (!cookie.secure || isTrustworthy(url))
  );
}

/** Whether a host is the domain itself or lies below it. */
export function isWithinDomain(host: string, domain: string): boolean {
  return host === domain || (host.endsWith(`.${domain}`) && !isAddress(host));
}

function isAddress(host: string): boolean {
  return host.startsWith("[") || /^[\d.]+$/.test(host);
}

function isWithinPath(path: string, prefix: string): boolean {
  return path === prefix || path.startsWith(prefix.endsWith("/") ? prefix : `${prefix}/`);
}

/** Secure cookies also go to this computer itself, where nobody can listen on the way. */
export function isTrustworthy(url: URL): boolean {
  return url.protocol === "https:" || /^(localhost|127\.0\.0\.1|\[::1\])$/.test(url.hostname);
}
