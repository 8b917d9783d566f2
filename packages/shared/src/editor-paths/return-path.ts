import { withoutDialogParams } from "./workspace-identity.ts";

/** The longest return path that is followed, in UTF-16 code units. */
const MAX_RETURN_PATH_LENGTH = 4096;

/** Can never be a real server: names under ".invalid" are reserved. */
const PLACEHOLDER_ORIGIN = "https://return.invalid";

/** Gives a path of this application that is safe to go to after sign-in, or null. */
export function normalizeReturnPath(value: unknown): string | null {
  if (typeof value !== "string" || !value.startsWith("/")) return null;
  if (value.length > MAX_RETURN_PATH_LENGTH || !URL.canParse(value, PLACEHOLDER_ORIGIN)) {
    return null;
  }
  const url = new URL(value, PLACEHOLDER_ORIGIN);
  // "//host/x" and "/\host/x" name another server, though they begin like a path.
  if (url.origin !== PLACEHOLDER_ORIGIN || url.pathname.startsWith("//")) return null;
  const query = withoutDialogParams(url.search);
  return url.pathname + (query && `?${query}`) + url.hash;
}
