import type { DesktopHost, HostSession, ViewOptions, WindowOptions } from "../desktop-host.ts";
import { CookieJar } from "../sessions/cookie-jar.ts";
import { type SendRequest, Session } from "../sessions/session.ts";
import { MessageHandlers } from "../shared/message-handlers.ts";
import { UnwrittenFiles } from "../system/unwritten-files.ts";
import { MemoryApplication } from "./memory-application.ts";
import { type MemoryPage, MemoryView } from "./memory-page.ts";
import {
  MemoryClipboard,
  MemoryDialogs,
  MemoryMenus,
  MemoryOperatingSystem,
  MemoryPermissions,
  MemorySecureStorage,
  MemoryTheme,
  type MemoryUpdates,
} from "./memory-services.ts";
import { MemoryWindow } from "./memory-window.ts";

/**
 * A host without a screen, for tests of the shell's logic: the test does what the user, the pages
 * and the system would, and reads what the shell did.
 */
export class MemoryHost implements DesktopHost {
  readonly application = new MemoryApplication(() => this.#closeWindows());
  readonly messages = new MessageHandlers();
  readonly permissions = new MemoryPermissions();
  readonly secureStorage = new MemorySecureStorage();
  readonly dialogs = new MemoryDialogs();
  readonly menus = new MemoryMenus();
  readonly theme = new MemoryTheme();
  readonly clipboard = new MemoryClipboard();
  readonly system = new MemoryOperatingSystem();
  readonly unwritten = new UnwrittenFiles();
  preservedStorage: string | null = null;
  /** Null as for a start from the sources, unless a test says otherwise before the start. */
  updates: MemoryUpdates | null = null;
  readonly sessions: { default: HostSession; inMemory(name: string): HostSession };

  /** The open windows, oldest first. */
  windows: MemoryWindow[] = [];
  focusedPage: MemoryPage | null = null;
  /** Whether the user just clicked or typed. */
  isInUse = true;
  /** Answers what the shell fetches from servers; rejects unless a test says otherwise. */
  answerFetch: SendRequest = async () => {
    throw new TypeError("fetch failed");
  };
  /** Runs before a page shows an address; can throw a `LoadError` or take its time. */
  answerLoad: (page: MemoryPage, address: string) => void | Promise<void> = () => {};
  #answerRequest: ((request: Request) => Response | Promise<Response>) | null = null;

  constructor() {
    const open = () =>
      new Session(
        "memory",
        async () => new CookieJar(),
        (url, options) => this.answerFetch(url, options),
      );
    const named = new Map<string, HostSession>();
    this.sessions = {
      default: open(),
      inMemory(name) {
        const session = named.get(name) ?? open();
        named.set(name, session);
        return session;
      },
    };
  }

  createWindow(options: WindowOptions): MemoryWindow {
    const window = new MemoryWindow(this, options);
    this.windows.push(window);
    return window;
  }

  createView(options: ViewOptions): MemoryView {
    return new MemoryView(this, options);
  }

  serveRequests(handler: (request: Request) => Response | Promise<Response>): void {
    this.#answerRequest = handler;
  }

  /** Requests an `svlb:` address as a page would. */
  async request(address: string, options?: RequestInit): Promise<Response> {
    if (!this.#answerRequest) throw new TypeError("Nothing serves the pages' requests.");
    return this.#answerRequest(new Request(address, options));
  }

  /** Resolves when the promises that are under way have moved on as far as they can. */
  async settle(): Promise<void> {
    await new Promise((resolve) => setImmediate(resolve));
  }

  forgetWindow(window: MemoryWindow): void {
    this.windows = this.windows.filter((other) => other !== window);
    if (!this.windows.length) this.application.reportAllWindowsClosed();
  }

  #closeWindows(): void {
    for (const window of [...this.windows]) window.destroy();
  }
}
