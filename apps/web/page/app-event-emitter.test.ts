/*
 * Pins down in which order listeners hear, when changes to them take effect and what is reported.
 * The helper turns a string such as "AB" into listeners added in that order, and its `emit`
 * returns the emitter's answer together with the names heard. Console errors are mocked for each
 * test, since repeated listeners and leaks are logged there and not thrown.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type AppEvent, AppEventEmitter } from "./app-event-emitter.ts";

beforeEach(() => {
  vi.spyOn(console, "error").mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
});

/** An emitter with listeners that write their names down, and some that also do something. */
function createEmitter(names: string, actions: Record<string, (event: AppEvent) => void> = {}) {
  const emitter = new AppEventEmitter();
  const heard: string[] = [];
  const listeners = new Map(
    [...names].map((name) => [
      name,
      (event: AppEvent, value: string) => {
        // Written down before the action runs, so a listener that stops the emission is still in
        // the record.
        heard.push(name + value);
        actions[name]?.(event);
      },
    ]),
  );
  for (const listener of listeners.values()) emitter.on("edit", listener);
  const emit = (value = "") => {
    // All listeners share this array; emptied here, it holds one emission at a time.
    heard.length = 0;
    return [emitter.emit("edit", value), heard.join()];
  };
  return { emitter, listeners, emit };
}

test("the newest listener hears first and can keep the older ones from hearing", () => {
  expect(createEmitter("").emit()).toEqual([false, ""]);
  expect(createEmitter("ABC").emit("1")).toEqual([true, "C1,B1,A1"]);
  const stopping = createEmitter("ABC", { B: (event) => event.stopPropagation() });
  expect(stopping.emit()).toEqual([true, "C,B"]);
  // The same again, because each emission gets a new event whose stop flag begins as false.
  expect(stopping.emit()).toEqual([true, "C,B"]);
});

test("what listeners add or take away counts from the next emission", () => {
  const { emitter, listeners, emit } = createEmitter("AB", {
    B: () => {
      emitter.off("edit", listeners.get("A")!);
      emitter.on("edit", () => {});
    },
  });
  // B runs first and takes A away, yet A still hears: the emission goes on with the list that it
  // began with. In the second round A is gone, and the listeners that B added write nothing down.
  expect(emit()).toEqual([true, "B,A"]);
  expect(emit()).toEqual([true, "B"]);
});

test("a listener for one emission hears once and can be taken away before", () => {
  const emitter = new AppEventEmitter();
  // Emits from within the listener: its registration is already gone by then, so the inner
  // emission finds nobody and there is no endless recursion.
  const listener = vi.fn(() => {
    emitter.emit("edit");
  });
  emitter.once("edit", listener);
  expect(emitter.emit("edit")).toBe(true);
  expect(emitter.emit("edit")).toBe(false);
  emitter.once("edit", listener).off("edit", listener);
  expect(emitter.emit("edit")).toBe(false);
  expect(listener).toHaveBeenCalledOnce();
});

test("listeners are taken away one by one, and whoever asked is told", () => {
  const { emitter, listeners } = createEmitter("AB");
  const told = vi.fn();
  emitter.on({ removeListener: told, other: () => {} });
  emitter.off("edit", () => {});
  expect(told).not.toHaveBeenCalled();
  emitter.removeAllListeners("edit");
  expect(told.mock.calls.map(([, name, listener]) => [name, listener])).toEqual([
    ["edit", listeners.get("B")],
    ["edit", listeners.get("A")],
  ]);
  emitter.removeAllListeners();
  // Two calls from before and one for `other`. That `told` itself is taken away goes unheard,
  // because its list is deleted before the removal is announced.
  expect(told).toHaveBeenCalledTimes(3);
  const counts = ["edit", "other", "removeListener"].map((name) => emitter.listenerCount(name));
  expect(counts).toEqual([0, 0, 0]);
});

test("a listener that is added again is reported and kept once", () => {
  const emitter = new AppEventEmitter();
  function flush() {}
  emitter.on("flush:state", flush).on("flush:state", flush);
  expect(console.error).toHaveBeenLastCalledWith(
    "Listener for flush:state already added. Name: 'flush'",
  );
  // The unnamed listener makes two, and from two on the report for a repeated one has the other
  // wording.
  emitter.on("flush:state", () => {}).on("flush:state", flush);
  expect(console.error).toHaveBeenLastCalledWith(
    "Listener for flush:state added multiple times. Name: 'flush'",
  );
  expect(emitter.listenerCount("flush:state")).toBe(2);
});

test("a leak is reported once", () => {
  const emitter = new AppEventEmitter();
  // The limit begins at 500, so number 501 sets off the report and number 502 shows that it is not
  // repeated. Both are added all the same.
  for (let count = 1; count <= 502; count++) emitter.on("edit", () => {});
  expect(vi.mocked(console.error).mock.calls).toEqual([
    [
      "Possible EventEmitter memory leak detected. 501 listeners added. Use setMaxListeners() to increase limit.",
    ],
  ]);
  expect(emitter.listenerCount("edit")).toBe(502);
});

// NaN is refused because the check negates `count >= 0`; a test for `count < 0` would let it
// through. The string falls to the check of the type.
test.each([-1, Number.NaN, "5"])("%s is no limit", (count) => {
  expect(() => new AppEventEmitter().setMaxListeners(count as number)).toThrow(
    new TypeError("n must be a positive number"),
  );
});
