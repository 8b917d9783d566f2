import { getDesktopRuntime } from "./desktop-runtime.ts";

/** The address at which others find what the page saves and shares. */
export function getUpstreamOrigin(): string {
  return getDesktopRuntime().bootstrap.upstream ?? window.location.origin;
}
