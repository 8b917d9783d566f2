import type { BridgeHost } from "@sievelab/desktop-host";
import type { DesktopBootstrap } from "@sievelab/schemas";
import { createDesktopRuntime } from "./desktop-runtime.ts";
import { bindDocumentAppearance } from "./document-appearance.ts";

/** Runs in every page before the page's own scripts and gives it the global `desktopRuntime`. */
export default function startPage(host: BridgeHost): void {
  const bootstrap = host.sendSynchronous("desktop:bootstrap") as DesktopBootstrap;
  const runtime = createDesktopRuntime(host, bootstrap);
  bindDocumentAppearance(host.platform, runtime.onTheme);
  host.expose("desktopRuntime", Object.freeze(runtime));
}
