import type { Desk } from "./desk.ts";
import { clickPattern, type Pair } from "./pairs.ts";

/** Nothing that a user would try brings the keyboard back. */
export const DEAF = "nothing but a restart";

const cures = {
  "a click into the pattern": clickPattern,
  Escape: (desk: Desk) => desk.press("Escape"),
  "a click on another tab": (desk: Desk) => desk.click("shell", "[role=tab][aria-selected=false]"),
  "a click on the tab": (desk: Desk) => desk.click("shell", "[role=tab][aria-selected=true]"),
};

/** Says what does not work after something has happened; nothing when all does. */
export async function tryPair(desk: Desk, { state, event }: Pair): Promise<string> {
  await prepare(desk);
  const { enter, shows, isHeld } = state;
  await enter(desk);
  if (shows && !(await desk.until(({ covers }) => shows.test(covers.join())))) {
    throw new Error("its state does not come");
  }
  await event(desk);
  if (isHeld) await desk.do("sleep", 0.3, "mouseup", 1);
  const fault = await findFault(desk);
  if (fault) return `${fault}; back after ${await findCure(desk)}`;
  const hasPattern = await isAt(desk, "[role=textbox]", "Regular expression");
  if (!hasPattern || (await canUsePattern(desk))) return "";
  return `a click into the pattern does not help; back after ${await findCure(desk)}`;
}

/** Has two tabs, the one in view with a pattern and the cursor in it. */
async function prepare(desk: Desk): Promise<void> {
  const { tabs, covers, focus } = await desk.look();
  const isTired = tabs === 0 || tabs > 8 || covers.length > 0;
  if (isTired) await desk.start();
  if (isTired || tabs < 2 || !(await isAt(desk, "a[aria-current]", "Match"))) {
    await desk.press("ctrl+t");
    await desk.settle();
  } else if (focus.includes("Regular expression")) {
    // The pair before has left it so.
    return;
  }
  if (!(await canUsePattern(desk))) throw new Error("no pattern to begin with");
}

async function findFault(desk: Desk): Promise<string> {
  for (let closed = 0; closed < 8; closed++) {
    const { covers, focus } = await desk.settle();
    const cover = covers.at(-1);
    if (!cover) break;
    const dismiss = async () => {
      await desk.press(cover.startsWith("message") ? "Return" : "Escape");
      // It may have a menu of its own in front.
      if (cover === "file dialog") await desk.press("Escape");
      // In the search of a list, Escape first leads back to what one types in.
      return desk.until((now) => now.covers.join() !== covers.join() || now.focus !== focus);
    };
    // The system's dialog may not have been on the screen yet.
    const hasAnswered = (await dismiss()) || (cover === "file dialog" && (await dismiss()));
    if (!hasAnswered) return `"${cover.replace(/\s+/g, " ")}" does not take its key`;
  }
  if (await canType(desk)) return "";
  // A button may have the focus, as after its menu. Then this opens the list of shortcuts.
  await desk.press("question");
  const isAlive = await desk.until(({ covers }) => /Shortcuts/.test(covers.join()));
  if (isAlive) await desk.press("Escape");
  return isAlive ? "" : `letters go nowhere (focus: ${(await desk.look()).focus || "none"})`;
}

async function findCure(desk: Desk): Promise<string> {
  for (const [name, cure] of Object.entries(cures)) {
    await cure(desk).catch(() => {});
    await desk.settle();
    if (await canType(desk)) return name;
  }
  return DEAF;
}

let typed = 0;

/** Types something and tells whether a field got it. */
async function canType(desk: Desk): Promise<boolean> {
  const { text } = await desk.look();
  // Never the same twice: it may replace what another one has left selected.
  await desk.type(`q${typed++}`);
  return desk.until((now) => now.text !== text);
}

/** Whether the tab's page shows something. */
async function isAt(desk: Desk, selector: string, name: string): Promise<boolean> {
  return (await desk.locate("tab", selector, name)) !== null;
}

/** Clicks into the pattern, writes another one and tells whether it got there. */
async function canUsePattern(desk: Desk): Promise<boolean> {
  await clickPattern(desk);
  await desk.press("ctrl+a");
  await desk.type("(a)+");
  return desk.until(({ text }) => /\(a\)\+(?!q)/.test(text));
}
