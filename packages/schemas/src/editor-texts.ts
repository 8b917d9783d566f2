import * as v from "valibot";
import { regexSchema } from "./regex.ts";

/**
 * What a workspace with a pattern holds beside its lists. A new field begins here: files, drafts, saved
 * workspaces and what counts as an unsaved change follow, and `content-version.ts` leads older ones along.
 */
export const editorTextsSchema = v.strictObject({
  ...regexSchema.entries,
  substString: v.string(),
  extractionString: v.string(),
});

export type EditorTexts = v.InferOutput<typeof editorTextsSchema>;
