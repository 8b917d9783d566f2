/*
 * Checks which bindings are active, which clash and which handlers run, on the registry alone: no
 * key event or component takes part. What is bound lives in one value of the registry's module,
 * shared by the tests, so a helper binds and keeps each withdrawal for `afterEach`. Handlers write
 * their owner into `ran`, whose order shows the order of the calls.
 */
import { afterEach, expect, test, vi } from "vitest";
import {
  type BoundaryPath,
  dispatchShortcut,
  getActiveShortcutBindings,
  hasExclusiveShortcutScope,
  isCommandAvailable,
  registerShortcuts,
  runCommand,
  type ShortcutScopeMode,
  subscribeShortcuts,
} from "./shortcut-registry.ts";
import { shortcuts } from "./shortcuts.ts";

const page: BoundaryPath = [];
const dialog: BoundaryPath = [Symbol("dialog")];
/**
 * Starts with the dialog's own symbol, so the dialog's boundary encloses the question and not the
 * other way round. A second `Symbol("dialog")` would be a different boundary.
 */
const question: BoundaryPath = [...dialog, Symbol("question")];

const withdrawals: (() => void)[] = [];
const ran: string[] = [];
afterEach(() => {
  for (const withdraw of withdrawals.splice(0)) withdraw();
  ran.length = 0;
});

/** Binds shortcuts to a handler that writes down `who`; a "~" in front of a name allows duplicates. */
function bind(
  who: string,
  names: string,
  boundaryPath = page,
  mode: ShortcutScopeMode = "merge",
): () => void {
  const bindings = names.split(" ").map((name) => ({
    shortcut: shortcuts[name.replace("~", "") as keyof typeof shortcuts],
    handler: () => ran.push(who),
    allowDuplicateShortcut: name.startsWith("~"),
  }));
  const withdraw = registerShortcuts(bindings, boundaryPath, mode);
  withdrawals.push(withdraw);
  return withdraw;
}

/**
 * Gives the shared array itself, emptied at the next call, so compare the result before running
 * another command.
 */
function run(name: keyof typeof shortcuts): string[] {
  ran.length = 0;
  runCommand(name);
  return ran;
}

const getActiveNames = () => getActiveShortcutBindings().map(({ shortcut }) => shortcut.name);

test("a shortcut is bound once among what can be visible together", () => {
  const onChange = vi.fn();
  withdrawals.push(subscribeShortcuts(onChange));
  const withdraw = bind("tabs", "renameTab");
  const inSeveral = "Shortcut 'renameTab' is registered in multiple active scopes";
  expect(() => bind("other tabs", "renameTab")).toThrow(inSeveral);
  expect(() => bind("dialog", "escape escape")).toThrow(
    "Shortcut 'escape' is registered multiple times in one scope",
  );
  // Both refused scopes threw before the list was set, so the listener heard of the first binding
  // alone.
  expect(onChange).toHaveBeenCalledTimes(1);

  // A dialog's own boundary sets it apart from the page, but nothing does so with a global scope.
  bind("dialog", "renameTab", dialog, "exclusive");
  expect(() => bind("page", "renameTab", page, "global")).toThrow(inSeveral);
  expect(() => bind("in the dialog", "renameTab", dialog)).toThrow(inSeveral);
  withdraw();
  bind("tabs again", "renameTab");
  bind("and again", "~renameTab");
});

test("dialogs hide what is behind them, but for global bindings", () => {
  bind("page", "renameTab showDebugger");
  bind("settings", "showSettings", page, "global");
  expect(getActiveNames()).toEqual(["showSettings", "renameTab", "showDebugger"]);
  bind("list in the dialog", "upArrow", dialog);
  const closeDialog = bind("dialog", "escape", dialog, "exclusive");
  // The path `[dialog]` does not enclose the empty path of the page, so the page's two names go
  // while the global one stays.
  expect(getActiveNames()).toEqual(["escape", "upArrow", "showSettings"]);
  const closeQuestion = bind("question", "addUnitTest", question, "exclusive");
  expect(getActiveNames()).toEqual(["addUnitTest", "showSettings"]);
  expect(isCommandAvailable("renameTab")).toBe(false);
  expect(run("renameTab")).toEqual([]);
  closeQuestion();
  expect(hasExclusiveShortcutScope()).toBe(true);
  closeDialog();
  expect(hasExclusiveShortcutScope()).toBe(false);
  expect(getActiveNames()).toEqual(["upArrow", "showSettings", "renameTab", "showDebugger"]);
});

test("a shortcut goes on to older bindings, until one allows duplicates", () => {
  bind("page", "escape");
  bind("dialog", "escape", dialog, "exclusive");
  expect(run("escape")).toEqual(["dialog", "page"]);
  // The boundary already permits this third `escape`; the "~" is here to end the run after the
  // question's handler.
  bind("question", "~escape", question, "exclusive");
  expect(run("escape")).toEqual(["question"]);
});

test("of two names with the same keys the newest runs", () => {
  bind("pipeline", "runTextPipeline");
  bind("unit tests", "runUnitTests");
  const onMatch = vi.fn();
  // Both names have Enter as their fallback key. The newest scope is found first, and from there
  // on the name decides, so the pipeline's handler is not reached.
  dispatchShortcut(({ fallback }) => fallback.key === "Enter", onMatch);
  expect(ran).toEqual(["unit tests"]);
  expect(onMatch).toHaveBeenCalledOnce();
});
