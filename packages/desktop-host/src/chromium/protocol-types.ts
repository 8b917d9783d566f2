/** The part of Chromium's own remote-control protocol that the host uses. */

export interface ProtocolCommands {
  "Browser.close": Command;
  "Browser.getVersion": Command<object, { product: string }>;
  "Browser.getWindowForTarget": Command<{ targetId: string }, { windowId: number; bounds: Bounds }>;
  "Browser.setDownloadBehavior": Command<{ behavior: "default"; eventsEnabled: boolean }>;
  "Browser.setPermission": Command<{
    permission: { name: string };
    setting: "granted" | "denied";
    /** Of the window's own page, and of the view inside that asks. */
    origin: string;
    embeddedOrigin: string;
  }>;
  "Browser.setWindowBounds": Command<{ windowId: number; bounds: Bounds }>;
  "DOM.getFileInfo": Command<{ objectId: string }, { path: string }>;
  "DOM.setFileInputFiles": Command<{ files: string[]; backendNodeId?: number }>;
  "DOM.describeNode": Command<{ objectId: string }, { node: { frameId?: string } }>;
  "Emulation.setEmulatedMedia": Command<{ features: { name: string; value: string }[] }>;
  "Fetch.enable": Command<{ patterns: { urlPattern: string }[] }>;
  "Fetch.failRequest": Command<{
    requestId: string;
    /**
     * The request server uses "Aborted" for a document it does not admit, which leaves the old one
     * on show, and "Failed" where someone still waits for the answer.
     */
    errorReason: "Aborted" | "Failed" | "BlockedByClient";
  }>;
  "Fetch.fulfillRequest": Command<{
    requestId: string;
    responseCode: number;
    responseHeaders: { name: string; value: string }[];
    /**
     * Raw bytes, not base64 text: `Protocol` hands them on as they are and leaves the encoding to
     * the pipe.
     */
    body: Buffer;
  }>;
  "Input.dispatchKeyEvent": Command<KeyEvent>;
  "Input.dispatchMouseEvent": Command<MouseEvent>;
  "Input.insertText": Command<{ text: string }>;
  "Network.enable": Command<{ maxTotalBufferSize: number; maxPostDataSize: number }>;
  "Page.addScriptToEvaluateOnNewDocument": Command<{ source: string; runImmediately?: boolean }>;
  "Page.bringToFront": Command;
  "Page.close": Command;
  "Page.enable": Command;
  "Page.handleJavaScriptDialog": Command<{ accept: boolean }>;
  "Page.navigate": Command<{ url: string }, { errorText?: string }>;
  "Page.setInterceptFileChooserDialog": Command<{ enabled: boolean }>;
  "Runtime.addBinding": Command<{ name: string }>;
  "Runtime.enable": Command;
  "Runtime.evaluate": Command<EvaluateOptions, Evaluated>;
  "Runtime.releaseObject": Command<{ objectId: string }>;
  "Runtime.runIfWaitingForDebugger": Command;
  "Runtime.setMaxCallStackSizeToCapture": Command<{ size: number }>;
  "Inspector.enable": Command;
  "Target.closeTarget": Command<{ targetId: string }>;
  "Target.createTarget": Command<{ url: string; newWindow: boolean }, { targetId: string }>;
  "Target.openDevTools": Command<{ targetId: string }, { targetId: string }>;
  "Target.setAutoAttach": Command<{
    autoAttach: boolean;
    /**
     * A new target then stands still until it gets "Runtime.runIfWaitingForDebugger", which leaves
     * time to prepare it before its first script runs.
     */
    waitForDebuggerOnStart: boolean;
    /**
     * Messages then carry a `sessionId` of their own, by which `Protocol` finds the session they
     * belong to.
     */
    flatten: true;
    filter: { type: string; exclude?: boolean }[];
  }>;
}

/**
 * What comes with each event, by its name. `Protocol` casts incoming messages to these types
 * without a check, so a wrong entry here shows up only in the listener.
 */
export interface ProtocolEvents {
  "Browser.downloadWillBegin": { guid: string; frameId: string };
  "Browser.downloadProgress": {
    guid: string;
    state: "inProgress" | "completed" | "canceled";
    filePath?: string;
  };
  "Fetch.requestPaused": PausedRequest;
  "Inspector.targetCrashed": Record<string, never>;
  "Network.loadingFailed": { requestId: string; canceled?: boolean };
  "Page.domContentEventFired": Record<string, never>;
  "Page.fileChooserOpened": {
    mode: "selectSingle" | "selectMultiple";
    /** Of the field. */
    backendNodeId?: number;
  };
  "Page.frameNavigated": {
    frame: { id: string; loaderId: string; url: string };
  };
  "Page.javascriptDialogOpening": { type: "alert" | "beforeunload" | "confirm" | "prompt" };
  "Page.loadEventFired": Record<string, never>;
  "Page.navigatedWithinDocument": { frameId: string; url: string };
  "Runtime.bindingCalled": { name: string; payload: string; executionContextId: number };
  "Runtime.executionContextCreated": {
    /**
     * "Runtime.bindingCalled" names its context by this id, which is how a call can be traced to
     * its frame.
     */
    context: { id: number; origin: string; auxData: { frameId?: string } };
  };
  "Runtime.executionContextDestroyed": { executionContextId: number };
  "Runtime.executionContextsCleared": Record<string, never>;
  "Target.attachedToTarget": { sessionId: string; targetInfo: TargetInfo };
  "Target.detachedFromTarget": { sessionId: string; targetId?: string };
}

/**
 * Only ties types together; no value has this shape. The defaults stand for a command without
 * parameters whose result nobody reads. `ProtocolSession.send` builds its arguments from it:
 * "Page.enable" can be sent alone, while "Page.navigate" demands its `url`.
 */
interface Command<Parameters = Record<string, never>, Result = unknown> {
  parameters: Parameters;
  result: Result;
}

export interface NavigatedFrame {
  id: string;
  loaderId: string;
  /** Without the fragment. */
  url: string;
  /**
   * Begins with its "#", so `url` followed by this is the whole address.
   */
  urlFragment?: string;
}

export interface TargetInfo {
  targetId: string;
  type: string;
  url: string;
}

export interface Bounds {
  left?: number;
  top?: number;
  width?: number;
  height?: number;
  /**
   * Chromium refuses a state other than "normal" together with a position or size, so those take
   * two commands.
   */
  windowState?: "normal" | "minimized" | "maximized" | "fullscreen";
}

export interface PausedRequest {
  /**
   * Names the pause, and is what the Fetch commands expect. The request server also falls back on
   * it where `networkId` is missing.
   */
  requestId: string;
  /** The same request's name in the Network events. */
  networkId?: string;
  frameId: string;
  resourceType: string;
  request: {
    url: string;
    method: string;
    headers: Record<string, string>;
    /**
     * The body in pieces, to be joined in order; the request server counts a piece without bytes
     * as empty.
     */
    postDataEntries?: { bytes?: Buffer }[];
  };
}

/**
 * Modifiers are added up: Ctrl with Shift is 2 + 8 = 10.
 */
export interface KeyEvent {
  type: "rawKeyDown" | "keyDown" | "keyUp";
  /** Alt 1, Ctrl 2, Meta 4, Shift 8. */
  modifiers: number;
  key: string;
  code: string;
  windowsVirtualKeyCode: number;
  text?: string;
  /** 1 for the left one of two keys. */
  location?: number;
}

export interface MouseEvent {
  type: "mousePressed" | "mouseMoved" | "mouseReleased";
  x: number;
  y: number;
  button: "left" | "middle" | "right";
  /**
   * 1 for a single click, 2 for the second press of a double click.
   */
  clickCount: number;
  /** From 0 to 1. */
  force: number;
  /** Alt 1, Ctrl 2, Meta 4, Shift 8. */
  modifiers: number;
}

export interface EvaluateOptions {
  expression: string;
  /**
   * Brings the value itself as JSON. Otherwise an object comes as an `objectId`, which keeps it
   * alive in the page until it is released.
   */
  returnByValue?: boolean;
  awaitPromise?: boolean;
  userGesture?: boolean;
}

/**
 * An expression that throws does not make the command fail. The reply still arrives, with
 * `exceptionDetails` set, so look there before using `result`.
 */
export interface Evaluated {
  result: { value?: unknown; objectId?: string };
  /**
   * For a thrown Error, the description holds its message and stack, while `text` may say little
   * more than "Uncaught"; hence `evaluate` prefers the former.
   */
  exceptionDetails?: { text: string; exception?: { description?: string } };
}
