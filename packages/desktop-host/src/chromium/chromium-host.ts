/*
 * Builds the parts of the Chromium host and joins them into one DesktopHost. Application, windows,
 * dialogs, menus and updates need each other, so they are linked by callbacks that look up their
 * target when they are called. Requests and permission questions go through two replaceable
 * functions, which the shell sets later on the returned host. Local storage and cookies live in
 * the user data folder and are written out when the application stops.
 */
import { join } from "node:path";
import type { DesktopHost, HostSession, PermissionRequest } from "../desktop-host.ts";
import { CookieFile } from "../sessions/cookie-file.ts";
import { CookieJar } from "../sessions/cookie-jar.ts";
import { type SendRequest, Session } from "../sessions/session.ts";
import { MessageHandlers } from "../shared/message-handlers.ts";
import { openKeyring } from "../system/keyring.ts";
import { KeyringStorage } from "../system/keyring-storage.ts";
import { linux } from "../system/linux.ts";
import { UnwrittenFiles } from "../system/unwritten-files.ts";
import { PackageUpdates, type PackageUpdatesOptions } from "../updates/package-updates.ts";
import { type ApplicationOptions, ChromiumApplication } from "./chromium-application.ts";
import { ChromiumDialogs } from "./chromium-dialogs.ts";
import { ChromiumMenus } from "./chromium-menus.ts";
import { ChromiumTheme } from "./chromium-theme.ts";
import { ChromiumWindows } from "./chromium-windows.ts";
import { SharedStorage } from "./shared-storage.ts";

/**
 * The whole object also goes to ChromiumApplication, which is why it extends that one's options.
 */
export interface ChromiumHostOptions extends ApplicationOptions {
  /** The folder that `buildPageFiles` has filled. */
  pageFiles: string;
  /** Opens a port through which test programs can steer the pages too. */
  opensPort?: boolean;
  /** How the packaged application renews itself; left out, it does not. */
  updates?: Pick<PackageUpdatesOptions, "feed" | "publicKey">;
  /** Sends the requests of all sessions; over the network unless given. */
  send?: SendRequest;
  /** Ends the process; a test may want to live on. */
  exit?: (code: number) => void;
}

/** Shows the application's windows with the system's Chromium. */
export function createChromiumHost(options: ChromiumHostOptions): DesktopHost {
  const { name, version, packageFile, userDataFolder, opensPort = false, send = fetch } = options;
  const { exit = process.exit } = options;
  // Shared by the storage, which gets it here, and the shell, which finds it on the returned host.
  const unwritten = new UnwrittenFiles();
  const storage = new SharedStorage(join(userDataFolder, "local-storage.json"), unwritten);
  const secureStorage = new KeyringStorage(openKeyring(name));
  const cookies = new CookieFile(join(userDataFolder, "cookies"), secureStorage);
  const messages = new MessageHandlers();
  const theme = new ChromiumTheme();
  // Until serveRequests() sets a handler, a request gets a network error.
  let answerRequest = (_request: Request): Response | Promise<Response> => Response.error();
  // Until a rule is set, every permission is refused.
  let decidePermission = (_request: PermissionRequest) => false;

  // The callbacks name constants that are declared further down. They must not run before this
  // function has reached those declarations, or they would throw.
  const application = new ChromiumApplication(options, {
    start: () => windows.start(),
    async stop() {
      // The order matters: errors can be read only while their window stands, and the files are
      // flushed after the windows have stopped, so that late changes of the pages are still
      // written.
      await dialogs.waitForErrorsInWindow();
      await windows.stop();
      await Promise.all([storage.flush(), cookies.flush()]);
    },
    waitForErrors: () => dialogs.waitForErrorsOutside(),
    exit(code) {
      // Has to come first, since process.exit() does not return.
      updates?.finish();
      exit(code);
    },
  });
  // Needs both the package file and the update options; with either left out, the host's `updates`
  // is null.
  const updates =
    packageFile && options.updates
      ? new PackageUpdates({
          ...options.updates,
          packageFile,
          version,
          quit: () => application.quit(),
        })
      : null;
  const menus = new ChromiumMenus(
    name,
    (command) => windows.runCommand(command),
    (items) => windows.showMenuBar(items),
  );
  // Comes after the application, whose preferred languages are read at once and not through a
  // callback.
  const windows = new ChromiumWindows({
    pageFiles: options.pageFiles,
    browser: {
      folder: join(userDataFolder, "browser"),
      name,
      languages: application.preferredLanguages,
      opensPort,
    },
    messages,
    storage,
    menus,
    theme,
    // Wrapped so that the variable is read at each request. Passed directly, the first function
    // would stay in force for good.
    answerRequest: (request) => answerRequest(request),
    decidePermission: (request) => decidePermission(request),
    chooseFiles: (window, isMultiple) => dialogs.chooseFiles(window, isMultiple),
    quit: () => application.quit(),
    onAllClosed: () => application.reportAllWindowsClosed(),
    onLost: (reason) => application.reportLost(reason),
  });
  // The windows serve as the dialogs' DialogWindows: they give the frame to draw in and tell
  // whether a window was shown.
  const dialogs = new ChromiumDialogs(name, windows);

  const userAgent = `${name}/${version}`;
  // One session for each name, kept as long as the host, so that callers with the same name share
  // their cookies.
  const inMemory = new Map<string, HostSession>();
  return {
    application,
    messages,
    secureStorage,
    dialogs,
    menus,
    theme,
    system: linux,
    updates,
    unwritten,
    preservedStorage: storage.preservedPath,
    permissions: {
      setRule(rule) {
        decidePermission = rule;
      },
    },
    sessions: {
      default: new Session(userAgent, () => cookies.open(), send),
      inMemory(sessionName) {
        const session =
          inMemory.get(sessionName) ?? new Session(userAgent, async () => new CookieJar(), send);
        inMemory.set(sessionName, session);
        return session;
      },
    },
    clipboard: {
      async writeText(text) {
        // With no window there is no frame, and the text is dropped without an error.
        await (await windows.getFrame(null))?.call("writeClipboard", text);
      },
    },
    createWindow: (windowOptions) => windows.createWindow(windowOptions),
    createView: (viewOptions) => windows.createView(viewOptions),
    serveRequests(handler) {
      // Replaces the handler before it; requests that come later go to the new one.
      answerRequest = handler;
    },
  };
}
