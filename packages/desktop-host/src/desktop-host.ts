/**
 * What the shell asks of the program that shows its windows. Two forms exist: Chromium steered from
 * Node, and one in memory for tests of the shell's logic.
 *
 * Addresses are always the shell's own, `svlb://editor/…`; what pages see instead is the host's
 * affair. Commands without a result take effect in the order in which they were given. A part that
 * this computer's host cannot offer is null.
 */
export interface DesktopHost {
  readonly application: HostApplication;
  readonly messages: HostMessages;
  readonly permissions: HostPermissions;
  readonly sessions: HostSessions;
  readonly secureStorage: SecureStorage;
  readonly dialogs: HostDialogs;
  readonly menus: HostMenus;
  readonly theme: HostTheme;
  readonly clipboard: HostClipboard;
  readonly system: OperatingSystem;
  readonly updates: UpdateClient | null;
  readonly crashReports: CrashReporter | null;

  createWindow(options: WindowOptions): HostWindow;
  /** Makes a view; its page loads once the view was added to a window. */
  createView(options: ViewOptions): HostView;
  /**
   * Answers every request of the pages for `svlb:` addresses. A handler that throws makes the
   * request fail like a broken connection. The request's `signal` fires when the page cancels it.
   */
  serveRequests(handler: (request: Request) => Response | Promise<Response>): void;
}

/** Something that reports events; `on` returns the operation that removes the listener. */
export interface EventSource<Events> {
  on<Name extends keyof Events>(name: Name, listener: (event: Events[Name]) => void): () => void;
}

/** An event whose usual consequence does not happen when a listener cancels it at once. */
export interface Cancellable {
  cancel(): void;
}

// Application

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

  /**
   * False when another start with the same user-data folder already runs; that one then receives
   * "secondInstance", and this one has only to quit. Ask before `whenReady`.
   */
  requestSingleInstance(): Promise<boolean>;
  /** Resolves when windows can be made and the theme is known. */
  whenReady(): Promise<void>;
  /** Raises "beforeQuit" and, unless that is cancelled, ends the process. */
  quit(): void;
  /** Makes this program the system's handler of links such as `sievelab://…`. */
  registerLinkScheme(scheme: string): void;
  /** Sets the identity under which Windows groups the program's windows; nothing elsewhere. */
  setApplicationId(id: string): void;
}

export interface ApplicationEvents {
  secondInstance: { arguments: readonly string[]; workingFolder: string };
  allWindowsClosed: undefined;
  beforeQuit: Cancellable;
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

export interface ApplicationFolders {
  userData: string;
  /** Where the application's program files lie. */
  application: string;
  resources: string;
  /** The folder of the executable. */
  executable: string;
}

export interface Dock {
  setIcon(path: string): void;
  setMenu(menu: HostMenu): void;
}

export interface JumpList {
  /** How many entries the system shows, and the arguments of the entries the user removed. */
  readSettings(): { slots: number; removedArguments: readonly string[] };
  publish(categories: readonly JumpListCategory[]): void;
}

export interface JumpListCategory {
  /** Null stands for the system's own category of tasks. */
  name: string | null;
  tasks: readonly { title: string; arguments: string }[];
}

// Windows

export interface HostWindow extends EventSource<WindowEvents> {
  readonly isDestroyed: boolean;
  readonly isVisible: boolean;
  readonly isMinimised: boolean;
  /** The size of the area that views can cover, in device-independent pixels. */
  readonly contentSize: Size;
  /** Frosted and overlaid window frames, where the system has them. */
  readonly frame: WindowFrame | null;

  /** Adds the view above or beneath all others; a view that is there already only changes place. */
  addView(view: HostView, place: "top" | "bottom"): void;
  removeView(view: HostView): void;
  show(): void;
  hide(): void;
  restore(): void;
  /** A disabled window takes no input. */
  setEnabled(enabled: boolean): void;
  setTitle(title: string): void;
  /** The colour behind the views, "#rrggbb" or "#aarrggbb". */
  setBackgroundColor(color: string): void;
  /** Closes the window without a close request. */
  destroy(): void;
}

export interface WindowEvents {
  /** The user wants to close the window. */
  closeRequested: Cancellable;
  /** The pages of the window's views have ended with it. */
  closed: undefined;
  moved: undefined;
  resized: undefined;
}

export interface WindowOptions {
  title: string;
  /** The path of a PNG file. */
  icon: string | null;
  width: number;
  height: number;
  minWidth: number;
  minHeight: number;
  /** The colour before and behind the first view; by default that of the theme. */
  backgroundColor?: string;
  frame?: WindowFrameOptions;
}

/** What the window's frame should look like where the system offers it; ignored elsewhere. */
export interface WindowFrameOptions {
  hiddenTitleBar?: boolean;
  titleBarOverlay?: boolean;
  backgroundMaterial?: "acrylic" | "none";
  /** Where macOS puts the three window buttons. */
  buttonPosition?: Point;
}

export interface WindowFrame {
  setVibrancy(vibrancy: "popover" | null): void;
  setTitleBarOverlay(overlay: { color?: string; symbolColor?: string; height?: number }): void;
  setApplicationDetails(details: { applicationId: string; icon: string }): void;
}

/**
 * A small see-through strip over a window, which a page opened and draws into. It takes neither
 * focus nor clicks and may open and load nothing.
 */
export interface TooltipWindow extends EventSource<{ closed: undefined }> {
  readonly isDestroyed: boolean;
  setZoomFactor(factor: number): void;
  /** Shows the strip without giving it the focus. */
  show(): void;
  close(): void;
}

export interface Size {
  width: number;
  height: number;
}

export interface Point {
  x: number;
  y: number;
}

export type Rectangle = Point & Size;

// Views and their pages

export interface HostView {
  readonly page: HostPage;
  /** Places the view inside the window's content area, in device-independent pixels. */
  setBounds(bounds: Rectangle): void;
  /** A new view is visible. */
  setVisible(visible: boolean): void;
}

export interface ViewOptions {
  developerTools: boolean;
  /** A page whose process the new one may start from. */
  cloneOf?: HostPage;
}

/** What one view shows. */
export interface HostPage extends EventSource<PageEvents> {
  /** The address now shown, "" before the first load. */
  readonly address: string;
  /** Names the document now shown; every full load gives another one. Null before the first. */
  readonly documentId: string | null;
  readonly isDestroyed: boolean;
  readonly isCrashed: boolean;
  readonly hasFocus: boolean;
  readonly canGoBack: boolean;
  readonly canGoForward: boolean;
  /** 1 is the natural size; the menus' zoom commands change it for all pages together. */
  readonly zoomFactor: number;

  /** Resolves when the page has loaded; rejects with a `LoadError`. */
  load(address: string): Promise<void>;
  focus(): void;
  /** Ends the page at once, without asking it. */
  close(): void;
  goBack(): void;
  goForward(): void;
  /** Forgets every address but the one now shown. */
  clearHistory(): void;
  /** Undoes the last change in the page's focused field, as the browser itself would. */
  undo(): void;
  redo(): void;
  toggleDeveloperTools(): void;
  /** Sends a JSON value to the page's listeners of this channel. */
  send(channel: string, value?: unknown): void;
}

export interface PageEvents {
  /** A newly loaded document can be read and drawn. */
  documentReady: undefined;
  /** The page shows another address, after a full load or a step within the document. */
  navigated: { address: string; withinDocument: boolean };
  /** The page itself, or a redirect, wants to leave its document for another address. */
  navigationRequested: Cancellable & { address: string };
  windowRequested: WindowRequest;
  /** The strip that a listener of "windowRequested" allowed is there, not yet shown. */
  tooltipOpened: TooltipWindow;
  keyPressed: KeyPress;
  rightButtonPressed: undefined;
  /** Files were dropped at a place where the page makes no use of them. */
  filesDropped: { paths: readonly string[] };
  contextMenuRequested: ContextMenuRequest;
  destroyed: undefined;
  /** The page's process crashed or was killed; the page can be loaded again. */
  processGone: { reason: string };
}

/** A page wants to open a window; nothing opens unless a listener allows it at once. */
export interface WindowRequest {
  readonly address: string;
  readonly frameName: string;
  /** The strip covers the top of the window's content area, `height` pixels high. */
  allowTooltip(options: { height: number }): void;
}

/** Escape, a function key or a key pressed together with Ctrl, Alt or Meta. */
export interface KeyPress {
  /** The key's name as in DOM events, such as "Escape" or "s". */
  key: string;
  ctrl: boolean;
  alt: boolean;
  shift: boolean;
  meta: boolean;
  /** The key belongs to a text composition under way. */
  composing: boolean;
}

export interface ContextMenuRequest {
  /** The link under the pointer, "" for none. */
  readonly linkAddress: string;
  readonly selectionText: string;
  readonly isEditable: boolean;
  readonly can: { cut: boolean; copy: boolean; paste: boolean; selectAll: boolean };
  /** Shows the menu at the place where this request came from. */
  show(menu: HostMenu): void;
}

/** A page that could not be loaded. */
export class LoadError extends Error {
  override name = "LoadError";
  constructor(
    message: string,
    /** True when a newer load, or the end of the page, took this one's place. */
    readonly aborted: boolean,
  ) {
    super(message);
  }
}

// Messages

/** Messages carry JSON values: what is undefined arrives as null, or not at all inside a record. */
export interface HostMessages {
  /** Answers requests on a channel; an error's message reaches the page as an error. */
  handleRequest(
    channel: string,
    handler: (sender: MessageSender, ...values: unknown[]) => unknown,
  ): void;
  /** Answers messages for which the page stands still until the value, or its promise, is there. */
  handleSynchronous(
    channel: string,
    handler: (sender: MessageSender, ...values: unknown[]) => unknown,
  ): void;
  /** Hears messages that have no answer. */
  onMessage(
    channel: string,
    listener: (sender: MessageSender, ...values: unknown[]) => void,
  ): () => void;
}

/** Who sent a message, as the host knows it; nothing of it comes from the page. */
export interface MessageSender {
  readonly page: HostPage;
  /** False when a frame inside the page sent the message. */
  readonly isMainFrame: boolean;
  /** The address of the sending frame. */
  readonly address: string;
}

/** Runs in every page of a view before the page's own scripts; the host is built with it. */
export type BridgeScript = (host: BridgeHost) => void;

/** What the host offers to the bridge script inside a page. */
export interface BridgeHost {
  readonly platform: string;
  request(channel: string, ...values: unknown[]): Promise<unknown>;
  sendSynchronous(channel: string, ...values: unknown[]): unknown;
  send(channel: string, ...values: unknown[]): void;
  /** Hears what the shell sends on a channel; returns the operation that removes the listener. */
  listen(channel: string, listener: (value: unknown) => void): () => void;
  /** Makes a value a global of the page that the page cannot replace. */
  expose(name: string, value: unknown): void;
}

// Permissions

export interface HostPermissions {
  /** Decides about every permission that a page may ask for; without a rule all are denied. */
  setRule(rule: (request: PermissionRequest) => boolean): void;
}

export interface PermissionRequest {
  page: HostPage | null;
  /** The permission's name, such as "clipboard-sanitized-write" or "notifications". */
  permission: string;
  isMainFrame: boolean;
  /** The address that asks. */
  address: string;
}

// Sessions

export interface HostSessions {
  /** Lasts: its cookies are there again at the next start. */
  readonly default: HostSession;
  /** A session in memory that shares nothing with any other; the same name gives the same one. */
  inMemory(name: string): HostSession;
}

/** Requests of the shell itself, with a store of cookies. */
export interface HostSession {
  readonly userAgent: string;
  setAcceptedLanguages(languages: string): void;
  /**
   * Fetches an `http:`, `https:` or `file:` address. Cookies are sent and kept unless `credentials`
   * is "omit". A redirect is an error. `file:` addresses know GET, HEAD and the header Range.
   */
  fetch(url: string, options?: SessionRequest): Promise<Response>;
  cookies(): Promise<readonly Cookie[]>;
  /** Keeps the cookie for `url`; it is host-only when it has no domain. */
  setCookie(
    url: string,
    cookie: Omit<Cookie, "domain" | "hostOnly"> & { domain?: string },
  ): Promise<void>;
  removeCookie(url: string, name: string): Promise<void>;
  clearCookies(): Promise<void>;
  clearCache(): Promise<void>;
}

export interface SessionRequest {
  method?: string;
  headers?: Record<string, string>;
  body?: string | Uint8Array<ArrayBuffer>;
  signal?: AbortSignal;
  credentials?: "include" | "omit";
}

export interface Cookie {
  name: string;
  value: string;
  domain: string;
  /** True when the cookie goes to its own host alone and not to hosts below it. */
  hostOnly: boolean;
  path: string;
  secure: boolean;
  httpOnly: boolean;
  sameSite: "strict" | "lax" | "none" | null;
  /** Milliseconds since 1970; null ends with the session. */
  expires: number | null;
}

// Secrets

/** Encryption with a key that the operating system's keyring holds. */
export interface SecureStorage {
  isAvailable(): Promise<boolean>;
  encrypt(text: string): Promise<Uint8Array>;
  /** The error's message holds "temporarily unavailable" when the keyring is locked for now. */
  decrypt(bytes: Uint8Array): Promise<string>;
}

// Dialogs

export interface HostDialogs {
  /** Tells of an error; works also without a window. */
  showError(title: string, text: string): void;
  /** Resolves with the index of the pressed button. */
  showMessage(window: HostWindow | null, message: MessageBox): Promise<number>;
  /** Resolves with the chosen path, or null when the user cancelled. */
  chooseFile(window: HostWindow, options: FileDialog): Promise<string | null>;
  chooseSavePath(window: HostWindow, options: FileDialog): Promise<string | null>;
}

export interface MessageBox {
  type: "information" | "warning" | "error";
  message: string;
  detail?: string;
  buttons: readonly string[];
  /** The index of the button that Enter presses. */
  defaultButton: number;
  /** The index that stands for Escape. */
  cancelButton: number;
}

export interface FileDialog {
  /** Extensions stand without their dot. */
  filters?: readonly { name: string; extensions: readonly string[] }[];
  suggestedPath?: string;
}

// Menus

export interface HostMenus {
  create(items: readonly MenuItemOptions[]): HostMenu;
  setMenuBar(menu: HostMenu): void;
}

export interface HostMenu {
  readonly items: readonly HostMenuItem[];
  /** Looks through the menu and its submenus. */
  find(id: string): HostMenuItem | null;
}

export interface HostMenuItem {
  readonly id: string;
  readonly type: "command" | "separator" | "submenu";
  readonly label: string;
  readonly accelerator: string | null;
  readonly submenu: HostMenu | null;
  /** Can be changed at any time; the menu on the screen follows. */
  enabled: boolean;
  visible: boolean;
  /** Does what a press on the item does; nothing while it is disabled. */
  click(): void;
}

export type MenuItemOptions =
  | { type: "separator"; id?: string }
  | StandardMenuItem
  | {
      type?: undefined;
      id?: string;
      label: string;
      /** Keys joined by "+", such as "CmdOrCtrl+Shift+S". */
      accelerator?: string;
      enabled?: boolean;
      visible?: boolean;
      click?: () => void;
      submenu?: readonly MenuItemOptions[];
    };

/** An item or a whole menu that the host knows; its label can be replaced. */
export interface StandardMenuItem {
  type: StandardMenu | StandardCommand;
  id?: string;
  label?: string;
  enabled?: boolean;
  visible?: boolean;
  /** Items of the shell before and after the host's own ones; only for whole menus. */
  before?: readonly MenuItemOptions[];
  after?: readonly MenuItemOptions[];
}

export type StandardMenu = "applicationMenu" | "editMenu" | "windowMenu" | "helpMenu";

export type StandardCommand =
  | "undo"
  | "redo"
  | "cut"
  | "copy"
  | "paste"
  | "selectAll"
  | "resetZoom"
  | "zoomIn"
  | "zoomOut"
  | "toggleFullScreen"
  | "toggleDeveloperTools"
  | "minimise"
  | "quit";

// Theme, clipboard, operating system

export interface HostTheme extends EventSource<{ changed: undefined }> {
  /** Follows `source`: the system's choice, or the application's own. */
  readonly shouldUseDark: boolean;
  readonly source: ThemeSource;
  readonly prefersReducedTransparency: boolean;
  readonly prefersHighContrast: boolean;
  setSource(source: ThemeSource): void;
}

export type ThemeSource = "system" | "light" | "dark";

export interface HostClipboard {
  writeText(text: string): Promise<void>;
}

export interface OperatingSystem {
  /** Opens an address in the program that the user chose for it. */
  openAddress(address: string): Promise<void>;
  /** Opens a file in its program; resolves with an error text, "" when it went well. */
  openFile(path: string): Promise<string>;
}

// Updates and crash reports

export interface UpdateClient
  extends EventSource<{ progress: { percent: number }; error: Error; downloaded: undefined }> {
  /** Resolves with the version on offer, or null when this one is the newest. */
  check(): Promise<string | null>;
  /** Downloads and verifies the offered version; rejects with an AbortError when cancelled. */
  download(signal: AbortSignal): Promise<void>;
  quitAndInstall(options: { silent: boolean; startAgain: boolean }): void;
}

export interface CrashReporter {
  start(options: CrashReportOptions): void;
  capture(error: unknown): void;
  /** Resolves when all reports are sent or the time is over. */
  flush(limitMilliseconds: number): Promise<void>;
}

export interface CrashReportOptions {
  address: string;
  release: string;
  /** Changes each event before it is sent. */
  filter: (event: Record<string, unknown>) => Record<string, unknown>;
}
