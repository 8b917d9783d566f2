import { EDITOR_MODES } from "@sievelab/shared";
import * as v from "valibot";
import { editorTextsSchema } from "./editor-texts.ts";
import { editorPipelineLayerSchema } from "./pipeline-layer.ts";
import { editorTestStringSchema } from "./test-string.ts";
import { editorUnitTestSchema } from "./unit-test.ts";
import {
  libraryDetailsSchema,
  permalinkDetailsSchema,
  userDetailsSchema,
} from "./workspace-details.ts";

const persistedEditorModeSchema = v.picklist(EDITOR_MODES);

const editorContent = v.strictObject({
  ...editorTextsSchema.entries,
  testStrings: v.pipe(v.array(editorTestStringSchema), v.minLength(1)),
  selectedTestStringKey: v.string(),
  persistedEditorMode: persistedEditorModeSchema,
  unitTests: v.array(editorUnitTestSchema),
  pipeline: v.strictObject({
    initialInput: v.string(),
    layers: v.array(editorPipelineLayerSchema),
    selectedLayerKey: v.nullable(v.string()),
  }),
});

/** What a draft carries beyond its content, so that it keeps its saved identity when restored. */
export const recoveryDetailsSchema = v.strictObject({
  persistedEditorMode: persistedEditorModeSchema,
  userDetails: userDetailsSchema,
  libraryDetails: libraryDetailsSchema,
  permalink: permalinkDetailsSchema,
});

export type RecoveryDetails = v.InferOutput<typeof recoveryDetailsSchema>;

function hasUniqueKeys(items: readonly { key: string }[]): boolean {
  return new Set(items.map((item) => item.key)).size === items.length;
}

/** Keys must be unique in their list, and a selection must name an item that is there. */
function validSelection({
  testStrings,
  selectedTestStringKey,
  unitTests,
  pipeline,
}: v.InferOutput<typeof editorContent>): boolean {
  return (
    hasUniqueKeys(testStrings) &&
    testStrings.some((testString) => testString.key === selectedTestStringKey) &&
    hasUniqueKeys(unitTests) &&
    hasUniqueKeys(pipeline.layers) &&
    (pipeline.selectedLayerKey === null ||
      pipeline.layers.some((layer) => layer.key === pipeline.selectedLayerKey))
  );
}

/** The content of a workspace file. */
export const desktopEditorContentSchema = v.pipe(editorContent, v.check(validSelection));

export type DesktopEditorContent = v.InferOutput<typeof desktopEditorContentSchema>;

/** The content of a draft: that of a file alone, or with all details of a saved workspace. */
export const desktopWorkspaceSchema = v.union([
  v.pipe(
    v.strictObject({ ...editorContent.entries, ...recoveryDetailsSchema.entries }),
    v.check((workspace) => validSelection(workspace)),
  ),
  desktopEditorContentSchema,
]);

export type DesktopWorkspace = v.InferOutput<typeof desktopWorkspaceSchema>;
