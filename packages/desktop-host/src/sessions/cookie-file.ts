import { existsSync } from "node:fs";
import { readFile, rm } from "node:fs/promises";
import type { Cookie, SecureStorage } from "../desktop-host.ts";
import { replaceFile } from "../system/replace-file.ts";
import { CookieJar } from "./cookie-jar.ts";

/**
 * Cookies that outlive the program, encrypted, since whoever holds them is signed in. Without a
 * keyring they last as long as the program.
 */
export class CookieFile {
  readonly #path: string;
  readonly #storage: SecureStorage;
  /** The file holds cookies that a start with the keyring may still read. */
  #isUnread = false;
  #writing: Promise<void> = Promise.resolve();

  constructor(path: string, storage: SecureStorage) {
    this.#path = path;
    this.#storage = storage;
  }

  async open(): Promise<CookieJar> {
    return new CookieJar(await this.#read(), (cookies) => {
      const lasting = cookies.filter(({ expires }) => expires !== null);
      // Only who clears them all, as at a sign-out, wants to be rid of those as well.
      if (this.#isUnread && cookies.length && !lasting.length) return;
      this.#writing = this.#writing.then(() => this.#write(lasting));
    });
  }

  /** Resolves when everything so far lies on the disk. */
  flush(): Promise<void> {
    return this.#writing;
  }

  async #read(): Promise<Cookie[]> {
    // The keyring is asked only when there is something to read.
    if (!existsSync(this.#path)) return [];
    try {
      return JSON.parse(await this.#storage.decrypt(await readFile(this.#path)));
    } catch {
      this.#isUnread = true;
      console.error("The saved cookies cannot be read; sign in again.");
      return [];
    }
  }

  async #write(cookies: readonly Cookie[]): Promise<void> {
    try {
      if (!cookies.length) return await rm(this.#path, { force: true });
      await replaceFile(this.#path, await this.#storage.encrypt(JSON.stringify(cookies)));
      this.#isUnread = false;
    } catch {
      console.error("The cookies could not be saved and last until the program ends.");
    }
  }
}
