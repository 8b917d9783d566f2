import * as v from "valibot";

/** The ids of the ten regular-expression flavours. */
export const flavorSchema = v.picklist([
  "pcre",
  "pcre2",
  "javascript",
  "python",
  "golang",
  "java",
  "dotnet",
  "rust",
  "posix_ere",
  "posix_bre",
]);

/** What every record with a pattern says about how to read it. */
export const regexParserOptionProperties = {
  flags: v.string(),
  delimiter: v.string(),
  flavor: flavorSchema,
};

/** A pattern with all that decides how it is read. */
export const regexSchema = v.strictObject({ regex: v.string(), ...regexParserOptionProperties });

export type RegexData = v.InferOutput<typeof regexSchema>;
