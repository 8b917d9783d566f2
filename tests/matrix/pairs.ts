/*
 * Crosses a table of window states with two tables of events, keyboard and mouse, and gives the
 * named pairs that the matrix run works through. The entries are actions that wait for a desk, so
 * listing pairs touches no window. A state's `enter` brings the window there, `shows` and `isHeld`
 * say what is special about it, and the event's action comes after. The order within the tables
 * counts as well: it decides which pairs are tried first.
 */
import { setTimeout as sleep } from "node:timers/promises";
import type { Desk } from "./desk.ts";

type Action = (desk: Desk) => Promise<unknown>;

/**
 * The pattern and the test string both match this, so each click on it also gives a name.
 */
const field = "[role=textbox]";
const tab = "[role=tab]";
export const clickPattern: Action = (desk) =>
  desk.click("tab", field, { name: "Regular expression" });
const clickText: Action = (desk) => desk.click("tab", field, { name: "Test String" });
/**
 * Sends nothing yet: the keys are kept until the returned action gets its desk.
 */
const press =
  (...keys: string[]): Action =>
  (desk) =>
    desk.press(...keys);
const openMenu =
  (name: string): Action =>
  (desk) =>
    desk.click("frame", "#menu-bar *", { name });

interface State {
  enter: Action;
  /** What must lie in front then; without it the event follows at once. */
  shows?: RegExp;
  /** The mouse button is down. */
  isHeld?: true;
}

/** What the window is like when something happens. */
const states: Record<string, State> = {
  "cursor in pattern": { enter: clickPattern },
  "tab menu": { enter: (desk) => desk.click("shell", tab, { button: 3 }), shows: /menu/ },
  // Its menu leaves the first tab free.
  "menu bar": { enter: openMenu("Help"), shows: /menu/ },
  "cursor in text": { enter: clickText },
  "save dialog": { enter: press("ctrl+s"), shows: /dialog/ },
  settings: { enter: press("ctrl+shift+comma"), shows: /dialog/ },
  "question Close tab": { enter: press("ctrl+w"), shows: /alertdialog/ },
  "text selected": {
    // The text is typed first so that ctrl+a has something to select.
    async enter(desk) {
      await clickText(desk);
      await desk.type("abc");
      await desk.press("ctrl+a");
    },
  },
  "flavour menu": {
    enter: (desk) => desk.click("tab", "button", { name: "Flavor:" }),
    shows: /menu|listbox|dialog/,
  },
  "flags menu": {
    enter: (desk) => desk.click("tab", "button", { name: "Regex options" }),
    shows: /menu|listbox|dialog/,
  },
  suggestions: {
    async enter(desk) {
      await desk.type("\\p{");
      await desk.press("ctrl+space");
    },
    shows: /listbox/,
  },
  "text menu": {
    enter: (desk) => desk.click("tab", field, { name: "Test String", button: 3 }),
    shows: /menu/,
  },
  "find panel": {
    async enter(desk) {
      await clickText(desk);
      await desk.press("ctrl+f");
    },
  },
  "new tab starting": { enter: press("ctrl+t") },
  "mode changing": { enter: press("alt+shift+2") },
  debugger: { enter: press("alt+shift+d"), shows: /dialog/ },
  "file dialog": { enter: press("ctrl+o"), shows: /file dialog/ },
  "tab dragged": { enter: (desk) => desk.drag("shell", tab), isHeld: true },
  "divider dragged": {
    enter: (desk) => desk.drag("tab", "[role=separator]", "Resize details"),
    isHeld: true,
  },
  tooltip: {
    async enter(desk) {
      // The pointer only moves there, without a click. No `shows` tells when the tooltip is up, so
      // the pause has to be long enough for it.
      await desk.do("mousemove", ...(await desk.find("tab", "button", "Copy to clipboard")));
      await sleep(1500);
    },
  },
  "tab renamed": { enter: press("F2") },
  submenu: {
    // The pattern in `shows` asks for "menu" twice, so the File menu alone does not count; its `s`
    // flag lets the two stand on different lines.
    async enter(desk) {
      await openMenu("File")(desk);
      await desk.click("frame", ".menu-item", { name: "Open Recent" });
    },
    shows: /menu.*menu/s,
  },
  converter: { enter: press("alt+shift+c"), shows: /dialog/ },
  "generate code": { enter: press("alt+shift+g"), shows: /dialog/ },
  diagram: { enter: (desk) => desk.click("tab", "button", { name: "Diagram" }) },
  message: { enter: (desk) => desk.open(desk.files.broken), shows: /message/ },
  "question Unsaved changes": {
    enter: (desk) => desk.click("tab", "a", { name: "Text Pipeline" }),
    shows: /alertdialog/,
  },
  "dialog over dialog": {
    async enter(desk) {
      await desk.press("ctrl+shift+comma");
      // The first dialog needs time to open, or ctrl+w could reach the window before there is
      // anything to lie over.
      await desk.settle();
      await desk.press("ctrl+w");
    },
    shows: /dialog.*dialog/s,
  },
  shortcuts: {
    async enter(desk) {
      await openMenu("Help")(desk);
      await desk.click("frame", ".menu-item", { name: "Keyboard Shortcuts" });
    },
    shows: /dialog/,
  },
  toast: { enter: (desk) => desk.click("tab", "button", { name: "Copy to clipboard" }) },
  "minimised and back": {
    async enter(desk) {
      // Kept from before, because a minimised window is no longer the active one and could not be
      // asked for afterwards.
      const window = await desk.do("getactivewindow");
      await desk.do("windowminimize", window, "sleep", 1, "windowactivate", "--sync", window);
    },
  },
  "engine loading": {
    async enter(desk) {
      await desk.click("tab", "button", { name: "Flavor:" });
      await desk.settle();
      await desk.press("Down", "Down", "Return");
    },
  },
  reloading: {
    async enter(desk) {
      await openMenu("Help")(desk);
      await desk.click("frame", ".menu-item", { name: "Reload Application" });
    },
  },
  "two messages": {
    enter: (desk) => desk.open(desk.files.broken, desk.files.broken),
    shows: /message/,
  },
};

const keyEvents: Record<string, Action> = {
  "ctrl+t": press("ctrl+t"),
  "ctrl+w": press("ctrl+w"),
  Escape: press("Escape"),
  "ctrl+Tab": press("ctrl+Tab"),
  Enter: press("Return"),
  "ctrl+s": press("ctrl+s"),
  "open with a file": (desk) => desk.open(desk.files.text),
  "ctrl+o, Escape": async (desk) => {
    await desk.press("ctrl+o");
    // Without this wait Escape could come before the file dialog and go to the window instead.
    await desk.until(({ covers }) => covers.includes("file dialog"), 4000);
    await desk.press("Escape");
  },
  "settings key": press("ctrl+shift+comma"),
  "another mode": press("alt+shift+3"),
  "Escape twice": press("Escape", "Escape"),
  undo: press("ctrl+z"),
  Alt: press("alt"),
  F10: press("F10"),
  F1: press("F1"),
  F2: press("F2"),
  "ctrl+f": press("ctrl+f"),
  "ctrl+b": press("ctrl+b"),
  "ctrl+n": press("ctrl+n"),
  "ctrl+1": press("ctrl+1"),
  "question mark": press("question"),
};

const mouseEvents: Record<string, Action> = {
  "click on other tab": (desk) => desk.click("shell", `${tab}[aria-selected=false]`),
  "flick of a tab": async (desk) => {
    const [x, y] = await desk.find("shell", tab);
    // This list hides the `press` above within the action. Together with the next line it goes out
    // as one call, so the button is down only briefly: from a tab at 100, 20 the pointer is let go
    // at 109, 21.
    const press = ["mousemove", x, y, "sleep", 0.1, "mousedown", 1, "sleep", 0.08];
    await desk.do(...press, "mousemove", x + 9, y + 1, "mouseup", 1);
  },
  "tab moved": async (desk) => {
    await desk.drag("shell", tab);
    // The drag leaves the button down, as the state "tab dragged" relies on; letting go here
    // completes the move.
    await desk.do("mouseup", 1);
  },
  "click on same tab": (desk) => desk.click("shell", `${tab}[aria-selected=true]`),
  "right click on text": (desk) => desk.click("tab", field, { name: "Test String", button: 3 }),
  "right click on tab": (desk) => desk.click("shell", tab, { button: 3 }),
  "middle click on tab": (desk) => desk.click("shell", tab, { button: 2, index: -1 }),
  "click on New tab": (desk) => desk.click("shell", "button", { name: "New tab" }),
  "double click on tab": (desk) => desk.click("shell", tab, { times: 2 }),
  "click on the rail": (desk) => desk.click("tab", "a", { name: "My workspaces" }),
  "click on menu bar": openMenu("Edit"),
  "click on a mode": (desk) => desk.click("tab", "a", { name: "Substitution" }),
};

/** A state of the window and what happens in it. */
export interface Pair {
  name: string;
  state: State;
  event: Action;
}

/** All pairs whose name fits, those first that people do most. */
export function listPairs(wanted: RegExp): Pair[] {
  // The rank adds the places in both tables, so "cursor in pattern × ctrl+t" has 0 + 0 = 0 and
  // "tab menu × ctrl+w" 1 + 1 = 2. Columns start at 0 again for the mouse events. A new entry
  // therefore belongs where its frequency puts it, not simply at the end.
  const pairs = Object.entries(states).flatMap(([stateName, state], row) =>
    // A button that is down can press nothing else.
    [keyEvents, state.isHeld ? {} : mouseEvents].flatMap((events) =>
      Object.entries(events).map(([eventName, event], column) => ({
        name: `${stateName} × ${eventName}`,
        state,
        event,
        rank: row + column,
      })),
    ),
  );
  // The sort is stable, so equal ranks stay in table order. The expression must not have the `g`
  // flag, with which `test` would go on from its last match and miss names.
  return pairs.filter(({ name }) => wanted.test(name)).sort((a, b) => a.rank - b.rank);
}
