/*
 * Checks, without a browser, that a page knows its document's address before the browser reports
 * the navigation. The page gets stubs for its frame and services, and the browser's event is fed
 * in by hand.
 */
import { expect, test } from "vitest";
import { MessageHandlers } from "../shared/message-handlers.ts";
import { UnwrittenFiles } from "../system/unwritten-files.ts";
import { toPageUrl } from "./addresses.ts";
import { ChromiumPage } from "./chromium-page.ts";
import { KeyQueue } from "./key-queue.ts";
import { Protocol } from "./protocol.ts";
import { SharedStorage } from "./shared-storage.ts";

const origin = "http://view-2.localhost";

test("a first document that asks before the browser has told of it is known by its address", async () => {
  const messages = new MessageHandlers();
  messages.handleSynchronous("who", ({ address }) => address);
  const ignore = () => {};
  const page = new ChromiumPage(
    {
      messages,
      storage: new SharedStorage("/nowhere", new UnwrittenFiles()),
      keys: new KeyQueue(() => false),
      zoomFactor: 1,
      applyPermissions: ignore,
      pressKey: ignore,
      store: ignore,
    },
    {
      isVisible: true,
      load: ignore,
      focus: ignore,
      noteFocus: async () => {},
      remove: ignore,
      showContextMenu: ignore,
      toggleDeveloperTools: ignore,
      isInUse: async () => true,
      prepareTooltip: ignore,
      showTooltip: ignore,
      hideTooltip: ignore,
    },
    origin,
  );
  const protocol = new Protocol();
  page.follow(protocol.openSession("session"), "frame");

  const address = "svlb://editor/";
  const url = toPageUrl(address, origin)!;
  // Not awaited: the frame's load does nothing, so only the event below moves the page on.
  void page.load(address);
  page.navigation.admitDocument(url);
  // Asked before the event and awaited after it, as when a document's first script is faster than
  // the browser's report.
  const answer = page.answerSynchronously({ type: "message", channel: "who", values: [] });
  protocol.receive({
    method: "Page.frameNavigated",
    sessionId: "session",
    params: { frame: { id: "frame", url, loaderId: "document" } } as never,
  });
  // The handler sees the shell's own address, not the URL under `origin` that the browser loads.
  expect(await answer).toEqual({ value: address });
});
