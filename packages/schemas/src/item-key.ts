import * as v from "valibot";

/**
 * The key of an item in a list. Pages keep what they know of an item in a record under its key, where
 * a name that every object has, such as "__proto__", would lead to what all objects share.
 */
export const itemKeySchema = v.pipe(
  v.string(),
  v.check((key) => !(key in Object.prototype)),
);
