/*
 * Describes in JSON schema the two forms an answer can take, one about a pattern and one about a
 * pipeline. Small helpers build both, and the layers of a pipeline come from `layerForms`, one
 * schema for each form.
 */
import { type LayerForm, layerForms } from "./layer-forms.ts";

/** A JSON schema, as far as services hold their models to it: every member is there, null when not meant. */
export type AnswerSchema = Record<string, unknown>;

const text = { type: "string" };
const textOrNull = { type: ["string", "null"] };
/**
 * Also used with a single value, which then is the only one allowed.
 */
const oneOf = (...values: readonly string[]) => ({ type: "string", enum: values });

/**
 * Requires every property and forbids others, so a member that may be absent has to allow null
 * instead.
 */
const record = (properties: Record<string, unknown>) => ({
  type: "object",
  properties,
  required: Object.keys(properties),
  additionalProperties: false,
});

const listOrNull = (items: unknown) => ({ anyOf: [{ type: "array", items }, { type: "null" }] });

const comparisons = ["STARTS_WITH", "ENDS_WITH", "CONTAINS", "EQUALS"];

/**
 * The target and its criteria are tied together: "regex" can only match or not match, and IS_NULL
 * goes with an integer target alone.
 */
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

/**
 * Bare properties rather than a schema, to be spread into the layers of type "regex".
 */
const pattern = { regex: text, flags: text, delimiter: text, flavor: text };

/**
 * Each form gets its own schema, so a layer cannot combine its type with the operations of
 * another. A setting without listed values takes an integer, and a false condition spreads
 * nothing.
 */
const createLayerSchema = ({ type, operations, settings, hasSubstitution }: LayerForm) =>
  record({
    key: textOrNull,
    name: textOrNull,
    disabled: { type: "boolean" },
    type: oneOf(type),
    operation: oneOf(...operations),
    settings: record(
      Object.fromEntries(
        settings.map(([name, values]) => [name, values ? oneOf(...values) : { type: "integer" }]),
      ),
    ),
    ...(type === "regex" && pattern),
    ...(hasSubstitution && { substitution: text }),
  });

/** The form of an answer about a text pipeline. */
export const pipelineAnswerSchema: AnswerSchema = record({
  message: text,
  layers: listOrNull({ anyOf: layerForms.map(createLayerSchema) }),
});
