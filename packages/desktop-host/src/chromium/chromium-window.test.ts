/*
 * Hides a window under a fake clock and checks what it asks of its framing page, once without a
 * Wayland display and once with one.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { ChromiumWindow, type WindowServices } from "./chromium-window.ts";
import type { FramePage } from "./frame-page.ts";

test.each([
  ["is minimised", "", [[{ windowState: "minimized" }]]],
  ["stays where no program could bring it back", "wayland-0", []],
])("a window that hides to close %s", async (_, wayland, changes) => {
  vi.stubEnv("WAYLAND_DISPLAY", wayland);
  vi.useFakeTimers();
  onTestFinished(() => {
    vi.unstubAllEnvs();
    vi.useRealTimers();
  });
  const setBounds = vi.fn();
  const frame = {
    session: { ended: new Promise(() => {}), on() {}, post() {} },
    size: { width: 800, height: 500 },
    on() {},
    resize() {},
    call() {},
    setBounds,
  } as unknown as FramePage;
  const options = { title: "Test", icon: null, width: 800, height: 500, minWidth: 1, minHeight: 1 };
  const window = new ChromiumWindow({} as WindowServices, Promise.resolve(frame), options);
  // This frame never reports itself minimised, so show() asks for no "normal" state.
  window.show();
  window.hide();
  // Passes the 300 ms of HIDE_DELAY and lets the promise of the page settle.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(setBounds.mock.calls).toEqual(changes);
});
