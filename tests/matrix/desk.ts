import { execFile, execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { promisify } from "node:util";
import { root } from "../../scripts/run-step.mjs";

const run = promisify(execFile);
const hands = join(root, "tests/hands.mjs");
const program = join(root, "apps/desktop/dist/main.js");

/** The page that something is looked for in: the window's own one, the tab strip's or the tab's. */
export type Where = "frame" | "shell" | "tab";

/** What lies in the window, as far as a user would tell. */
export interface Sight {
  /** Menus, dialogs and messages, the foremost last. */
  covers: string[];
  /** All that fields contain. */
  text: string;
  tabs: number;
  /** The element that has the keyboard, or "". */
  focus: string;
  /** Something is still on its way. */
  isWaiting: boolean;
}

interface FrameSight {
  /** The views that are shown, the foremost first. */
  views: string[];
  covers: string[];
  isWaiting: boolean;
}

const readFrame = `(() => ({
  views: [...document.querySelectorAll("iframe[name^=view-]")]
    .filter((view) => !view.hidden && view.offsetWidth)
    .sort((a, b) => b.style.zIndex - a.style.zIndex).map((view) => view.name),
  covers: [...document.querySelectorAll(".menu-popup, dialog, #views[inert]")].map((cover) =>
    cover.matches("main")
      ? "file dialog"
      : (cover.matches("dialog") ? "message " : "menu ") + cover.innerText.slice(0, 30)),
  isWaiting: document.activeElement.id === "keys",
}))()`;

const readView = `(() => {
  const find = (selector) =>
    [...document.querySelectorAll(selector)].filter((one) => one.checkVisibility());
  const name = (one) => (one.ariaLabel || one.innerText || one.tagName).trim().slice(0, 30);
  const active = document.activeElement;
  return {
    covers: find("[role=dialog], [role=alertdialog], [role=menu], [role=listbox]")
      .map((cover) => cover.role + " " + name(cover)),
    text: find("input, textarea, .cm-content")
      .map((field) => field.value ?? field.innerText).join("\\n"),
    tabs: find("[role=tab]").length,
    focus: document.hasFocus() && active ? active.tagName.toLowerCase() + " " + name(active) : "",
    isWaiting: find("#app-loading").length > 0,
  };
})()`;

/** One screen with the program on it, used by a real keyboard and mouse. */
export class Desk {
  readonly files: { text: string; broken: string };
  /** What `tests/hands.mjs` keeps of the screen. */
  readonly #folder: string;
  /** How long something may take to show, in milliseconds. */
  readonly #patience: number;

  constructor(folder: string, patience: number) {
    this.#folder = join(folder, "screen");
    this.#patience = patience;
    this.files = { text: join(folder, "text.txt"), broken: join(folder, "broken.svlb") };
    mkdirSync(folder, { recursive: true });
    writeFileSync(this.files.text, "banana\n");
    writeFileSync(this.files.broken, "{}");
  }

  /** A fresh user opens a text. */
  async start(): Promise<void> {
    const start = ["start", "1280x800", "--open-test-port", this.files.text];
    await run(process.execPath, [hands, ...start], { env: this.#handsEnvironment });
    // It asks how to open the text.
    await this.until(({ covers }) => covers.length > 0, 90_000);
    await this.press("Return");
    await this.until(({ text }) => text.includes("banana"));
    await this.settle();
  }

  /** Nothing else goes on meanwhile, which could start the program anew. */
  stop(): void {
    execFileSync(process.execPath, [hands, "stop"], { env: this.#handsEnvironment });
  }

  /** Starts the program once more, as the desktop does to open files. */
  async open(...files: string[]): Promise<void> {
    const options = { env: this.#environment, stdio: "ignore" } as const;
    await once(spawn(process.execPath, [program, ...files], options), "exit");
  }

  async do(...actions: (string | number)[]): Promise<string> {
    const { stdout } = await run("xdotool", actions.map(String), { env: this.#environment });
    return stdout.trim();
  }

  async press(...keys: string[]): Promise<void> {
    await this.do("key", "--delay", 70, ...keys);
  }

  async type(text: string): Promise<void> {
    await this.do("type", "--delay", 70, "--", text);
  }

  async click(
    where: Where,
    selector: string,
    { name = "", button = 1, index = 0, times = 1 } = {},
  ): Promise<void> {
    const place = await this.find(where, selector, name, index);
    const click = ["click", "--repeat", times, "--delay", 60, button];
    await this.do("mousemove", ...place, "sleep", 0.05, ...click);
  }

  /** Presses something and moves the pointer, and keeps the button down. */
  async drag(where: Where, selector: string, name = ""): Promise<void> {
    const [x, y] = await this.find(where, selector, name);
    await this.do("mousemove", x, y, "mousedown", 1, "sleep", 0.2, "mousemove", x + 15, y);
    await this.do("sleep", 0.2, "mousemove", x + 40, y, "sleep", 0.3);
  }

  /** Where something is on the screen, as soon as it is there. */
  async find(where: Where, selector: string, name = "", index = 0): Promise<[number, number]> {
    for (const end = Date.now() + this.#patience; Date.now() < end; await sleep(300)) {
      const place = await this.locate(where, selector, name, index);
      if (place) return place;
    }
    throw new Error(`no ${name || selector}`);
  }

  /** The same at once; null when it is not there. */
  async locate(
    where: Where,
    selector: string,
    name = "",
    index = 0,
  ): Promise<[number, number] | null> {
    const view = await this.#getView(where);
    const place = await this.#read<[number, number] | null>(
      view,
      `(() => {
        const named = [...document.querySelectorAll(${JSON.stringify(selector)})].filter((one) =>
          one.checkVisibility() &&
          (one.ariaLabel || one.innerText).trim().startsWith(${JSON.stringify(name)}));
        const box = named.at(${index})?.getBoundingClientRect();
        return box
          ? [box.x + Math.min(box.width / 2, 60), box.y + Math.min(box.height / 2, 14)]
          : null;
      })()`,
    );
    const offset = await this.#read<[number, number]>(
      "",
      `(() => {
        const box = document.querySelector("iframe[name='${view}']")?.getBoundingClientRect();
        return [box?.x ?? 0, (box?.y ?? 0) + screen.height - innerHeight];
      })()`,
    );
    return place && offset && [Math.round(place[0] + offset[0]), Math.round(place[1] + offset[1])];
  }

  async look(): Promise<Sight> {
    const frame = await this.#read<FrameSight>("", readFrame);
    const tab = frame?.views.find((name) => name !== "view-1");
    const [shell, page] = await Promise.all([
      this.#read<Sight>("view-1", readView),
      tab ? this.#read<Sight>(tab, readView) : null,
    ]);
    return {
      covers: [...(page?.covers ?? []), ...(shell?.covers ?? []), ...(frame?.covers ?? [])],
      text: `${page?.text}\n${shell?.text}`,
      tabs: shell?.tabs ?? 0,
      focus: page?.focus || shell?.focus || "",
      isWaiting: !frame || !page || !shell || [frame, page, shell].some((one) => one.isWaiting),
    };
  }

  /** Whether something comes true in time. */
  async until(isTrue: (sight: Sight) => boolean, patience = this.#patience): Promise<boolean> {
    for (const end = Date.now() + patience; Date.now() < end; await sleep(300)) {
      if (isTrue(await this.look())) return true;
    }
    return false;
  }

  /** Waits until nothing has changed for a second. */
  async settle(): Promise<Sight> {
    let before = "";
    let since = Date.now();
    await this.until((now) => {
      const text = JSON.stringify(now);
      if (text !== before || now.isWaiting) since = Date.now();
      before = text;
      return Date.now() - since > 1000;
    });
    return this.look();
  }

  get #environment(): NodeJS.ProcessEnv {
    return {
      ...process.env,
      DISPLAY: `:${readFileSync(join(this.#folder, "display"), "utf8").trim()}`,
      XDG_CONFIG_HOME: join(this.#folder, "data"),
    };
  }

  get #handsEnvironment(): NodeJS.ProcessEnv {
    return { ...process.env, HANDS: this.#folder };
  }

  async #getView(where: Where): Promise<string> {
    if (where !== "tab") return where === "shell" ? "view-1" : "";
    const frame = await this.#read<FrameSight>("", readFrame);
    return frame?.views.find((name) => name !== "view-1") ?? "none";
  }

  /** Reads something in one of the pages; null when it is not there or does not answer. */
  async #read<Result>(view: string, expression: string): Promise<Result | null> {
    try {
      const socket = await this.#connect(view);
      const params = { expression, returnByValue: true };
      socket.send(JSON.stringify({ id: 1, method: "Runtime.evaluate", params }));
      const answer = await Promise.race([once(socket, "message"), sleep(this.#patience, null)]);
      socket.close();
      return answer && JSON.parse(answer[0].data).result.result.value;
    } catch {
      return null;
    }
  }

  async #connect(view: string): Promise<WebSocket> {
    const portFile = join(this.#folder, "data/SieveLab/browser/DevToolsActivePort");
    const [port] = readFileSync(portFile, "utf8").split("\n");
    const answer = await fetch(`http://127.0.0.1:${port}/json/list`);
    const targets: { type: string; url: string; webSocketDebuggerUrl: string }[] =
      await answer.json();
    const target = targets.find(({ type, url }) =>
      view ? url.startsWith(`http://${view}.`) && !url.includes("/.host/") : type === "page",
    );
    const socket = new WebSocket(target!.webSocketDebuggerUrl);
    await once(socket, "open");
    return socket;
  }
}
