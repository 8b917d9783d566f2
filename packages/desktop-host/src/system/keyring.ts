import { randomBytes } from "node:crypto";
import { runProgram } from "./run-program.ts";

/** What the system's keyring answers when asked for the application's key. */
export type KeyringAnswer = { key: Buffer } | { missing: "key" | "keyring" };

export interface Keyring {
  /** Reads the key that was made before. */
  read(): Promise<KeyringAnswer>;
  /** Reads the key, or makes one. */
  readOrMake(): Promise<KeyringAnswer>;
}

/** A locked keyring asks the user for its password; without an answer it counts as missing. */
const PATIENCE = 60_000;

/** The keyring of a Linux desktop, reached through `secret-tool`. */
export function openKeyring(applicationName: string): Keyring {
  const attributes = ["application", applicationName, "purpose", "saved account"];
  const read = async (): Promise<KeyringAnswer> => {
    const { code, output, errors } = await runProgram("secret-tool", ["lookup", ...attributes], {
      limit: PATIENCE,
    });
    const key = Buffer.from(output.trim(), "base64");
    if (code === 0 && key.length === 32) return { key };
    // It says nothing when the keyring is open and holds no such key.
    return { missing: code === 1 && !errors ? "key" : "keyring" };
  };
  return {
    read,
    async readOrMake() {
      const found = await read();
      if ("key" in found || found.missing === "keyring") return found;
      const label = `--label=${applicationName}`;
      await runProgram("secret-tool", ["store", label, ...attributes], {
        input: randomBytes(32).toString("base64"),
        limit: PATIENCE,
      });
      // Only what can be read back is a key to encrypt with.
      const made = await read();
      return "key" in made ? made : { missing: "keyring" };
    },
  };
}
