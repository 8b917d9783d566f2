import * as v from "valibot";
import { itemKeySchema } from "./item-key.ts";

const testStringProperties = {
  name: v.nullable(v.string()),
  /** Null for a test string that was never given text. */
  value: v.nullable(v.string()),
  disabled: v.boolean(),
};

/** A test string as saved workspaces hold it. */
export const testStringSchema = v.strictObject(testStringProperties);

/** A test string as the editor holds it. */
export const editorTestStringSchema = v.strictObject({
  key: itemKeySchema,
  ...testStringProperties,
});

export type TestString = v.InferOutput<typeof editorTestStringSchema>;
