/** A JSON schema, as far as services hold their models to it: every member is there, null when not meant. */
export type AnswerSchema = Record<string, unknown>;

const text = { type: "string" };
const textOrNull = { type: ["string", "null"] };
const oneOf = (...values: string[]) => ({ type: "string", enum: values });

const record = (properties: Record<string, unknown>) => ({
  type: "object",
  properties,
  required: Object.keys(properties),
  additionalProperties: false,
});

const listOrNull = (items: unknown) => ({ anyOf: [{ type: "array", items }, { type: "null" }] });

const comparisons = ["STARTS_WITH", "ENDS_WITH", "CONTAINS", "EQUALS"];

const createTestSchema = (target: unknown, ...criteria: string[]) =>
  record({
    description: text,
    testString: text,
    target,
    criteria: oneOf(...criteria),
    compareString: text,
  });

/** The form of an answer about a pattern. */
export const regexAnswerSchema: AnswerSchema = record({
  message: text,
  regex: textOrNull,
  flags: textOrNull,
  operation: {
    anyOf: [oneOf("match", "substitution", "extraction", "unit-tests"), { type: "null" }],
  },
  replacement: textOrNull,
  testStrings: listOrNull(record({ name: textOrNull, value: text })),
  tests: listOrNull({
    anyOf: [
      createTestSchema(oneOf("regex"), "DOES_MATCH", "DOES_NOT_MATCH"),
      createTestSchema(oneOf("full-match"), ...comparisons),
      createTestSchema({ type: "integer" }, ...comparisons, "IS_NULL"),
    ],
  }),
});

const createLayerSchema = (type: string, operations: string[], settings = {}, more = {}) =>
  record({
    key: textOrNull,
    name: textOrNull,
    disabled: { type: "boolean" },
    type: oneOf(type),
    operation: oneOf(...operations),
    settings: record(settings),
    ...more,
  });

const pattern = { regex: text, flags: text, delimiter: text, flavor: text };

/** The form of an answer about a text pipeline. */
export const pipelineAnswerSchema: AnswerSchema = record({
  message: text,
  layers: listOrNull({
    anyOf: [
      createLayerSchema("text", ["trim-lines", "unique-lines", "remove-empty-lines"]),
      createLayerSchema("text", ["case-transform"], { case: oneOf("uppercase", "lowercase") }),
      createLayerSchema("text", ["sort-lines"], { direction: oneOf("ascending", "descending") }),
      createLayerSchema("text", ["limit-lines"], {
        from: oneOf("first", "last"),
        count: { type: "integer" },
      }),
      createLayerSchema("text", ["normalize-unicode"], {
        form: oneOf("NFC", "NFD", "NFKC", "NFKD"),
      }),
      createLayerSchema("regex", ["replace", "extract"], {}, { ...pattern, substitution: text }),
      createLayerSchema("regex", ["filter-lines"], { mode: oneOf("keep", "remove") }, pattern),
    ],
  }),
});
