/*
 * Runs the store of delete codes against a fake `localStorage` and a bare event target as the
 * window. Each test starts with nothing stored and one subscribed listener, so both the stored
 * text and the number of notices can be checked.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  forgetDeleteCodes,
  getDeleteCodeEntry,
  readDeleteCodes,
  rememberDeleteCodes,
  subscribeDeleteCodes,
} from "./delete-codes.ts";

let stored: string | null;
let onChange: () => void;

beforeEach(() => {
  stored = null;
  // A new target for each test also drops the listeners of the test before, as nothing
  // unsubscribes them.
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("localStorage", {
    getItem: () => stored,
    setItem: (_: string, value: string) => {
      stored = value;
    },
  });
  onChange = vi.fn();
  subscribeDeleteCodes(onChange);
});
afterEach(() => vi.unstubAllGlobals());

function remember(
  fragment: string,
  version: number | null,
  all: string | null,
  one: string | null,
) {
  rememberDeleteCodes(fragment, version, {
    permalinkDeleteCode: all,
    permalinkVersionDeleteCode: one,
  });
}

test("each save adds its codes, and a newer code replaces the older", () => {
  remember("F", 2, null, "two");
  remember("F", 1, null, "one");
  remember("F", 2, "all", "two again");
  // A save without codes still writes and notifies, hence four calls below, but reading filters
  // its entry out.
  remember("G", 1, null, null);
  // The code for the whole workspace came with the third save and joined the same entry; versions
  // are sorted by number, not by the order of saving.
  expect(readDeleteCodes()).toEqual([
    {
      permalinkFragment: "F",
      deleteCode: "all",
      versions: [
        { version: 1, deleteCode: "one" },
        { version: 2, deleteCode: "two again" },
      ],
    },
  ]);
  expect(onChange).toHaveBeenCalledTimes(4);
});

test("codes are forgotten by version or by workspace", () => {
  // With no entries it returns before writing, so neither the storage nor the listener is touched.
  forgetDeleteCodes([{ permalinkFragment: "F" }]);
  expect(stored).toBeNull();
  expect(onChange).not.toHaveBeenCalled();

  remember("F", 1, null, "one");
  remember("F", 2, null, "two");
  remember("G", 1, "all", "one");
  forgetDeleteCodes([
    { permalinkFragment: "F", version: 1 },
    { permalinkFragment: "G", version: 1 },
  ]);
  expect(getDeleteCodeEntry("F")?.versions).toEqual([{ version: 2, deleteCode: "two" }]);
  // Naming a version leaves the code of the workspace alone, so G stays useful without any
  // versions.
  expect(getDeleteCodeEntry("G")).toMatchObject({ deleteCode: "all", versions: [] });
  // F loses its last version and has no code of its own, so its entry goes too; G is named without
  // a version and goes whole.
  forgetDeleteCodes([{ permalinkFragment: "F", version: 2 }, { permalinkFragment: "G" }]);
  expect(stored).toBe("[]");
});

test.each([
  ["{}", []],
  ['[null, {"permalinkFragment": "F", "deleteCode": null, "versions": []}]', []],
  [
    '[{"permalinkFragment": "F", "deleteCode": null, "versions": [{"version": 3, "deleteCode": "old"}, {"version": 3, "deleteCode": "new"}]}]',
    [
      {
        permalinkFragment: "F",
        deleteCode: null,
        versions: [{ version: 3, deleteCode: "new" }],
      },
    ],
  ],
])("%s is read as %j", (value, entries) => {
  stored = value;
  expect(readDeleteCodes()).toEqual(entries);
});

test("changes of other pages are heard, but only those of the codes", () => {
  // A plain event with a `key` is enough, since the handler reads nothing else of it.
  const send = (key: string | null) =>
    window.dispatchEvent(Object.assign(new Event("storage"), { key }));
  send("settings");
  expect(onChange).not.toHaveBeenCalled();
  send("sievelab-delete-codes");
  // A null key means that the whole storage was cleared, which concerns the codes as well.
  send(null);
  expect(onChange).toHaveBeenCalledTimes(2);
});
