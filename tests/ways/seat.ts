import { chmodSync, existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import type { Frame, Locator, Page } from "playwright-core";
import { type Application, createProfile, startApplication } from "../support/application.ts";
import { addKeyring } from "../support/sign-in.ts";
import type { Team } from "./team.ts";

const covers =
  "dialog[open], [role=dialog]:not([data-closed]), [role=alertdialog]:not([data-closed])";
const notices = "[aria-label=Notifications]";
const pattern = { name: "Regular expression" };
const text = { name: "Test String" };

/** How long something may take to begin, and how long nothing happens when it is over. */
const BEGINNING = 2500;
const CALM = 250;

/** How long to wait for what is sure to come, in milliseconds. */
const PATIENCE = 60_000;

export type SaveMode = "Public" | "Locked" | "Private";

/** What lies in front of the work, and asks for an answer. */
export interface Cover {
  words: string;
  box: Locator;
}

/** A place in front of a computer with the team's window, for one person after the other. */
export class Seat {
  readonly team: Team;
  readonly #profile = createProfile();
  #application!: Application;
  /** The page that was in view last. */
  #page: Frame | null = null;
  /** Null while it is not known: the account may bring its own along. */
  #saveMode: SaveMode | null = null;

  constructor(team: Team) {
    this.team = team;
  }

  async open(): Promise<void> {
    const { folder } = this.#profile;
    const session = join(folder, "SieveLab Enterprise/session");
    mkdirSync(session, { recursive: true });
    const index = { version: 1, upstream: this.team.origin, activeId: null, tabs: [] };
    writeFileSync(join(session, "index.json"), JSON.stringify(index));
    // The browser only notes what it is to open, and nobody chooses a file.
    const programs = { "xdg-open": `printf %s "$1" > "$0.address"`, zenity: "exit 1" };
    for (const [name, script] of Object.entries(programs)) {
      writeFileSync(join(folder, name), `#!/bin/sh\n${script}\n`);
      chmodSync(join(folder, name), 0o700);
    }
    await this.#start();
  }

  /** Quits the program and starts it again. */
  async restart(): Promise<void> {
    await this.#application.quit();
    await this.#start();
  }

  async takePicture(path: string): Promise<void> {
    await this.#application.window.screenshot({ path });
  }

  async close(): Promise<void> {
    await this.#application?.kill();
    await this.#profile.remove();
  }

  async getPage(): Promise<Frame> {
    this.#page = await this.#application.getEditor();
    return this.#page;
  }

  /** Leaves one empty tab. */
  async clear(): Promise<void> {
    const { shell } = this.#application;
    this.team.away = "never";
    const question = shell.getByRole("button", { name: "Close tab", exact: true });
    for (let page = await this.getPage(); await this.#isUsed(page); page = await this.getPage()) {
      await this.press("Control+w");
      await until(async () => {
        if (await question.isVisible()) await question.click();
        return page.isDetached();
      });
    }
    if (await this.look()) throw new Error("something stays in front of an empty tab");
  }

  /** Somebody sits down: signs in, unless they are already, or has nobody signed in. */
  async be(name: "Anna" | "Ben" | null, saveMode?: SaveMode): Promise<void> {
    let page = await this.getPage();
    const account = (who: string | null) =>
      page.getByRole("button", { name: who ?? "Account", exact: true });
    if (!(await account(name).isVisible())) {
      if (!(await account(null).isVisible())) await this.#signOut(page);
      page = await this.getPage();
      await account(null).waitFor();
      if (name) {
        await this.#signIn(page, name);
        page = await this.getPage();
        await account(name).waitFor();
        this.#saveMode = null;
      }
    }
    if (saveMode && saveMode !== this.#saveMode) await this.chooseSaveMode(saveMode);
  }

  async chooseSaveMode(saveMode: SaveMode): Promise<void> {
    await this.choose("Save Mode", saveMode);
    this.#saveMode = saveMode;
  }

  /** Chooses something in the settings. */
  async choose(setting: string, value: string): Promise<void> {
    const page = await this.getPage();
    await this.press("Control+Shift+Comma");
    const settings = page.getByRole("dialog");
    await settings.getByRole("textbox").first().fill(setting);
    await settings.getByRole("button", { name: value, exact: true }).click();
    await this.press("Escape", "Escape");
    await settings.waitFor({ state: "detached" });
  }

  /** Follows a link to the team's server into a tab of its own. */
  async openLink(path: string): Promise<void> {
    const { shell, startAgain } = this.#application;
    const tabs = shell.getByRole("tab");
    const count = await tabs.count();
    await startAgain(`sievelab-enterprise://open?url=${encodeURIComponent(path)}`);
    await tabs.nth(count).and(shell.locator("[aria-selected=true]")).waitFor();
    // Its page may come a moment after its tab.
    const address = new RegExp(path);
    await until(async () => address.test((await this.getPage()).url()));
  }

  /** As the owner of the open workspace. */
  async switchOffPrivacy(): Promise<void> {
    const page = await this.getPage();
    await page.getByRole("button", { name: "Manage Workspace" }).click();
    const item = page.getByRole("menuitemcheckbox", { name: "Private workspace" });
    await this.do(() => item.click());
    await this.press("Escape");
  }

  async selectFirstTab(): Promise<void> {
    await this.#application.shell.getByRole("tab").first().click();
  }

  /** Has a word stand in the test text, which is changed in any case. */
  async write(word: string): Promise<void> {
    const page = await this.getPage();
    const field = page.getByRole("textbox", text);
    if ((await field.innerText()).includes(word)) {
      await field.press("Control+End");
      await this.#application.window.keyboard.type("!");
    } else {
      await page.getByRole("textbox", pattern).fill("a+");
      await field.fill(word);
    }
    // The page takes it in a moment later.
    await sleep(CALM);
  }

  async press(...keys: string[]): Promise<void> {
    for (const key of keys) await this.#application.window.keyboard.press(key);
  }

  async type(keys: string, delay = 0): Promise<void> {
    await this.#application.window.keyboard.type(keys, { delay });
  }

  /** The foremost of what lies in front; null when the work is free. */
  async look(): Promise<Cover | null> {
    const { window, shell } = this.#application;
    const page = this.#page?.isDetached() === false ? this.#page : await this.getPage();
    const found = await Promise.all([window, shell, page].map(findCover));
    return found.find(Boolean) ?? null;
  }

  /** What short notices say. */
  async readNotices(): Promise<string> {
    const all = await this.#page?.locator(notices).allInnerTexts();
    return all?.join(" ").trim() ?? "";
  }

  /** Does something and waits until all that follows is over. */
  async do(act: () => Promise<unknown>): Promise<void> {
    const read = async () => {
      const words = [(await this.look())?.words, await this.readNotices()];
      return JSON.stringify([...words, this.team.requests]);
    };
    let before = await read();
    await act();
    const start = Date.now();
    let hasBegun = false;
    for (let calmSince = start; Date.now() - start < PATIENCE; await sleep(50)) {
      // A page may be replaced meanwhile.
      const now = await read().catch(() => "");
      if (now !== before || this.team.requests.open > 0 || /Please wait|Opening…/.test(now)) {
        hasBegun = true;
        calmSince = Date.now();
      }
      before = now;
      if (Date.now() - calmSince > (hasBegun ? CALM : BEGINNING)) return;
    }
  }

  async #start(): Promise<void> {
    const environment = addKeyring(this.#profile.folder);
    this.#application = await startApplication(this.#profile.folder, {
      edition: "team",
      environment,
    });
    this.#application.window.setDefaultTimeout(PATIENCE);
    this.#page = null;
  }

  /** Whether there is more than one empty tab. */
  async #isUsed(page: Frame): Promise<boolean> {
    if ((await this.#application.shell.getByRole("tab").count()) > 1) return true;
    const isNew = new URL(page.url()).pathname === "/";
    return !isNew || /a\+/.test(await page.getByRole("textbox", pattern).innerText());
  }

  async #signIn(page: Frame, name: string): Promise<void> {
    const noted = join(this.#profile.folder, "xdg-open.address");
    rmSync(noted, { force: true });
    await page.getByRole("button", { name: "Account", exact: true }).click();
    await page.getByRole("menuitem", { name: "Sign in" }).click();
    await until(() => existsSync(noted) && URL.canParse(readFileSync(noted, "utf8")));
    const address = readFileSync(noted, "utf8");
    await this.#application.startAgain(await this.team.enterName(address, name));
  }

  async #signOut(page: Frame): Promise<void> {
    await page.getByRole("button", { name: /^(Anna|Ben)$/ }).click();
    await page.getByRole("menuitem", { name: "Sign out" }).click();
    await this.#application.shell.getByRole("button", { name: "Sign out" }).click();
    await until(() => page.isDetached());
  }
}

async function findCover(layer: Page | Frame): Promise<Cover | null> {
  const all = layer.locator(covers);
  const index = await all.evaluateAll(
    (boxes, around) => boxes.findLastIndex((box) => box.checkVisibility() && !box.closest(around)),
    notices,
  );
  // It may be gone by now.
  const words = index < 0 ? undefined : (await all.allInnerTexts())[index];
  return words === undefined ? null : { words, box: all.nth(index) };
}

async function until(isTrue: () => boolean | Promise<boolean>): Promise<void> {
  for (const end = Date.now() + PATIENCE; !(await isTrue()); await sleep(30)) {
    if (Date.now() > end) throw new Error("it does not come");
  }
}
