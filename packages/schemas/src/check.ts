import * as v from "valibot";

/** Tells whether a value that came from outside has exactly the form of a schema. */
export function check<const Schema extends v.GenericSchema>(
  schema: Schema,
  value: unknown,
): value is v.InferOutput<Schema> {
  return v.is(schema, value);
}
