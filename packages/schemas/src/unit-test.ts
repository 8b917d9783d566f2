import * as v from "valibot";
import { itemKeySchema } from "./item-key.ts";
import { positiveIntegerSchema } from "./numbers.ts";

const textCriteria = ["STARTS_WITH", "ENDS_WITH", "CONTAINS", "EQUALS"] as const;

/** Builds the schema of a unit test; `properties` are members that come before its own. */
function createUnitTestSchema<const Properties extends v.ObjectEntries>(properties: Properties) {
  const common = {
    ...properties,
    description: v.nullable(v.string()),
    testString: v.string(),
    compareString: v.string(),
  };
  return v.union([
    v.strictObject({
      ...common,
      target: v.literal("regex"),
      criteria: v.picklist(["DOES_MATCH", "DOES_NOT_MATCH"]),
    }),
    v.strictObject({
      ...common,
      target: v.literal("full-match"),
      criteria: v.picklist(textCriteria),
    }),
    v.strictObject({
      ...common,
      /** A group number. */
      target: positiveIntegerSchema,
      criteria: v.picklist([...textCriteria, "IS_NULL"]),
    }),
  ]);
}

/** A unit test as saved workspaces hold it. */
export const unitTestSchema = createUnitTestSchema({});

/** A unit test as the editor holds it. */
export const editorUnitTestSchema = createUnitTestSchema({ key: itemKeySchema });

export type UnitTest = v.InferOutput<typeof editorUnitTestSchema>;
