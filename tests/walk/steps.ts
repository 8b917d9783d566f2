import { setTimeout as sleep } from "node:timers/promises";
import type { Frame } from "playwright-core";
import type { Application } from "../support/application.ts";
import type { Chance } from "./chance.ts";
import { inputs, keys, modes, windowSizes } from "./inputs.ts";

/** Where a step is done, and by whom. */
export interface Walk {
  application: Application;
  editor: Frame;
  chance: Chance;
  /** The pause between two keys, in milliseconds. */
  pace: number;
  /** Writes down what is about to be done. */
  note(step: string): void;
}

/** How long something may take to become clickable, in milliseconds: then it lies under something else. */
const patience = { timeout: 1500 };

const clickable = [
  ...["button", "a", "[role=tab]", "[role^=menuitem]", "[role=option]", "[role=switch]"],
  ...["[role=checkbox]", "[role=radio]", "[role=slider]", "[role=combobox]", "[role=treeitem]"],
]
  .map((selector) => `${selector}:visible`)
  .join(", ");

/** What would end the walk, or leave the program. */
const avoided =
  /quit|close window|exit|minimi[sz]e|full ?screen|developer|inspect|reload|website|report (a|an) (bug|issue)/i;

async function clickSomething({ application, editor, chance, note }: Walk): Promise<void> {
  const page = chance.below(6) === 0 ? application.shell : editor;
  const targets = page.locator(clickable);
  const count = await targets.count();
  if (count === 0) return;
  const target = targets.nth(chance.below(count));
  // Another page may come meanwhile that has fewer of them.
  const name = await target.evaluate(
    (element) =>
      (element.getAttribute("aria-label") || element.textContent || element.tagName)
        .trim()
        .slice(0, 60),
    undefined,
    patience,
  );
  if (avoided.test(name)) return;
  const button = chance.below(12) === 0 ? "right" : "left";
  note(`click "${name}"${button === "right" ? " with the right button" : ""}`);
  await target.click({ ...patience, button });
}

async function typeInto(field: string, walk: Walk): Promise<void> {
  const { application, editor, chance, note } = walk;
  const target = editor.getByRole("textbox", { name: field, exact: true }).first();
  if (!(await target.isVisible())) return;
  const text = chance.pick(inputs[field]!);
  const replaces = chance.below(2) === 0;
  note(`click into "${field}", ${replaces ? "Control+a, " : ""}type ${JSON.stringify(text)}`);
  await target.click(patience);
  if (replaces) await application.window.keyboard.press("Control+a");
  await type(text, walk);
}

/** Types as a keyboard does: by the clock, without waiting for the page to take the last key. */
async function type(text: string, { application, chance, pace }: Walk): Promise<void> {
  const { keyboard } = application.window;
  const presses: Promise<void>[] = [];
  for (const letter of text) {
    const hasKey = /[ -~\n\t]/.test(letter);
    const key = { "\n": "Enter", "\t": "Tab", " ": "Space" }[letter] ?? letter;
    presses.push(hasKey ? keyboard.press(key) : keyboard.insertText(letter));
    await sleep(pace / 2 + chance.below(pace));
  }
  await Promise.all(presses);
}

async function pressKey({ application, chance, note }: Walk): Promise<void> {
  const key = chance.pick(keys);
  note(`press ${key}`);
  await application.window.keyboard.press(key);
}

export async function openMode(
  mode: string,
  { editor, note }: Walk,
  limit?: { timeout: number },
): Promise<void> {
  note(`open "${mode}"`);
  await editor.getByRole("link", { name: mode, exact: true }).first().click(limit);
}

async function resizeWindow({ application, chance, note }: Walk): Promise<void> {
  const size = chance.pick(windowSizes);
  note(`window ${size.width} × ${size.height}`);
  await application.window.setViewportSize(size);
}

async function leaveEverything({ application, note }: Walk): Promise<void> {
  note("Escape twice");
  await application.window.keyboard.press("Escape");
  await application.window.keyboard.press("Escape");
}

/** What a step may be, each as often as a hurried person does it. */
const steps: readonly [number, (walk: Walk) => Promise<void>][] = [
  [16, clickSomething],
  [8, (walk) => typeInto("Regular expression", walk)],
  [6, (walk) => typeInto("Test String", walk)],
  [3, (walk) => typeInto("Replacement", walk)],
  [8, pressKey],
  [2, (walk) => openMode(walk.chance.pick(modes), walk, patience)],
  [1, resizeWindow],
  [1, leaveEverything],
];

const deck = steps.flatMap(([weight, step]) => Array<typeof step>(weight).fill(step));

export async function takeStep(walk: Walk): Promise<void> {
  try {
    await walk.chance.pick(deck)(walk);
  } catch (error) {
    // Something lay over it, or it went away: a person would have seen that.
    if (!/Timeout|detached|not attached|closed/.test(String(error))) throw error;
    walk.note("  (could not)");
  }
}
