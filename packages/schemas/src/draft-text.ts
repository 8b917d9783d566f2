import * as v from "valibot";
import { finiteNumberSchema } from "./numbers.ts";

/**
 * A change of a text that a draft will hold. Long texts travel ahead of their draft in this way, since
 * a page stands still for as long as it hands something over.
 */
export const draftTextChangeSchema = v.strictObject({
  /** What the draft will call the text by. */
  name: v.string(),
  /** What stands in the way, in UTF-16 code units; with null, all that follows. */
  from: finiteNumberSchema,
  to: v.nullable(finiteNumberSchema),
  insert: v.string(),
});

export type DraftTextChange = v.InferOutput<typeof draftTextChangeSchema>;

/** Stands in a draft for a text that has travelled ahead. */
export const draftTextReferenceSchema = v.strictObject({ longText: v.string() });

export type DraftTextReference = v.InferOutput<typeof draftTextReferenceSchema>;
