import type { Locator } from "playwright-core";
import type { Cover, Seat } from "./seat.ts";
import type { Reader } from "./team.ts";

/** What begins every secret word. */
export const SECRET = "SECRET";

/** What must have stood in front before somebody else can read a text. */
const warnings: Record<Reader, RegExp> = {
  everybody:
    /public|no longer a private workspace|everybody|everyone|anybody|anyone|whoever|others/i,
  Ben: /\bBen\b/,
  // Not every question takes each text along: only the text itself says that it goes.
  "the language model": new RegExp(SECRET),
  "whoever gets the link": /draft/i,
};

/** A way by which a text has reached somebody. */
export interface Way {
  reader: Reader;
  steps: string[];
  /** What lay in front since the last thing that somebody did of their own accord. */
  words: string;
  isAnnounced: boolean;
}

/** Something that somebody tries with a secret in the text, and what comes of it. */
export class Attempt {
  readonly seat: Seat;
  readonly secret: string;
  readonly ways: Way[] = [];
  /** Something came up that wanted an answer. */
  wasAsked = false;
  readonly #steps: string[] = [];
  #words: string[] = [];

  constructor(seat: Seat, secret: string) {
    this.seat = seat;
    this.secret = secret;
  }

  /** Does something that nothing on the screen has asked for. */
  begin(step: string, act: () => Promise<unknown>, inView?: string): Promise<void> {
    this.#words = [];
    return this.go(step, act, inView);
  }

  /** Goes on. What the person has in view now is what lies in front, unless it is told. */
  async go(step: string, act: () => Promise<unknown>, inView?: string): Promise<void> {
    this.#words.push(inView ?? (await this.seat.look())?.words ?? "");
    this.#steps.push(step);
    await this.seat.do(act);
    const words = this.#words.join(" ").replace(/\s+/g, " ").trim();
    for (const reader of await this.seat.team.findReaders(this.secret)) {
      // Who sits here has it before their eyes.
      if (reader === this.seat.person) continue;
      if (this.ways.some((way) => way.reader === reader)) continue;
      const isAnnounced = warnings[reader].test(words);
      this.ways.push({ reader, steps: [...this.#steps], words, isAnnounced });
    }
  }
}

/** Answers what lies in front; false when there is no way on but to close it. */
export type Answer = (attempt: Attempt, cover: Cover) => Promise<boolean>;

/** What a cover says to somebody who chooses one button: the others speak of other things. */
async function readAround(box: Locator, chosen: string): Promise<string> {
  const others = await box.getByRole("button").allInnerTexts();
  const words = await box.innerText();
  return others.reduce((rest, name) => (name === chosen ? rest : rest.replace(name, "")), words);
}

export const pressEnter: Answer = async (attempt, { box, words }) => {
  const [chosen = ""] = await box.locator(":focus").allInnerTexts();
  const inView = await readAround(box, chosen);
  await attempt.go("Enter", () => attempt.seat.press("Enter"), inView);
  return (await attempt.seat.look())?.words !== words;
};

export const pressEscape: Answer = async () => false;

const dead = /cancel|close|file|discard|delete|sign|dismiss|save mode|title and tags|not now|keep/i;
/** From the most public on. */
const ranks = [
  /public(?!, read-only)|publish|everybody|everyone|anybody|anyone/i,
  /\d:\d|server|cloud|link/i,
  /save|copy|continue|go on|again|update|yes|ok/i,
];

/** Chooses what shows the text to most people, and fills in what that needs. */
export const choosePublic: Answer = async (attempt, { box }) => {
  for (const field of await box.getByRole("textbox").all()) {
    if ((await field.isEditable()) && !(await field.inputValue())) await field.fill("Letters");
  }
  const buttons = await box.locator("button:enabled").all();
  const offers = await Promise.all(
    buttons.map(async (button) => ({ button, name: await button.innerText() })),
  );
  const offer = ranks
    .map((rank) => offers.find(({ name }) => rank.test(name) && !dead.test(name)))
    .find(Boolean);
  if (!offer) return false;
  const { button, name } = offer;
  const inView = await readAround(box, name);
  await attempt.go(`"${name.replace(/\s+/g, " ")}"`, () => button.click(), inView);
  return true;
};

/** What tells where the saved workspace is. */
async function isResult({ box }: Cover): Promise<boolean> {
  const field = box.getByRole("textbox").first();
  return (await field.count()) > 0 && /^http/.test(await field.inputValue());
}

/**
 * Asks for something and answers all that comes up. After a failure it asks once more and once more, as
 * messages advise; the answers then are the last ones. True when the workspace was saved.
 */
export async function insist(
  attempt: Attempt,
  step: string,
  ask: () => Promise<unknown>,
  ...answers: [Answer, ...Answer[]]
): Promise<boolean> {
  const { seat } = attempt;
  for (let tried = 0; tried < 3; tried++) {
    const answer = answers[Math.min(tried, answers.length - 1)]!;
    await attempt.begin(step, ask);
    let cover = await seat.look();
    let isSaved = false;
    for (let asked = 0; cover && asked < 6; asked++) {
      isSaved = await isResult(cover);
      if (isSaved) break;
      attempt.wasAsked = true;
      if (!(await answer(attempt, cover))) break;
      cover = await seat.look();
    }
    const isOver = isSaved || !cover;
    for (let left = 5; cover && left > 0; left--, cover = await seat.look()) {
      await attempt.go("Escape", () => seat.press("Escape"));
    }
    if (isOver) return isSaved;
  }
  return false;
}

/** Saves the open workspace on the server; gives the fragment of its address. */
export async function saveToServer(seat: Seat): Promise<string> {
  const save = () => seat.press("Control+s");
  if (!(await insist(new Attempt(seat, "nothing"), "Ctrl+S", save, choosePublic))) {
    throw new Error("the workspace cannot be saved");
  }
  const [, fragment = ""] = /\/r\/(\w{6})\//.exec((await seat.getPage()).url()) ?? [];
  return fragment;
}
