/** Encryption with a key that the operating system's keyring holds. */
export interface SecureStorage {
  isAvailable(): Promise<boolean>;
  /** Says how to install the program that it needs; "" when that is there. */
  explainMissingProgram(): string;
  encrypt(text: string): Promise<Uint8Array>;
  /** The error's message holds "temporarily unavailable" when the keyring is locked for now. */
  decrypt(bytes: Uint8Array): Promise<string>;
}
