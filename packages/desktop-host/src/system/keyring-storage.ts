/*
 * Encrypts and decrypts texts with AES-256-GCM under a key from the keyring. Both ways get the key
 * through `#getKey`, which keeps the pending or finished request in `#key`, so that calls at the
 * same time share one. Only encrypting and the check for availability may make a key.
 */
import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import type { SecureStorage } from "../desktop-host.ts";
import type { Keyring } from "./keyring.ts";
import { explainMissingProgram } from "./missing-programs.ts";

const cipher = "aes-256-gcm";
const NONCE_LENGTH = 12;
const TAG_LENGTH = 16;

/** Encrypts with one random key that the system's keyring keeps: nonce, tag, then the text. */
export class KeyringStorage implements SecureStorage {
  readonly #keyring: Keyring;
  #key: Promise<Buffer> | null = null;

  constructor(keyring: Keyring) {
    this.#keyring = keyring;
  }

  /**
   * This can make and store the key, so a later `encrypt` finds it ready.
   */
  async isAvailable(): Promise<boolean> {
    return this.#getKey("make").then(
      () => true,
      () => false,
    );
  }

  explainMissingProgram(): string {
    return explainMissingProgram("libsecret-tools");
  }

  async encrypt(text: string): Promise<Uint8Array> {
    // GCM needs another nonce for each text under the same key. The tag exists only after
    // `final()`, so the parts are joined last: "secret" gives 12 + 16 + 6 = 34 bytes.
    const nonce = randomBytes(NONCE_LENGTH);
    const encryption = createCipheriv(cipher, await this.#getKey("make"), nonce);
    const encrypted = Buffer.concat([encryption.update(text, "utf8"), encryption.final()]);
    return Buffer.concat([nonce, encryption.getAuthTag(), encrypted]);
  }

  async decrypt(bytes: Uint8Array): Promise<string> {
    // A key made now could not open older data, so a lost one is reported instead.
    const key = await this.#getKey("read");
    const start = NONCE_LENGTH + TAG_LENGTH;
    // Exactly 28 bytes pass: they are the nonce and tag of an empty text.
    if (bytes.length < start) throw new Error("The encrypted data is damaged.");
    const decryption = createDecipheriv(cipher, key, bytes.subarray(0, NONCE_LENGTH));
    decryption.setAuthTag(bytes.subarray(NONCE_LENGTH, start));
    // `final()` throws when the tag does not match, so no altered text is returned.
    return Buffer.concat([decryption.update(bytes.subarray(start)), decryption.final()]).toString();
  }

  /** Asks the keyring once; after a failure the next use asks again. */
  #getKey(way: "read" | "make"): Promise<Buffer> {
    // `way` counts only for the call that starts the request; others get its outcome.
    this.#key ??= this.#askKeyring(way).catch((error) => {
      this.#key = null;
      throw error;
    });
    return this.#key;
  }

  async #askKeyring(way: "read" | "make"): Promise<Buffer> {
    const answer = await (way === "make" ? this.#keyring.readOrMake() : this.#keyring.read());
    if ("key" in answer) return answer.key;
    throw new Error(
      answer.missing === "key"
        ? "The key of the encrypted data is no longer in the keyring."
        : "The system's keyring is temporarily unavailable.",
    );
  }
}
