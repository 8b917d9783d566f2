import { t } from "@sievelab/translations";
import { NewerDatabaseError } from "./open-database.ts";
import { openSound } from "./open-file.ts";
import { isDamage, rescueRows } from "./rescue-rows.ts";
import { deleteFile, keepDamaged, listAside } from "./set-aside.ts";

/**
 * Brings back into a person's database what lies aside. Earlier versions of this program set aside also
 * those of newer ones. Gives what to tell about the one that was `damaged` just now.
 */
export async function takeBack(path: string, damaged: string | null): Promise<string | null> {
  let warning: string | null = null;
  for (const file of listAside(path)) {
    const place = await takeFile(path, file).catch((error) => {
      // The next start tries again.
      console.warn(error.message);
      return file;
    });
    if (file !== damaged) continue;
    warning = t(
      "Your saved workspaces were damaged. What could still be read is back, and the damaged file is preserved at:\n{1}",
      place,
    );
  }
  return warning;
}

/** Gives the place where the file is afterwards; a sound one is not needed any more. */
async function takeFile(path: string, file: string): Promise<string> {
  try {
    // Brings its tables up to date.
    await (await openSound(file)).destroy();
    await rescueRows(path, file);
    deleteFile(file);
    return path;
  } catch (error) {
    // A newer version comes and takes it.
    if (error instanceof NewerDatabaseError) return file;
    if (!isDamage(error)) throw error;
  }
  await rescueRows(path, file).catch((error) => {
    if (!isDamage(error)) throw error;
  });
  return keepDamaged(file);
}
