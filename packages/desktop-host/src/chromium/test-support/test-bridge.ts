import type { BridgeHost } from "../../desktop-host.ts";

/** Hands everything that the host offers on to the page. */
export default function startPage(host: BridgeHost): void {
  host.expose("desktopRuntime", { ...host });
}

declare global {
  /** What pages of the tests find. */
  var desktopRuntime: BridgeHost;
}
