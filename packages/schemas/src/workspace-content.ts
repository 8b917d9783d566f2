import * as v from "valibot";
import { editorTextsSchema } from "./editor-texts.ts";
import { textPipelineSchema } from "./pipeline-layer.ts";
import { toSavedTexts } from "./saved-texts.ts";
import { testStringSchema } from "./test-string.ts";
import { unitTestSchema } from "./unit-test.ts";

/** What a save to the backend sends: a text pipeline, or a pattern with all that belongs to it. */
export const workspaceContentSchema = v.variant("editorMode", [
  v.strictObject({
    editorMode: v.literal("text-pipeline"),
    ...textPipelineSchema.entries,
  }),
  v.strictObject({
    editorMode: v.picklist(["match", "substitution", "extraction", "unit-tests"]),
    unitTests: v.array(unitTestSchema),
    ...toSavedTexts(editorTextsSchema.entries),
    testStrings: v.array(testStringSchema),
  }),
]);

export type WorkspaceContent = v.InferOutput<typeof workspaceContentSchema>;
