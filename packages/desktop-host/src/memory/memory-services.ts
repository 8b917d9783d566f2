/*
 * Replaces the system's services with objects that record calls and answer from fields which a
 * test sets. Dialogs, permissions and updates take their answers from replaceable functions or
 * values, and by default they cancel, deny or offer nothing. The theme and the updates also emit
 * events, so a test can follow how the shell reacts to a change.
 */
import type {
  FileDialog,
  HostClipboard,
  HostDialogs,
  HostMenu,
  HostMenus,
  HostPermissions,
  HostTheme,
  HostWindow,
  MenuItemOptions,
  MessageBox,
  OperatingSystem,
  PermissionRequest,
  SecureStorage,
  StandardCommand,
  ThemeSource,
  UpdateClient,
} from "../desktop-host.ts";
import { Events } from "../shared/events.ts";
import { Menu } from "../shared/menu.ts";

/** Dialogs that a test answers. A promise as the answer keeps the dialog open. */
export class MemoryDialogs implements HostDialogs {
  readonly errors: { title: string; text: string }[] = [];
  readonly messages: MessageBox[] = [];
  readonly fileDialogs: ({ kind: "open" | "save" } & FileDialog)[] = [];
  answerMessage: (message: MessageBox) => number | Promise<number> = (message) =>
    message.cancelButton;
  answerFile: (dialog: FileDialog) => string | null | Promise<string | null> = () => null;
  /**
   * Has to be declared before `#dismissed`: the promise's callback runs while the fields are being
   * initialised and puts the real function here.
   */
  #dismiss: () => void = () => {};
  readonly #dismissed = new Promise<null>((resolve) => {
    this.#dismiss = () => resolve(null);
  });

  showError(title: string, text: string): void {
    this.errors.push({ title, text });
  }

  async showMessage(_window: HostWindow | null, message: MessageBox): Promise<number> {
    this.messages.push(message);
    // The dismissal stands first in the race, so once it has happened it wins even over an answer
    // that is ready. It yields null, which becomes the cancel button; an answer of 0 is kept,
    // because `??` replaces only null and undefined.
    const answer = await Promise.race([this.#dismissed, this.answerMessage(message)]);
    return answer ?? message.cancelButton;
  }

  async chooseFile(_window: HostWindow, options: FileDialog): Promise<string | null> {
    this.fileDialogs.push({ kind: "open", ...options });
    return Promise.race([this.#dismissed, this.answerFile(options)]);
  }

  async chooseSavePath(_window: HostWindow, options: FileDialog): Promise<string | null> {
    this.fileDialogs.push({ kind: "save", ...options });
    return Promise.race([this.#dismissed, this.answerFile(options)]);
  }

  /**
   * Dismisses dialogs opened later as well, since all share one promise that is never renewed.
   * They are still recorded and their answer functions still run.
   */
  dismissAll(): void {
    this.#dismiss();
  }
}

/** Menus whose items a test finds and clicks. */
export class MemoryMenus implements HostMenus {
  bar: HostMenu | null = null;
  /** The standard commands that were clicked. */
  readonly commands: StandardCommand[] = [];
  applicationName = "Application";

  create(items: readonly MenuItemOptions[]): HostMenu {
    return new Menu(items, {
      applicationName: this.applicationName,
      runCommand: (command) => this.commands.push(command),
      onChange: () => {},
    });
  }

  setMenuBar(menu: HostMenu): void {
    this.bar = menu;
  }
}

export class MemoryTheme extends Events<{ changed: undefined }> implements HostTheme {
  source: ThemeSource = "system";
  prefersReducedTransparency = false;
  prefersHighContrast = false;
  #isSystemDark = false;

  get shouldUseDark(): boolean {
    return this.source === "system" ? this.#isSystemDark : this.source === "dark";
  }

  setSource(source: ThemeSource): void {
    this.#change(() => {
      this.source = source;
    });
  }

  /** The user changes the system's own theme. */
  setSystemDark(isDark: boolean): void {
    this.#change(() => {
      this.#isSystemDark = isDark;
    });
  }

  /**
   * Compares the outcome rather than the setting. With a dark system, going from "system" to
   * "dark" emits nothing, while going on to "light" emits "changed".
   */
  #change(change: () => void): void {
    const before = this.shouldUseDark;
    change();
    if (this.shouldUseDark !== before) this.emit("changed", undefined);
  }
}

export class MemoryPermissions implements HostPermissions {
  /**
   * Denies everything until `setRule` replaces it; there is one rule at a time, and
   * `MemoryPage.askPermission` calls it directly.
   */
  decide: (request: PermissionRequest) => boolean = () => false;

  setRule(rule: (request: PermissionRequest) => boolean): void {
    this.decide = rule;
  }
}

export class MemoryClipboard implements HostClipboard {
  text = "";

  async writeText(text: string): Promise<void> {
    this.text = text;
  }
}

export class MemoryOperatingSystem implements OperatingSystem {
  /**
   * Addresses and file paths together, in the order of the calls; a file is listed even when
   * `fileError` reports a failure.
   */
  readonly opened: string[] = [];
  /** What opening a file answers. */
  fileError = "";

  async openAddress(address: string): Promise<void> {
    this.opened.push(address);
  }

  async openFile(path: string): Promise<string> {
    this.opened.push(path);
    return this.fileError;
  }
}

/** Encrypts nothing, but no text can be read in what it gives. */
export class MemorySecureStorage implements SecureStorage {
  /**
   * "locked" still counts as available, yet encrypting and decrypting reject until the state
   * changes.
   */
  state: "available" | "missing" | "locked" = "available";

  async isAvailable(): Promise<boolean> {
    return this.state !== "missing";
  }

  explainMissingProgram(): string {
    return "";
  }

  async encrypt(text: string): Promise<Uint8Array> {
    this.#requireKey();
    // Flips every bit of the UTF-8 bytes, so "A" (0x41) becomes 0xbe. Flipping them again in
    // `decrypt` restores the text.
    return Buffer.from(text).map((byte) => byte ^ 0xff);
  }

  async decrypt(bytes: Uint8Array): Promise<string> {
    this.#requireKey();
    return Buffer.from(bytes.map((byte) => byte ^ 0xff)).toString();
  }

  /**
   * Called first in both directions; as its callers are async, what it throws reaches the shell as
   * a rejection.
   */
  #requireKey(): void {
    if (this.state === "locked") throw new Error("The keyring is temporarily unavailable.");
    if (this.state === "missing") throw new Error("There is no keyring.");
  }
}

/** An update service whose offers and downloads a test decides about. */
export class MemoryUpdates
  extends Events<{ progress: { percent: number }; error: Error }>
  implements UpdateClient
{
  /** The version on offer; an error stands for a service that cannot be reached. */
  offer: string | Error | null = null;
  checks = 0;
  isInstalled = false;
  /** Ends the download that is under way. */
  finishDownload: (error?: Error) => void = () => {};

  async check(): Promise<string | null> {
    // Counted before the offer is looked at, so failed checks count too.
    this.checks++;
    if (this.offer instanceof Error) throw this.offer;
    return this.offer;
  }

  download(signal: AbortSignal): Promise<void> {
    return new Promise((resolve, reject) => {
      // Assigned as soon as `download` is called, so a test can end the download right afterwards.
      // Whichever comes first, this call or the abort, settles the promise, and the other then has
      // no effect. Another download takes over the field.
      this.finishDownload = (error) => (error ? reject(error) : resolve());
      signal.addEventListener("abort", () => reject(signal.reason));
    });
  }

  quitAndInstall(): void {
    // Only noted: the process goes on, so a test can read the flag.
    this.isInstalled = true;
  }
}
