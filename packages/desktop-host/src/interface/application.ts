import type { Cancellable, EventSource } from "./events.ts";
import type { HostMenu } from "./menus.ts";

/** The program as a whole: how it was started, where its files lie, and how it ends. */
export interface HostApplication extends EventSource<ApplicationEvents> {
  /** The arguments of this start, beginning with the program. */
  readonly arguments: readonly string[];
  readonly workingFolder: string;
  /** True when the second argument is the application itself, as in `node main.ts new-tab`. */
  readonly startedByDefaultApplication: boolean;
  readonly isPackaged: boolean;
  readonly version: string;
  /** "linux", "darwin" or "win32". */
  readonly platform: string;
  readonly systemVersion: string;
  /** The user's languages, the preferred one first, such as "de-CH". */
  readonly preferredLanguages: readonly string[];
  readonly folders: ApplicationFolders;
  readonly dock: Dock | null;
  readonly jumpList: JumpList | null;

  /** What the process ends with; set it when something failed. */
  exitCode: number;

  /**
   * Tells whether this is the first start with its user-data folder. When another one already runs,
   * that one receives "secondInstance", unless it hangs, and this one has only to quit. Ask before
   * `whenReady`.
   */
  requestSingleInstance(): Promise<"first" | "handed-over" | "unanswered">;
  /** Resolves when windows can be made and the theme is known. */
  whenReady(): Promise<void>;
  /**
   * Raises "beforeQuit" and, unless that is cancelled, ends the process. `isUnattended` when the
   * system wants the end, and nobody may be there to answer a question.
   */
  quit(isUnattended?: boolean): void;
  /** Makes this program the system's handler of links such as `sievelab://…`. */
  registerLinkScheme(scheme: string): void;
  /** Sets the identity under which Windows groups the program's windows; nothing elsewhere. */
  setApplicationId(id: string): void;
}

/** What happens to the program from outside. */
export interface ApplicationEvents {
  /** When it is cancelled, the other start waits until this one has ended, and goes on itself. */
  secondInstance: Cancellable & { arguments: readonly string[]; workingFolder: string };
  allWindowsClosed: undefined;
  beforeQuit: Cancellable & { isUnattended: boolean };
  willQuit: undefined;
  /** The dock icon was pressed. */
  activated: undefined;
  openUrl: Cancellable & { url: string };
  openFile: Cancellable & { path: string };
  /**
   * The program that shows the windows ended by itself. Every page is destroyed and every window
   * closed by now; the host quits the application right after this event.
   */
  hostLost: { reason: string };
}

/** Absolute paths. */
export interface ApplicationFolders {
  userData: string;
  /** Where the application's program files lie. */
  application: string;
  resources: string;
  /** The folder of the executable. */
  executable: string;
}

/** The program in the dock of macOS. */
export interface Dock {
  setIcon(path: string): void;
  setMenu(menu: HostMenu): void;
}

/** What Windows offers behind the program's entry in the task bar. */
export interface JumpList {
  /** How many entries the system shows, and the arguments of the entries the user removed. */
  readSettings(): { slots: number; removedArguments: readonly string[] };
  publish(categories: readonly JumpListCategory[]): void;
}

/** A heading of the jump list with its entries. */
export interface JumpListCategory {
  /** Null stands for the system's own category of tasks. */
  name: string | null;
  tasks: readonly { title: string; arguments: string }[];
}
