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

/** Whether it is that of the server inside this program: its links open on this computer only. */
export function isUpstreamLocal(): boolean {
  const origin = getUpstreamOrigin();
  return Object.values(DESKTOP_PRODUCTS).some(({ upstream }) => upstream === origin);
}
