/*
 * Joins a view's document to the host over one connection that the steps share. The first request
 * blocks, so stored values and history state are at hand before anything else is set up. Where
 * connect gives null, none of this happens. The shell's script starts last, on top of the finished
 * connection.
 */
import type { BridgeScript } from "../../../desktop-host.ts";
import type { BridgeSettings, DocumentStart } from "../../wire.ts";
import { guardKeys } from "../key-guard.ts";
import { connect, createBridgeHost } from "./connection.ts";
import { reportContextMenu } from "./context-menu.ts";
import { reportDroppedFiles } from "./dropped-files.ts";
import { hideAddresses } from "./hide-addresses.ts";
import { keepFocus } from "./keep-focus.ts";
import { guardLeaving } from "./leaving.ts";
import { watchOwnFocus } from "./own-focus.ts";
import { ownHistory } from "./own-history.ts";
import { shareStorage } from "./shared-storage.ts";
import { offerTooltipStrip } from "./tooltip-strip.ts";
import { passWaitingKeys } from "./waiting-keys.ts";

/** Prepares a view's document for the host and the shell before the page's own scripts run. */
export function startBridge(settings: BridgeSettings, startShell: BridgeScript): void {
  const connection = connect(settings);
  if (!connection) return;
  const { storage, state } = connection.ask({ type: "start" }) as DocumentStart;
  shareStorage(connection, storage);
  ownHistory(connection, state);
  // Has to precede guardLeaving and reportContextMenu. Capture listeners on the window run in the
  // order they were added, so a click first brings back the hidden href and findLink then sees it.
  hideAddresses();
  guardLeaving(connection, offerTooltipStrip(connection));
  reportDroppedFiles(connection);
  const holdKeys = passWaitingKeys(connection);
  guardKeys((press, handled) => connection.post({ type: "key", press, handled }));
  reportContextMenu(connection);
  keepFocus();
  const isTaking = watchOwnFocus();
  // keepFocus added its focus listener earlier, so the element has the focus back before the host
  // hears of it.
  addEventListener("focus", () => connection.post({ type: "focus", isTaken: isTaking() }));
  addEventListener("blur", () => connection.post({ type: "blur" }));
  startShell(createBridgeHost(connection, settings.platform, holdKeys));
}
