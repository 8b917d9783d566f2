import * as v from "valibot";

/** A member that counts as missing when it cannot be read, as when it is null. */
export const given = <const Schema extends v.GenericSchema>(schema: Schema) =>
  v.fallback(v.optional(schema), undefined);

/** A text, also when it was written as a number. */
export const textSchema = v.pipe(v.union([v.string(), v.number()]), v.transform(String));

export const cutAt = (length: number) =>
  v.pipe(
    textSchema,
    v.transform((text) => text.slice(0, length)),
  );

/** Letters; some models put something between them. */
export const flagsSchema = v.pipe(
  v.string(),
  v.transform((flags) => flags.replace(/[\s,/]/g, "")),
  v.regex(/^[A-Za-z]{0,20}$/),
);

/** The first so many items of a list that can be read. */
export const listOf = <const Item extends v.GenericSchema>(item: Item, most: number) =>
  v.pipe(
    v.fallback(v.array(v.unknown()), []),
    v.transform((items) =>
      items
        .flatMap((each) => {
          const result = v.safeParse(item, each);
          return result.success ? [result.output] : [];
        })
        .slice(0, most),
    ),
  );
