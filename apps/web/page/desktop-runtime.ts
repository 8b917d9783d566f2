import type { DesktopRuntime, Subscribe } from "@sievelab/schemas";
import { DESKTOP_PRODUCTS } from "@sievelab/shared";
import { useEffect, useState } from "react";

declare global {
  interface Window {
    /** Put there by the shell before the page's own scripts run. */
    desktopRuntime?: DesktopRuntime;
  }
}

/** The page's way to the shell. */
export function getDesktopRuntime(): DesktopRuntime {
  const { desktopRuntime } = window;
  if (!desktopRuntime) throw new Error("The desktop preload did not initialize.");
  return desktopRuntime;
}

/** The newest value of a subscription to the shell, which starts with the value of the bootstrap. */
export function usePushedValue<Value>(subscribe: Subscribe<Value>, initial: Value): Value {
  const [value, setValue] = useState(initial);
  useEffect(() => subscribe((pushed) => setValue(() => pushed)), [subscribe]);
  return value;
}

/** The address at which others find what the page saves and shares. */
export function getUpstreamOrigin(): string {
  return getDesktopRuntime().bootstrap.upstream ?? window.location.origin;
}

/** The edition whose own server the page uses; undefined for the server of a team. */
function findLocalProduct() {
  const origin = getUpstreamOrigin();
  return Object.values(DESKTOP_PRODUCTS).find(({ upstream }) => upstream === origin);
}

/** Whether it is that of the server inside this program: its links open on this computer only. */
export const isUpstreamLocal = (): boolean => findLocalProduct() !== undefined;

/**
 * Gives a link with texts in it the form in which it can be passed on. At the address of this program's
 * own server another user of the computer may be listening, and browsers remember what they have opened:
 * there it leads straight into the program.
 */
export function protectLink(link: string): string {
  const product = findLocalProduct();
  if (!product) return link;
  const target = link.slice(getUpstreamOrigin().length);
  return `${product.scheme}://open?url=${encodeURIComponent(target)}`;
}
