import * as v from "valibot";
import { positiveIntegerSchema } from "./numbers.ts";

/** Where a workspace was last saved; null for nowhere yet. */
export const workspaceSaveDestinationSchema = v.nullable(v.picklist(["cloud", "file"]));

export type WorkspaceSaveDestination = v.InferOutput<typeof workspaceSaveDestinationSchema>;

/** How the signed-in user stands to a saved workspace. */
export const userDetailsSchema = v.strictObject({ isOwner: v.boolean(), isFavorite: v.boolean() });

export type UserDetails = v.InferOutput<typeof userDetailsSchema>;

/** The entry of a saved workspace in the community library. */
export const libraryDetailsSchema = v.strictObject({
  title: v.nullable(v.string()),
  description: v.nullable(v.string()),
  author: v.nullable(v.string()),
});

export type LibraryDetails = v.InferOutput<typeof libraryDetailsSchema>;

/** A saved permalink. The delete codes are secrets: no log, report, export or link may hold them. */
export const permalinkDetailsSchema = v.strictObject({
  fragment: v.nullable(v.string()),
  version: v.nullable(positiveIntegerSchema),
  title: v.nullable(v.string()),
  isPrivate: v.boolean(),
  isLocked: v.boolean(),
  isEditable: v.boolean(),
  isLibraryEntry: v.boolean(),
  permalinkDeleteCode: v.nullable(v.string()),
  permalinkVersionDeleteCode: v.nullable(v.string()),
  tags: v.array(v.string()),
});

export type PermalinkDetails = v.InferOutput<typeof permalinkDetailsSchema>;

/** All that a saved workspace has beside its content. */
export const workspaceDetailsSchema = v.strictObject({
  userDetails: userDetailsSchema,
  libraryDetails: libraryDetailsSchema,
  permalinkDetails: permalinkDetailsSchema,
});
