import type { FileContents } from "@sievelab/desktop-host";
import { atomicWriteAsync } from "../files/storage.ts";

/**
 * Writes a file of the session, and once more if its temporary one went away meanwhile: another program
 * that uses the folder wrote its own index, or took it for what a killed one left.
 */
export async function writeAgain(path: string, contents: FileContents): Promise<void> {
  try {
    await atomicWriteAsync(path, contents);
  } catch (error) {
    if (!(error instanceof Error && "code" in error && error.code === "ENOENT")) throw error;
    await atomicWriteAsync(path, contents);
  }
}
