import * as v from "valibot";
import { positiveIntegerSchema } from "./numbers.ts";

/** Who is signed in, as the backend reports it. */
export const sessionUserSchema = v.object({
  userId: v.nullable(positiveIntegerSchema),
  accountName: v.nullable(v.string()),
  email: v.nullable(v.string()),
  /** The short text behind the avatar's picture. */
  avatarLabel: v.nullable(v.string()),
  avatarUrl: v.nullable(v.string()),
  serviceProvider: v.nullable(v.string()),
  isLibraryModerator: v.boolean(),
  signedIn: v.boolean(),
});

export type SessionUser = v.InferOutput<typeof sessionUserSchema>;
