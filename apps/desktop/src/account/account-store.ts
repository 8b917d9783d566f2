import { existsSync, rmSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { isDeepStrictEqual } from "node:util";
import { type DesktopHost, replaceFileNow, type SecureStorage } from "@sievelab/desktop-host";
import { check, type SessionUser, sessionUserSchema } from "@sievelab/schemas";
import { DEFAULT_UPSTREAM, getErrorMessage } from "@sievelab/shared";
import { t } from "@sievelab/translations";
import * as v from "valibot";
import { edition } from "../app/edition.ts";
import { parseJson } from "../files/storage.ts";
import { isOwnServer } from "../network/own-server.ts";
import { cancelUpstreamRequests, normalizeUpstream } from "../network/upstream.ts";
import {
  clearAccountBrowsingData,
  copyCookies,
  readSignInSession,
  revokeUpstreamSession,
  type SignInSession,
} from "./account-requests.ts";

/** Who is signed in at which server. Without an account the record only remembers the server. */
const savedAccountSchema = v.object({
  upstream: v.nullable(v.string()),
  userId: sessionUserSchema.entries.userId,
  account: v.nullable(sessionUserSchema),
});

type SavedAccount = v.InferOutput<typeof savedAccountSchema>;

export interface AccountStoreOptions {
  host: DesktopHost;
  /** The encrypted file. */
  path: string;
  /** The origin of the server; null while the user has connected to none. */
  upstream: string | null;
  /** The account that the pages know is another one now. */
  onChange: () => void;
  /** Begins another session at the server inside this program. */
  renewOwnSession: () => Promise<boolean>;
  /** Takes in a session of somebody else than the one who was signed in. */
  switchAccount: (session: SignInSession) => Promise<boolean>;
}

/**
 * What keeps the record from others: the keyring, as it does with the cookies. The server of whoever uses
 * this program asks for no password, and its workspaces lie unencrypted beside the file: a keyring would
 * protect nothing there, and keep those out who have none.
 */
function chooseStorage(
  { secureStorage }: DesktopHost,
  upstream: string | null,
): Pick<SecureStorage, "isAvailable" | "encrypt" | "decrypt"> {
  if (!isOwnServer(upstream)) return secureStorage;
  return {
    isAvailable: async () => true,
    encrypt: async (text) => Buffer.from(text),
    async decrypt(bytes) {
      const text = Buffer.from(bytes).toString();
      if (parseJson(text) !== undefined) return text;
      // Earlier versions encrypted it. Who has lost the key signs in again, which asks for nothing.
      return secureStorage.decrypt(bytes).catch(() => "");
    },
  };
}

/** The account at one server. Every change of the account replaces the whole store. */
export class DesktopAccountStore {
  readonly #options: AccountStoreOptions;
  #upstream: string | null;
  #saved: SavedAccount | null = null;
  /** The newest record on its way to the file; an older one must not follow it. */
  #pendingWrite: SavedAccount | null = null;
  #storageError: string | null = null;
  /** Rises whenever the cookies become those of another session: what began before is dropped. */
  #generation = 0;

  constructor(options: AccountStoreOptions) {
    this.#options = options;
    this.#upstream = options.upstream;
  }

  get upstream(): string | null {
    return this.#upstream;
  }

  get account(): SessionUser | null {
    return this.#saved?.account ?? null;
  }

  get #storage() {
    return chooseStorage(this.#options.host, this.#upstream);
  }

  /** Reads the file, and answers a warning for the user when that fails. */
  async initialize(isSessionEmpty: boolean): Promise<string | null> {
    const { host, path } = this.#options;
    if (!existsSync(path)) return null;
    let bytes: Uint8Array;
    try {
      bytes = await readFile(path);
      if (!(await this.#storage.isAvailable())) return this.#refuseStorage();
    } catch {
      return this.#refuseStorage();
    }
    try {
      const saved = parseJson(await this.#storage.decrypt(bytes));
      if (!check(savedAccountSchema, saved)) {
        throw new Error("Unable to read the saved desktop account.");
      }
      this.#adoptUpstream(saved.upstream && normalizeUpstream(saved.upstream), isSessionEmpty);
      const { default: session } = host.sessions;
      // Where no keyring has kept the session, the pages hear of the account once there is another one:
      // what they ask before would be answered as if they had no rights.
      const mayRenew = saved.account !== null && isOwnServer(this.#upstream);
      const isLost = mayRenew && (await session.cookies()).length === 0;
      const isRenewed = isLost && (await this.#options.renewOwnSession().catch(() => false));
      if (!isRenewed) this.#replaceSaved(saved);
      return null;
    } catch (error) {
      if (getErrorMessage(error).includes("temporarily unavailable")) return this.#refuseStorage();
      if (this.#upstream) await revokeUpstreamSession(host, this.#upstream);
      await clearAccountBrowsingData(host);
      rmSync(path, { force: true });
      return t(
        "The app cannot read your saved account. Sign in again. Your local drafts are kept.",
      );
    }
  }

  /** Fails when nothing can keep the account safe. */
  async requireSecureStorage(): Promise<void> {
    if (this.#storageError) throw new Error(this.#storageError);
    if (await this.#storage.isAvailable()) return;
    const { secureStorage } = this.#options.host;
    const hint =
      secureStorage.explainMissingProgram() ||
      t("Install or unlock a keyring, such as gnome-keyring, then try again.");
    throw new Error(`${t("Secure account storage is unavailable.")} ${hint}`);
  }

  requireUpstream(): string {
    if (this.#upstream === null) throw new Error(t("Connect to an enterprise server first."));
    return this.#upstream;
  }

  /** Trades the code of a sign-in for a session; false when another change came before its end. */
  async signInWithCode(code: string, verifier: string): Promise<boolean> {
    const generation = this.#generation;
    const session = await readSignInSession(
      this.#options.host,
      this.requireUpstream(),
      "/oauth/desktop/session",
      {
        method: "POST",
        headers: { "content-type": "application/json" },
        body: JSON.stringify({ code, code_verifier: verifier }),
      },
    );
    if (generation !== this.#generation) return false;
    const userId = this.#saved?.userId ?? null;
    if (userId !== null && userId !== session.account.userId) {
      return this.#options.switchAccount(session);
    }
    cancelUpstreamRequests();
    await this.endSession();
    return generation === this.#generation && this.acceptSession(session);
  }

  /** Gives the pages' requests the cookies of a session, and remembers whose they are. */
  async acceptSession({ account, cookies }: SignInSession): Promise<boolean> {
    const upstream = this.requireUpstream();
    const session = this.#options.host.sessions.default;
    const generation = ++this.#generation;
    try {
      await copyCookies(session, upstream, cookies);
      return generation === this.#generation && (await this.save(account));
    } catch (error) {
      if (generation === this.#generation && this.#saved?.userId !== account.userId) {
        await Promise.all(
          cookies.map(({ name, path }) => session.removeCookie(upstream + path, name)),
        );
      }
      throw error;
    }
  }

  /** Writes who is signed in to the file; false when a newer record or `clear` came meanwhile. */
  async save(account: SessionUser | null): Promise<boolean> {
    const record = { upstream: this.#upstream, userId: account?.userId ?? null, account };
    this.#pendingWrite = record;
    try {
      const bytes = await this.#storage.encrypt(JSON.stringify(record));
      if (this.#pendingWrite !== record) return false;
      replaceFileNow(this.#options.path, bytes);
      this.#replaceSaved(record);
      return true;
    } finally {
      if (this.#pendingWrite === record) this.#pendingWrite = null;
    }
  }

  /** Ends the session on its server, if there is one. */
  async endSession(): Promise<void> {
    if (this.#upstream && this.account) {
      await revokeUpstreamSession(this.#options.host, this.#upstream);
    }
  }

  /** Forgets the account, also on the disk. */
  clear(): void {
    const { path } = this.#options;
    this.#generation++;
    this.#pendingWrite = null;
    this.#replaceSaved(null);
    for (const file of [path, `${path}.tmp`]) rmSync(file, { force: true });
  }

  /** Only an edition that finds its server in the file may take another one from there. */
  #adoptUpstream(saved: string | null, isSessionEmpty: boolean): void {
    if (saved === this.#upstream) return;
    const isUnset = edition.isEnterprise && this.#upstream === null && isSessionEmpty;
    if (!isUnset || saved === DEFAULT_UPSTREAM) {
      throw new Error("The saved desktop account belongs to a different server.");
    }
    this.#upstream = saved;
  }

  #replaceSaved(record: SavedAccount | null): void {
    const before = this.account;
    this.#saved = record;
    if (!isDeepStrictEqual(before, this.account)) this.#options.onChange();
  }

  /** The file stays as it is for a start at which the keyring answers. */
  #refuseStorage(): string {
    this.#storageError = t(
      "Secure account storage is unavailable. Your saved account is unchanged. Restart the app when secure storage is available.",
    );
    return `${this.#storageError} ${t("Your local drafts are kept.")}`;
  }
}
