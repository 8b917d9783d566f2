import { spawn } from "node:child_process";
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { ThemeSource } from "../desktop-host.ts";
import { hasDisplay } from "../system/display.ts";
import { FRAME_ORIGIN } from "./addresses.ts";
import { BrowserPipe } from "./browser-pipe.ts";
import { prepareProfile } from "./browser-profile.ts";
import { findChromium } from "./find-chromium.ts";
import { FramePage } from "./frame-page.ts";
import { type IncomingMessage, Protocol, type ProtocolSession } from "./protocol.ts";

export interface BrowserOptions {
  /** Where Chromium keeps what belongs to the pages. */
  folder: string;
  /** The title of the windows, and the name by which the desktop groups them. */
  name: string;
  /** Those of the user, the best first, such as "de-CH". */
  languages: readonly string[];
  /** Opens a port for test programs; its number stands in the folder's file DevToolsActivePort. */
  opensPort: boolean;
}

const quietFlags = [
  "--no-first-run",
  "--no-default-browser-check",
  "--disable-sync",
  "--disable-background-networking",
  "--disable-component-update",
  // The browser's spare processes come in vain: the isolation of the pages asks for others.
  "--disable-features=Translate,MediaRouter,SpareRendererForSitePerProcess",
  "--hide-crash-restore-bubble",
  // Those of the system's packages run in every browser, and could read the user's texts.
  "--disable-extensions",
  // Else keys that are pressed before the first frame is drawn would be lost.
  "--allow-pre-commit-input",
  "--password-store=basic",
  // The host answers every request itself.
  "--host-resolver-rules=MAP * ~NOTFOUND",
  // Pages could reach any address through WebRTC, which asks neither the host nor for a name.
  "--webrtc-ip-handling-policy=disable_non_proxied_udp",
  "--proxy-server=http://0.0.0.0:9",
  "--proxy-bypass-list=<-loopback>",
  // Else a bar over every window would call the flag before this one unsupported and unsafe.
  "--test-type",
];

/** The builds of all pages aim at it. */
const OLDEST_VERSION = 120;

/** The colour of a window that shows nothing yet is that of the system's dialogs. */
const firstColors: Record<ThemeSource, NodeJS.ProcessEnv> = {
  system: {},
  light: { GTK_THEME: "Adwaita" },
  dark: { GTK_THEME: "Adwaita:dark" },
};

/** The running Chromium with its windows. */
export class Browser {
  readonly session: ProtocolSession;
  readonly ended: Promise<string>;
  readonly #program = findChromium();
  readonly #flags: string[];
  readonly #isHeadless = !hasDisplay();
  readonly #pipe: BrowserPipe;
  /** Who waits for a window, in the order in which the windows were asked for. */
  readonly #expected: ((frame: FramePage) => void)[] = [];
  /** The first window opens together with the browser. */
  readonly firstFrame: Promise<FramePage>;

  /** `prepare` sees each window's page before it loads. */
  constructor(
    { folder, name, languages, opensPort }: BrowserOptions,
    theme: ThemeSource,
    prepare: (frame: FramePage) => void,
  ) {
    this.#flags = [
      `--user-data-dir=${folder}`,
      `--class=${name.toLowerCase()}`,
      `--accept-lang=${withGeneralForms(languages).join(",")}`,
      ...quietFlags,
    ];
    // Only an ordinary user can have a sandbox.
    if (process.getuid?.() === 0) this.#flags.push("--no-sandbox");
    if (this.#isHeadless) this.#flags.push("--headless=new");
    const ownFlags = [
      "--remote-debugging-pipe=cbor",
      ...(opensPort ? ["--remote-debugging-port=0"] : []),
    ];

    mkdirSync(folder, { recursive: true });
    prepareProfile(folder);
    const protocol = new Protocol();
    this.session = protocol.browser;
    this.firstFrame = this.#expectFrame();
    this.#pipe = new BrowserPipe(
      this.#program,
      [...this.#flags, ...ownFlags, ...this.#windowFlags()],
      // Else the reports would lie among those of the user's own browser.
      {
        ...process.env,
        ...firstColors[theme],
        BREAKPAD_DUMP_LOCATION: join(folder, "Crash Reports"),
      },
      (message) => protocol.receive(message as IncomingMessage),
    );
    protocol.connect(this.#pipe);
    this.ended = this.#pipe.ended;

    this.session.on("Target.attachedToTarget", ({ sessionId, targetInfo }) => {
      const session = this.session.openChild(sessionId);
      const take = this.#expected.shift();
      // Keys and menus of the browser, or another program, could open windows that are not ours.
      if (!take) return this.session.post("Target.closeTarget", { targetId: targetInfo.targetId });
      const frame = new FramePage(this.session, session, targetInfo.targetId);
      prepare(frame);
      frame.load().then(
        () => take(frame),
        () => {},
      );
    });
    this.session.post("Fetch.enable", { patterns: [{ urlPattern: "*" }] });
    this.session.post("Target.setAutoAttach", {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: "page" }],
    });
  }

  /** Fails for a browser that would show the pages wrongly or not at all. */
  async requireVersion(): Promise<void> {
    // One that has ended says so by itself.
    const answer = await this.session.send("Browser.getVersion").catch(() => null);
    const version = Number(/\/(\d+)/.exec(answer?.product ?? "")?.[1]);
    if (!answer || version >= OLDEST_VERSION) return;
    const need = `The window needs Chromium ${OLDEST_VERSION} or newer`;
    throw new Error(`${need}, and ${this.#program} is ${version}. Update it, then start again.`);
  }

  /** Opens a further window. */
  openFrame(): Promise<FramePage> {
    const frame = this.#expectFrame();
    if (this.#isHeadless) {
      this.session.post("Target.createTarget", { url: `${FRAME_ORIGIN}/`, newWindow: true });
      return frame;
    }
    // Only a second start opens a window without an address bar: it hands over to this browser.
    spawn(this.#program, [...this.#flags, ...this.#windowFlags()], { stdio: "ignore" });
    return frame;
  }

  async close(): Promise<void> {
    this.session.post("Browser.close");
    const limit = setTimeout(() => this.#pipe.kill(), 5000);
    await this.ended;
    clearTimeout(limit);
  }

  #windowFlags(): string[] {
    return [`--app=${FRAME_ORIGIN}/`, "--window-size=1440,900"];
  }

  #expectFrame(): Promise<FramePage> {
    return new Promise((resolve) => this.#expected.push(resolve));
  }
}

/** Puts "de" after "de-CH": pages may know only that. */
function withGeneralForms(languages: readonly string[]): string[] {
  return [...new Set(languages.flatMap((language) => [language, language.replace(/-.*/, "")]))];
}
