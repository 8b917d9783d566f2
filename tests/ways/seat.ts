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
const text = { name: /^(Test String|Input)$/ };

/** How long something may take to begin, and how long nothing happens when it is over. */
const BEGINNING = 2500;
const CALM = 250;

/** How long to wait for what is sure to come, in milliseconds. */
const PATIENCE = 60_000;

type Person = "Anna" | "Ben";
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
  /** Who sits here, if they are signed in. */
  person: Person | null = null;

  constructor(team: Team) {
    this.team = team;
  }

  async open(): Promise<void> {
    const { folder } = this.#profile;
    const session = join(folder, "SieveLab Enterprise/session");
    mkdirSync(session, { recursive: true });
    const index = { version: 1, upstream: this.team.origin, activeId: null, tabs: [] };
    writeFileSync(join(session, "index.json"), JSON.stringify(index));
    // The browser only notes what it is to open, and who is asked for a file names the one of `saveFile`.
    const programs = {
      "xdg-open": `printf %s "$1" > "$0.address"`,
      zenity: `[ -e "$0.wanted" ] && rm "$0.wanted" && echo "$0.svlb"`,
    };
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
  async be(name: Person | null, saveMode?: SaveMode): Promise<void> {
    let page = await this.getPage();
    const account = (who: string | null) =>
      page.getByRole("button", { name: who ?? "Account", exact: true });
    if (!(await account(name).isVisible())) {
      if (!(await account(null).isVisible())) await this.#signOut(page);
      page = await this.getPage();
      await account(null).waitFor();
      if (name) {
        await page.getByRole("button", { name: "Account", exact: true }).click();
        await this.signInBy(page.getByRole("menuitem", { name: "Sign in" }), name);
        page = await this.getPage();
        await account(name).waitFor();
      }
    }
    this.person = name;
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

  /** Presses what asks for a sign-in, and goes through with it in the browser. */
  async signInBy(button: Locator, name: Person): Promise<void> {
    const noted = join(this.#profile.folder, "xdg-open.address");
    rmSync(noted, { force: true });
    await button.click();
    await until(() => existsSync(noted) && URL.canParse(readFileSync(noted, "utf8")));
    const address = readFileSync(noted, "utf8");
    await this.#application.startAgain(await this.team.enterName(address, name));
    this.person = name;
    this.#saveMode = null;
  }

  /** Follows a link to the team's server into a tab of its own. */
  async openLink(path: string): Promise<void> {
    await this.#openInTab(`sievelab-enterprise://open?url=${encodeURIComponent(path)}`);
    // Its page may come a moment after its tab.
    const address = new RegExp(path);
    await until(async () => address.test((await this.getPage()).url()));
  }

  /** Saves the workspace to a file; gives its path. */
  async saveFile(): Promise<string> {
    const dialogs = join(this.#profile.folder, "zenity");
    writeFileSync(`${dialogs}.wanted`, "");
    await this.press("Control+Shift+s");
    const page = await this.getPage();
    await this.do(() => page.getByRole("button", { name: /^Save to file/ }).click());
    await until(() => existsSync(`${dialogs}.svlb`));
    return `${dialogs}.svlb`;
  }

  /** Opens a file as a double click does. */
  async openFile(path: string): Promise<void> {
    await this.#openInTab(path);
    const page = await this.getPage();
    await page.getByRole("textbox", pattern).getByText("a+").waitFor();
  }

  async #openInTab(address: string): Promise<void> {
    const { shell, startAgain } = this.#application;
    const tabs = shell.getByRole("tab");
    const count = await tabs.count();
    await startAgain(address);
    await tabs.nth(count).and(shell.locator("[aria-selected=true]")).waitFor();
  }

  /** Shows the owner of the open workspace what lets others read it. */
  async findPrivacySwitch(): Promise<Locator> {
    const page = await this.getPage();
    await page.getByRole("button", { name: "Manage Workspace" }).click();
    return page.getByRole("menuitemcheckbox", { name: "Private workspace", checked: true });
  }

  async switchOffPrivacy(): Promise<void> {
    const privacy = await this.findPrivacySwitch();
    await this.do(() => privacy.click());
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
      // A pipeline has patterns only in some of its layers.
      const patterns = page.getByRole("textbox", pattern);
      if (await patterns.isVisible()) await patterns.fill("a+");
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
