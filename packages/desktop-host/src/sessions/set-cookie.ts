import type { Cookie } from "../desktop-host.ts";
import { isTrustworthy, isWithinDomain } from "./cookie-scope.ts";

/** Reads one Set-Cookie header of an answer from `url`; null when the cookie must be refused. */
export function readSetCookie(header: string, url: URL): Cookie | null {
  const [pair = "", ...rest] = header.split(";").map((part) => part.trim());
  const equals = pair.indexOf("=");
  if (equals < 1) return null;
  const attributes = new Map(rest.map(readAttribute));

  const domain = attributes.get("domain")?.replace(/^\./, "").toLowerCase();
  // A cookie for a whole top-level domain would reach strangers.
  if (
    domain &&
    domain !== url.hostname &&
    !(domain.includes(".") && isWithinDomain(url.hostname, domain))
  ) {
    return null;
  }
  const secure = attributes.has("secure");
  if (secure && !isTrustworthy(url)) return null;
  const path = attributes.get("path");
  return {
    name: pair.slice(0, equals).trim(),
    value: pair.slice(equals + 1).trim(),
    domain: domain || url.hostname,
    hostOnly: !domain,
    path: path?.startsWith("/") ? path : defaultPath(url),
    secure,
    httpOnly: attributes.has("httponly"),
    sameSite: readSameSite(attributes.get("samesite")),
    expires: readExpiry(attributes),
  };
}

function readAttribute(part: string): [name: string, value: string] {
  const equals = part.indexOf("=");
  return equals < 0
    ? [part.toLowerCase(), ""]
    : [part.slice(0, equals).trim().toLowerCase(), part.slice(equals + 1).trim()];
}

/** The folder of the address that set the cookie. */
function defaultPath(url: URL): string {
  return url.pathname.slice(0, Math.max(1, url.pathname.lastIndexOf("/")));
}

function readSameSite(value = ""): Cookie["sameSite"] {
  const name = value.toLowerCase();
  return name === "strict" || name === "lax" || name === "none" ? name : null;
}

/** Milliseconds since 1970. Max-Age counts before Expires. */
function readExpiry(attributes: Map<string, string>): number | null {
  const age = attributes.get("max-age");
  if (age && /^-?\d+$/.test(age)) return Date.now() + Number(age) * 1000;
  const date = Date.parse(attributes.get("expires") ?? "");
  return Number.isNaN(date) ? null : date;
}
