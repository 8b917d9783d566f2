import { createHash, randomBytes } from "node:crypto";
import type { DesktopHost } from "@sievelab/desktop-host";
import type { AccountAccess, SignInPhase } from "@sievelab/schemas";
import { DEFAULT_UPSTREAM, MAX_LOGIN_TIMEOUT_MS } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import { edition } from "../app/edition.ts";
import { isOwnServer } from "../network/own-server.ts";
import { cancelUpstreamRequests, normalizeUpstream } from "../network/upstream.ts";
import type { SessionStore } from "../session/session-store.ts";
import { chooseAfterSession } from "../window/dialogs.ts";
import type { WorkspaceWindow } from "../window/workspace-window.ts";
import { clearAccountBrowsingData, readSession, type SignInSession } from "./account-requests.ts";
import { DesktopAccountStore } from "./account-store.ts";

export interface AccountSessionOptions {
  host: DesktopHost;
  drafts: SessionStore;
  workspace: WorkspaceWindow;
  /** The encrypted file that remembers who is signed in. */
  path: string;
  /** Menus, launches and updates depend on the account and on whether it is being changed. */
  onAccessChange: () => void;
  /** Launches that waited for a sign-in can go on. */
  onSignInEnd: () => void;
}

/** A sign-in under way: the browser has still to answer, or its code is being traded for a session. */
type Login =
  | { phase: "browser"; state: string; respond: (answer: URL | null) => void }
  | { phase: "exchange" };

/**
 * Who uses the application, at which server. Signing in leads through the system's browser, whose
 * answer comes back as a link of the edition's own scheme.
 */
export class AccountSession {
  readonly #options: AccountSessionOptions;
  #current: DesktopAccountStore;
  #login: Login | null = null;
  #clearing = false;
  /** Goes on until the user has answered the end of their session. */
  #renewal: Promise<void> | null = null;
  #allowAnonymousAssistantUsage = false;

  constructor(options: AccountSessionOptions) {
    this.#options = options;
    this.#current = this.#createStore();
  }

  get access(): AccountAccess {
    const allowAnonymousAssistantUsage = this.#allowAnonymousAssistantUsage;
    return { account: this.#current.account, allowAnonymousAssistantUsage };
  }

  get signInPhase(): SignInPhase {
    return this.#login?.phase ?? null;
  }

  /** The account is being changed. */
  get clearing(): boolean {
    return this.#clearing;
  }

  get canOpenEditor(): boolean {
    return !this.#clearing;
  }

  get canSignOut(): boolean {
    const { workspace } = this.#options;
    return workspace.views !== null && !this.#clearing && this.#current.account !== null;
  }

  /** Restores who was signed in; answers a warning for the user when that fails. */
  async initialize(): Promise<string | null> {
    const { drafts } = this.#options;
    const warning = await this.#current.initialize(drafts.state.tabs.length === 0);
    await drafts.setUpstream(this.#current.upstream);
    return warning;
  }

  /**
   * Asks the server who is signed in. When it has ended the session, the user signs in again or out,
   * unless they have just deleted their account.
   */
  async refreshAccess(isAccountDeleted = false): Promise<AccountAccess> {
    // Several pages can notice the same end.
    await this.#renewal;
    const store = this.#availableStore;
    if (!store?.upstream) return this.access;
    const { sessions } = this.#options.host;
    const session = await readSession(sessions.default, store.upstream);
    if (store !== this.#availableStore) return this.access;
    if (session.allowAnonymousAssistantUsage !== this.#allowAnonymousAssistantUsage) {
      this.#allowAnonymousAssistantUsage = session.allowAnonymousAssistantUsage;
      this.#publish();
    }
    if (session.user.signedIn) await store.save(session.user);
    else if (store.account && isAccountDeleted) await this.signOut();
    else if (store.account) await this.#renewSession();
    return this.access;
  }

  #renewSession(): Promise<void> {
    const { host, workspace } = this.#options;
    const renew = async () => {
      if (isOwnServer(this.#current.upstream)) return void (await this.signIn());
      while (workspace.window) {
        const choice = await chooseAfterSession(host, workspace.window);
        if (choice === "signOut") return this.signOut();
        if (choice === null || (await this.signIn())) return;
      }
    };
    this.#renewal ??= renew().finally(() => {
      this.#renewal = null;
    });
    return this.#renewal;
  }

  /** False when the user gave up, or when another sign-in or change of the account is under way. */
  async signIn(): Promise<boolean> {
    const store = this.#current;
    const upstream = store.requireUpstream();
    await store.requireSecureStorage();
    if (store !== this.#availableStore) return false;
    const [verifier, state] = [createSecret(), createSecret()];
    const challenge = createHash("sha256").update(verifier).digest("base64url");
    const query = new URLSearchParams({ state, code_challenge: challenge });
    const url = `${upstream}/oauth/desktop/authorize?${query}`;
    const isOwn = isOwnServer(upstream);
    try {
      const answer = await (isOwn ? this.#askOwnServer(url) : this.#askBrowser(url, state));
      if (!answer || answer.searchParams.has("error")) return false;
      const code = answer.searchParams.get("code");
      if (!code) throw new Error(t("The sign-in response is missing its authorization code."));
      if (!isOwn) this.#setLogin({ phase: "exchange" });
      return await store.signInWithCode(code, verifier);
    } finally {
      this.#setLogin(null);
      this.#options.onSignInEnd();
    }
  }

  /** Takes the browser's answer; one that belongs to no sign-in is ignored. */
  async finishSignIn(url: URL): Promise<void> {
    const login = this.#login;
    if (login?.phase !== "browser" || url.searchParams.get("state") !== login.state) return;
    login.respond(url);
    await this.#options.workspace.present();
  }

  cancelSignIn(): void {
    if (this.#login?.phase === "browser") this.#login.respond(null);
  }

  async signOut(): Promise<void> {
    this.cancelSignIn();
    await this.#changeAccount(null);
  }

  /** Moves the self-hosted edition to a server of the user's choice. */
  async connectToServer(address: string): Promise<void> {
    const upstream = URL.canParse(address) ? normalizeUpstream(address) : null;
    if (upstream === null || upstream === DEFAULT_UPSTREAM) {
      throw new Error(t("Enter the address of your enterprise server."));
    }
    const store = this.#current;
    if (upstream === store.upstream && store.account) return;
    await store.requireSecureStorage();
    // Before anything is left behind for an address without a server.
    await readSession(this.#options.host.sessions.default, upstream);
    if (store !== this.#availableStore) return;
    await this.#changeAccount(null, upstream);
  }

  /** Null while the account cannot be changed. */
  get #availableStore(): DesktopAccountStore | null {
    return this.#clearing || this.#login ? null : this.#current;
  }

  /** Whoever sits at the computer owns this server: there is nobody to ask in a browser. */
  async #askOwnServer(url: string): Promise<URL | null> {
    // It is over in a moment: the shell page would only flash up.
    this.#login = { phase: "exchange" };
    const answer = await this.#options.host.sessions.default.fetch(url);
    const link = answer.headers.get("location");
    return link === null ? null : new URL(link);
  }

  async #askBrowser(url: string, state: string): Promise<URL | null> {
    const deadline = Date.now() + MAX_LOGIN_TIMEOUT_MS;
    let timer: NodeJS.Timeout | undefined;
    const answer = await new Promise<URL | null>((respond, reject) => {
      this.#setLogin({ phase: "browser", state, respond });
      timer = setTimeout(() => reject(createTimeoutError()), MAX_LOGIN_TIMEOUT_MS);
      this.#options.host.system.openAddress(url).catch(reject);
    }).finally(() => clearTimeout(timer));
    // A computer that has slept may bring the answer before the timer.
    if (Date.now() >= deadline) throw createTimeoutError();
    return answer;
  }

  #setLogin(login: Login | null): void {
    this.#login = login;
    this.#options.workspace.views?.shell.page.send("desktop:sign-in-phase", this.signInPhase);
  }

  #publish(): void {
    this.#options.workspace.broadcast("desktop:access", this.access);
    this.#options.onAccessChange();
  }

  #createStore(): DesktopAccountStore {
    const { host, path, drafts } = this.#options;
    return new DesktopAccountStore({
      host,
      path,
      upstream: drafts.state.upstream,
      onChange: () => this.#publish(),
      renewOwnSession: () => this.signIn(),
      switchAccount: (session) => this.#changeAccount(session),
    });
  }

  /**
   * Takes everything that belongs to an account out of the window and puts another in its place, or
   * none. The tabs come back with their drafts.
   */
  async #changeAccount(
    session: SignInSession | null,
    upstream = this.#current.upstream,
  ): Promise<boolean> {
    const { workspace } = this.#options;
    const { views } = workspace;
    if (!views || this.#clearing) return false;
    // A page that is still starting would be refused its workspace from here on.
    views.tabs.dropSpare();
    this.#clearing = true;
    try {
      await workspace.closing.saveDrafts();
      await this.#current.endSession();
      try {
        await this.#clearLocalSession(upstream);
        if (session) return await this.#current.acceptSession(session);
        await this.#options.drafts.leaveAccountPages();
        // This edition's server would be forgotten with the file.
        return edition.isEnterprise ? await this.#current.save(null) : true;
      } finally {
        // The shell page asks for its tabs while it loads, and is heard only after the change.
        this.#clearing = false;
        if (workspace.views === views) await workspace.loading.load(views);
      }
    } finally {
      this.#clearing = false;
      this.#options.onAccessChange();
    }
  }

  async #clearLocalSession(upstream: string | null): Promise<void> {
    const { host, drafts, workspace } = this.#options;
    cancelUpstreamRequests();
    try {
      this.#current.clear();
    } finally {
      try {
        await workspace.loading.unload();
      } finally {
        await clearAccountBrowsingData(host);
      }
    }
    await drafts.setUpstream(upstream);
    this.#current = this.#createStore();
  }
}

/** 32 random bytes as 43 letters. */
const createSecret = () => randomBytes(32).toString("base64url");

const createTimeoutError = () => new Error(t("Sign-in timed out. Please try again."));
