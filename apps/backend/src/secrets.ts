import { createHash, randomBytes } from "node:crypto";
import * as v from "valibot";

/** A secret that nobody guesses: 256 random bits as 43 letters of base64url. */
export function createSecret(): string {
  return randomBytes(32).toString("base64url");
}

/** The form of a secret; the reason for refusing one must not repeat it. */
export const secretSchema = v.pipe(v.string(), v.regex(/^[\w-]{43}$/, "This is no such code"));

/**
 * Makes another secret, which does not give the first one away: the database keeps it of those that are
 * only ever compared.
 */
export function hashSecret(secret: string): string {
  return createHash("sha256").update(secret).digest("base64url");
}
