import { getDesktopRuntime } from "./desktop-runtime.ts";

/** The address at which others find what the page saves and shares. */
export function getUpstreamOrigin(): string {
  return getDesktopRuntime().bootstrap.upstream ?? window.location.origin;
}

/** Whether it is that of the server inside this program: its links open on this computer only. */
export function isUpstreamLocal(): boolean {
  return new URL(getUpstreamOrigin()).hostname === "127.0.0.1";
}
