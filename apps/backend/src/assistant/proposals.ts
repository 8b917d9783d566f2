import {
  editorPipelineLayerSchema,
  type PipelineLayer,
  pipelineLayerSchema,
  unitTestSchema,
} from "@sievelab/schemas";
import { ASSISTANT_LIMITS } from "@sievelab/shared";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import { createSecret } from "../secrets.ts";

const upTo = (length: number) => v.pipe(v.string(), v.maxLength(length));

const regexAnswerSchema = v.object({
  message: v.pipe(v.string(), v.nonEmpty()),
  regex: v.optional(upTo(ASSISTANT_LIMITS.regexLength)),
  flags: v.optional(v.pipe(v.string(), v.regex(/^[A-Za-z]{0,20}$/))),
  replacement: v.optional(upTo(ASSISTANT_LIMITS.substitutionLength)),
  operation: v.optional(v.picklist(["match", "substitution", "extraction", "unit-tests"])),
  tests: v.optional(v.pipe(v.array(unitTestSchema), v.maxLength(ASSISTANT_LIMITS.testCount)), []),
  testStrings: v.optional(
    v.pipe(
      v.array(
        v.object({
          name: v.optional(upTo(ASSISTANT_LIMITS.nameLength)),
          value: upTo(ASSISTANT_LIMITS.attachmentCharacters),
        }),
      ),
      v.maxLength(ASSISTANT_LIMITS.testStringCount),
    ),
    [],
  ),
});

const pipelineAnswerSchema = v.object({
  message: v.pipe(v.string(), v.nonEmpty()),
  layers: v.optional(
    v.pipe(v.array(v.union([pipelineLayerSchema, editorPipelineLayerSchema])), v.maxLength(100)),
  ),
});

/** Reads a model's answer; one that has not the form asked for goes no further. */
function readAnswer<const Schema extends v.GenericSchema>(
  schema: Schema,
  text: string,
): v.InferOutput<Schema> {
  // Some models put their JSON into a block of code.
  const json = text.trim().replace(/^```(?:json)?\n|\n```$/g, "");
  try {
    return v.parse(schema, JSON.parse(json));
  } catch {
    throw new HTTPException(502);
  }
}

/** What a model proposes for a pattern. */
export function readRegexAnswer(text: string) {
  const answer = readAnswer(regexAnswerSchema, text);
  return {
    ...answer,
    tests: answer.tests.map((test) => ({
      ...test,
      id: createSecret(),
      description: test.description?.slice(0, ASSISTANT_LIMITS.testDescriptionLength) ?? null,
    })),
  };
}

/** What a model proposes in place of some layers; each has a key, that of the old one it stands for. */
export function readPipelineAnswer(text: string, replaced: readonly PipelineLayer[]) {
  const { message, layers } = readAnswer(pipelineAnswerSchema, text);
  const keys = new Set(replaced.map(({ key }) => key));
  return {
    message,
    layers: layers?.map((layer): PipelineLayer => {
      const isKept = "key" in layer && keys.delete(layer.key);
      return isKept ? (layer as PipelineLayer) : { ...layer, key: createSecret() };
    }),
  };
}
