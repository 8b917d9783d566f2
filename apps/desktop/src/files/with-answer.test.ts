/*
 * Plays a disk that stays silent, with fake timers in place of the 20 seconds, and then one that
 * answers late.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { withAnswer } from "./with-answer.ts";

test("nobody waits for a disk that does not answer, nor asks it again before it does", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let answer = () => {};
  let isAwaited = true;
  const step = vi.fn(async (signal: AbortSignal) => {
    await new Promise<void>((resolve) => (answer = resolve));
    isAwaited = !signal.aborted;
  });
  const silence = expect(withAnswer("/net/a", step)).rejects.toThrow("The disk does not answer.");
  await vi.advanceTimersByTimeAsync(20_000);
  await silence;
  // "/net/b" shares its folder with the step that hangs, so it is refused without a second call;
  // "/home" is not affected.
  await expect(withAnswer("/net/b", step)).rejects.toThrow("The disk does not answer.");
  expect(step).toHaveBeenCalledTimes(1);
  expect(await withAnswer("/home/a", async () => "there")).toBe("there");

  answer();
  await vi.advanceTimersByTimeAsync(0);
  // The late step finds its signal aborted, and its end takes "/net" off the silent folders.
  expect(isAwaited).toBe(false);
  expect(await withAnswer("/net/b", async () => "back")).toBe("back");
});
