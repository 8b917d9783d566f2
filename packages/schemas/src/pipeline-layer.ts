/*
 * Checks the layers of a text pipeline, both as they are saved and as the editor holds them. One
 * builder makes both schemas, so they differ in nothing but the key, which the editor's form needs
 * and the saved form refuses. In each, the operation settles which type, settings and further
 * members a layer must have. A whole saved pipeline is then a list of saved layers beside its
 * initial input.
 */
import * as v from "valibot";
import { itemKeySchema } from "./item-key.ts";
import { positiveIntegerSchema } from "./numbers.ts";
import { regexSchema } from "./regex.ts";

/** Builds the schema of a pipeline layer; `properties` are members that come before its own. */
function createPipelineLayerSchema<const Properties extends v.ObjectEntries>(
  properties: Properties,
) {
  const common = { ...properties, name: v.nullable(v.string()), disabled: v.boolean() };
  const text = { ...common, type: v.literal("text") };
  const regex = { ...common, type: v.literal("regex"), ...regexSchema.entries };
  // Valibot picks the member by `operation`, so type and settings are held to that operation:
  // "filter-lines" with a `substitution` fails, and so does "sort-lines" with the type "regex".
  return v.variant("operation", [
    v.strictObject({
      ...text,
      operation: v.picklist(["trim-lines", "unique-lines", "remove-empty-lines"]),
      settings: v.strictObject({}),
    }),
    v.strictObject({
      ...text,
      operation: v.literal("case-transform"),
      settings: v.strictObject({ case: v.picklist(["uppercase", "lowercase"]) }),
    }),
    v.strictObject({
      ...text,
      operation: v.literal("sort-lines"),
      settings: v.strictObject({ direction: v.picklist(["ascending", "descending"]) }),
    }),
    v.strictObject({
      ...text,
      operation: v.literal("limit-lines"),
      settings: v.strictObject({
        from: v.picklist(["first", "last"]),
        count: positiveIntegerSchema,
      }),
    }),
    v.strictObject({
      ...text,
      operation: v.literal("normalize-unicode"),
      settings: v.strictObject({ form: v.picklist(["NFC", "NFD", "NFKC", "NFKD"]) }),
    }),
    v.strictObject({
      ...regex,
      operation: v.picklist(["replace", "extract"]),
      substitution: v.string(),
      settings: v.strictObject({}),
    }),
    v.strictObject({
      ...regex,
      operation: v.literal("filter-lines"),
      settings: v.strictObject({ mode: v.picklist(["keep", "remove"]) }),
    }),
  ]);
}

/** A pipeline layer as saved workspaces hold it. */
export const pipelineLayerSchema = createPipelineLayerSchema({});

/** A pipeline layer as the editor holds it. */
export const editorPipelineLayerSchema = createPipelineLayerSchema({ key: itemKeySchema });

/**
 * Comes from the editor's schema, so it has a `key`; the saved schema is strict and refuses such a
 * layer until the key is taken off.
 */
export type PipelineLayer = v.InferOutput<typeof editorPipelineLayerSchema>;

/** A saved text pipeline. */
export const textPipelineSchema = v.strictObject({
  initialInput: v.string(),
  layers: v.array(pipelineLayerSchema),
});
