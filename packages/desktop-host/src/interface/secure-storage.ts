/** Encryption with a key that the operating system's keyring holds. */
export interface SecureStorage {
  isAvailable(): Promise<boolean>;
  encrypt(text: string): Promise<Uint8Array>;
  /** The error's message holds "temporarily unavailable" when the keyring is locked for now. */
  decrypt(bytes: Uint8Array): Promise<string>;
}
