import { type FileContents, isMissing, replaceFile } from "@sievelab/desktop-host";
import { explainWriteErrors } from "../files/file-errors.ts";

/**
 * Writes a file of the session, and once more if its temporary one went away meanwhile: another program
 * that uses the folder wrote its own index, or took it for what a killed one left.
 */
export function writeAgain(path: string, contents: FileContents): Promise<void> {
  return explainWriteErrors(async () => {
    try {
      await replaceFile(path, contents);
    } catch (error) {
      if (!isMissing(error)) throw error;
      await replaceFile(path, contents);
    }
  });
}
