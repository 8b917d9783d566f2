import type { BridgeHost } from "@sievelab/desktop-host";
import type { DesktopDraftCheckpoint, DraftTextChange } from "@sievelab/schemas";
import { expect, test, vi } from "vitest";
import { DraftTexts } from "../session/draft-texts.ts";
import { createContent, createDraft } from "../test-support/drafts.ts";
import { DraftLine } from "./draft-line.ts";

/** A page's line and a shell at its other end; between them goes only JSON. */
function connect(texts = new DraftTexts()) {
  const received: unknown[] = [];
  const pauses: (() => void)[] = [];
  const counter = { sentLength: 0, isBroken: false };
  // No time is left in this pause, so each further piece has to ask for a new one.
  const pause: IdleDeadline = { didTimeout: false, timeRemaining: () => 0 };
  vi.stubGlobal("requestIdleCallback", (callback: IdleRequestCallback) =>
    pauses.push(() => callback(pause)),
  );
  const host: Pick<BridgeHost, "send" | "request"> = {
    send(_, change) {
      counter.sentLength += (change as DraftTextChange).insert.length;
      // The copy keeps the two ends from sharing objects, and shows that a piece cut within a
      // surrogate pair survives JSON.
      texts.change(JSON.parse(JSON.stringify(change)));
    },
    async request(channel, ...values) {
      // Only requests fail; text changes still arrive, as they are sent without an answer.
      if (counter.isBroken) throw new Error("The disk is full.");
      if (channel === "desktop:read-draft-text") {
        return JSON.parse(JSON.stringify(texts.readPiece(String(values[0]), Number(values[1]))));
      }
      received.push(texts.insertInto(JSON.parse(JSON.stringify(values[0]))));
    },
  };
  const line = new DraftLine(host as BridgeHost);
  const send = (draft: DesktopDraftCheckpoint, isUrgent = false) =>
    line.send("desktop:checkpoint", draft, isUrgent);
  return { line, send, received, counter, pauses };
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
const other = "-2026 📜".repeat(10_000);

test("drafts arrive whole, though only what has changed of a long text is sent", async () => {
  const { send, received, counter, pauses } = connect();
  // Each step builds on the texts left by the one before. The third puts 3 characters in the place
  // of 6, so the way back costs 6. A text at a new place is sent whole, and a draft without it
  // makes both ends forget it, which is why the last step pays the full length again.
  const steps: [draft: DesktopDraftCheckpoint, sentLength: number][] = [
    [createLongDraft(long), long.length],
    [createLongDraft(long), 0],
    [createLongDraft(`${long.slice(0, 999)}###${long.slice(1005)}`), 3],
    [createLongDraft(long), 6],
    [createLongDraft(`${long.slice(0, 999)}${other}${long.slice(1005)}`), other.length],
    [createLongDraft(long), 6],
    [createLongDraft("short", `x${long}`), long.length + 1],
    [createLongDraft("short"), 0],
    [createLongDraft("short", long), long.length],
  ];
  for (const [draft, sentLength] of steps) {
    counter.sentLength = 0;
    const sent = send(draft);
    await vi.waitFor(() => {
      // Emptying the list first leaves room for the waits that these callbacks bring about.
      for (const goOn of pauses.splice(0)) goOn();
      expect(received.at(-1)).toEqual(draft);
    });
    await sent;
    expect(counter.sentLength).toBe(sentLength);
  }
});

test("a long text reaches the shell also from a page that is never idle", async () => {
  const { send, received } = connect();
  // Nobody runs the collected callbacks here, so the line's own timer has to end each wait.
  await send(createLongDraft(long));
  expect(received).toEqual([createLongDraft(long)]);
});

test("a draft that the shell waits for does not wait for the page, nor does the one before it", async () => {
  const { send, received } = connect();
  const first = send(createLongDraft(long));
  // Both calls are made before the first piece goes out, so the first draft is hurried along too,
  // yet still arrives first.
  await send(createLongDraft(`${long}!`), true);
  await first;
  expect(received).toEqual([createLongDraft(long), createLongDraft(`${long}!`)]);
});

test("after a failure the whole text is sent again", async () => {
  const { send, counter } = connect();
  counter.isBroken = true;
  await expect(send(createLongDraft(long), true)).rejects.toThrow("The disk is full.");
  counter.isBroken = false;
  counter.sentLength = 0;
  await send(createLongDraft(long), true);
  // The shell did get the text before the request failed, but the line no longer relies on that
  // and sends all 240,000 units.
  expect(counter.sentLength).toBe(long.length);
});

test("a page gets its long texts in pieces, and sends back only what it changes in them", async () => {
  const texts = new DraftTexts();
  const { line, send, received, counter } = connect(texts);
  // Pieces end within characters that take two units.
  const huge = `.${"😀".repeat(1_200_000)}`;
  const { workspace } = createLongDraft("short", huge);
  // What is handed over holds only a reference to the 2,400,001 units of the long text.
  const handedOver = JSON.stringify(texts.handOver({ workspace }));
  expect(handedOver.length).toBeLessThan(2000);
  expect(await line.receive(JSON.parse(handedOver))).toEqual({ workspace });
  await send(createLongDraft("short", `${huge}!`), true);
  // Reading the text has also noted it as held, so only the exclamation mark goes back.
  expect(counter.sentLength).toBe(1);
  expect(received).toEqual([createLongDraft("short", `${huge}!`)]);
});
