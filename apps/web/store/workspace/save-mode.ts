import type { RootState } from "../root-state.ts";
import type { Settings } from "../settings/settings.ts";
import type { Access } from "./readers.ts";

export type SaveMode = Settings["saveMode"];

/** How open a new workspace becomes that is saved in a mode. */
export const toAccess = (saveMode: SaveMode = "public"): Access => ({
  isPrivate: saveMode === "private",
  isLocked: saveMode === "locked",
  isLibraryEntry: false,
});

const fromMostPrivate: readonly SaveMode[] = ["private", "locked", "public"];

/**
 * How a new workspace or a copy is to be saved; undefined without an account, where all are public.
 * Another computer may have changed the account's setting, and a copy of what is private holds the same
 * text: of all that speaks for a mode the most private counts, and a setting that isn't known is private.
 */
export function chooseSaveMode(
  { user, settings, workspace }: Pick<RootState, "user" | "settings" | "workspace">,
  accountMode: SaveMode = "private",
): SaveMode | undefined {
  if (!user.signedIn) return undefined;
  const copied = workspace.permalinkDetails.isPrivate ? "private" : "public";
  const reasons = [settings.saveMode, accountMode, copied];
  return fromMostPrivate.find((mode) => reasons.includes(mode));
}
