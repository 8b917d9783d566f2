/*
 * Joins a draft sender to the shell's real store of draft texts through a host that copies
 * everything as JSON. The tests compare the drafts that arrive with those sent, and count the
 * characters that went ahead of them. They cover idle waiting, urgent drafts and a failed request.
 */
import type { BridgeHost } from "@sievelab/desktop-host";
import type { DesktopDraftCheckpoint, DraftTextChange } from "@sievelab/schemas";
import { expect, test, vi } from "vitest";
import { DraftTexts } from "../session/draft-texts.ts";
import { createContent, createDraft } from "../test-support/drafts.ts";
import { DraftSender } from "./draft-sender.ts";

/** A sender and a shell at the other end of a line that carries JSON. */
function connect() {
  const texts = new DraftTexts();
  const received: unknown[] = [];
  const idleCallbacks: (() => void)[] = [];
  const line = { sentLength: 0, isBroken: false };
  // The stub ignores the time limit that the sender asks for. A wait therefore ends only when a
  // test runs the callback or an urgent draft cuts it short.
  vi.stubGlobal("requestIdleCallback", (callback: () => void) => idleCallbacks.push(callback));
  const host: Pick<BridgeHost, "send" | "request"> = {
    send(_, change) {
      line.sentLength += (change as DraftTextChange).insert.length;
      texts.change(JSON.parse(JSON.stringify(change)));
    },
    async request(_, draft) {
      if (line.isBroken) throw new Error("The disk is full.");
      received.push(texts.insertInto(JSON.parse(JSON.stringify(draft))));
    },
  };
  const sender = new DraftSender(host as BridgeHost);
  return { sender, received, line, idleCallbacks };
}

function createLongDraft(...values: string[]): DesktopDraftCheckpoint {
  const testStrings = values.map((value, index) => ({
    key: `t${index}`,
    name: null,
    value,
    disabled: false,
  }));
  return createDraft({ workspace: createContent({ testStrings }) });
}

const long = "Some words 😀 and\nmore.\n".repeat(10_000);

test("drafts arrive whole, though only what has changed of a long text is sent", async () => {
  const { sender, received, line, idleCallbacks } = connect();
  // The order matters, since each count depends on the texts held after the step before: 3
  // characters replace 6, then 6 replace 3. Leaving the second text out makes the sender forget
  // it, so it costs its full length when it returns.
  const steps: [draft: DesktopDraftCheckpoint, sentLength: number][] = [
    [createLongDraft(long), long.length],
    [createLongDraft(long), 0],
    [createLongDraft(`${long.slice(0, 999)}###${long.slice(1005)}`), 3],
    [createLongDraft(long), 6],
    [createLongDraft("short", `x${long}`), long.length + 1],
    [createLongDraft("short"), 0],
    [createLongDraft("short", long), long.length],
  ];
  for (const [draft, sentLength] of steps) {
    line.sentLength = 0;
    const sent = sender.send(draft, null);
    await vi.waitFor(() => {
      // The first text of 240,000 units goes in 8 pieces with 7 waits between them, so it takes
      // several tries.
      for (const callback of idleCallbacks.splice(0)) callback();
      expect(received.at(-1)).toEqual(draft);
    });
    await sent;
    expect(line.sentLength).toBe(sentLength);
  }
});

test("a draft that the shell waits for does not wait for the page, nor does the one before it", async () => {
  const { sender, received } = connect();
  const first = sender.send(createLongDraft(long), null);
  // The id makes this draft urgent. No idle callback is ever run here, so the first draft could
  // not finish if it still waited for one.
  await sender.send(createLongDraft(`${long}!`), "request");
  await first;
  expect(received).toEqual([createLongDraft(long), createLongDraft(`${long}!`)]);
});

test("after a failure the whole text is sent again", async () => {
  const { sender, line } = connect();
  line.isBroken = true;
  await expect(sender.send(createLongDraft(long), "1")).rejects.toThrow("The disk is full.");
  line.isBroken = false;
  line.sentLength = 0;
  // Without the failure, this same text would cost nothing.
  await sender.send(createLongDraft(long), "2");
  expect(line.sentLength).toBe(long.length);
});
