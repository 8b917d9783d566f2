import { getDelimiters } from "@sievelab/regex-parser";
import {
  flavorSchema,
  type PipelineLayer,
  pipelineLayerSchema,
  type RegexData,
} from "@sievelab/schemas";
import { ASSISTANT_LIMITS, isRecord } from "@sievelab/shared";
import { HTTPException } from "hono/http-exception";
import * as v from "valibot";
import { createSecret } from "../secrets.ts";
import { cutAt, flagsSchema, given, listOf, textSchema } from "./answer-members.ts";
import { readAnswerText } from "./answer-text.ts";
import { fitRegex, fitReplacement } from "./written-pattern.ts";

const answerSchema = v.object({
  message: given(textSchema),
  layers: listOf(v.unknown(), 100),
});

/** What a layer that cannot be read is called: its name, or its operation. */
const layerNameSchema = v.fallback(cutAt(ASSISTANT_LIMITS.nameLength), "layers");

const writtenPatternSchema = v.object({ regex: given(v.string()), flags: given(flagsSchema) });

interface OpenLayers {
  layers: readonly PipelineLayer[];
  /** The flavour of new layers. */
  defaultFlavor: RegexData["flavor"];
}

/**
 * What a model proposes in place of some layers; each has a key, that of the old one it stands for. Where
 * a layer cannot be read the old one stays, and `unread` names it: the others may do something else then.
 */
export function readPipelineAnswer(text: string, { layers: old, defaultFlavor }: OpenLayers) {
  const answer = readAnswerText(text) ?? {};
  const { message = "", layers: written } = v.parse(answerSchema, answer);
  const replaced = new Map(old.map((layer) => [layer.key, layer]));
  const unread = new Set(answer.layers && !Array.isArray(answer.layers) ? ["layers"] : []);
  let hasProposal = false;
  let isCutOff = false;
  const layers = written.flatMap((item): PipelineLayer[] => {
    const members = isRecord(item) ? item : {};
    isCutOff = Object.keys(members).length === 0;
    const before = replaced.get(String(members.key));
    if (before) replaced.delete(before.key);
    const layer = v.safeParse(pipelineLayerSchema, completeLayer(members, before, defaultFlavor));
    if (layer.success) {
      hasProposal = true;
      return [{ ...layer.output, key: before?.key ?? createSecret() }];
    }
    unread.add(v.parse(layerNameSchema, members.name ?? members.operation));
    return before ? [before] : [];
  });
  if (message === "" && !hasProposal) throw new HTTPException(502);
  return {
    message,
    // What an answer has not reached when it broke off stays, too.
    layers: hasProposal ? [...layers, ...(isCutOff ? replaced.values() : [])] : undefined,
    unread: [...unread],
  };
}

type Members = Record<string, unknown>;

/** The members that a form has a place for. */
const pick = (form: object, members: Members): Members =>
  Object.fromEntries(Object.entries(members).filter(([name]) => Object.hasOwn(form, name)));

const withoutNulls = (members: Members): Members =>
  Object.fromEntries(Object.entries(members).filter(([, value]) => value !== null));

/** Gives a layer what it leaves open: as the old one has it, else as a new one does. */
function completeLayer(
  written: Members,
  before: PipelineLayer | undefined,
  defaultFlavor: RegexData["flavor"],
): Members | null {
  const layer: Members = { name: null, disabled: false, ...before, ...withoutNulls(written) };
  const form = pipelineLayerSchema.options.find(({ entries }) =>
    v.is(entries.operation, layer.operation),
  )?.entries;
  if (!form) return null;
  const settings = pick(form.settings.entries, {
    ...before?.settings,
    // Some put the settings beside the operation.
    ...withoutNulls(written),
    ...(isRecord(written.settings) && withoutNulls(written.settings)),
  });
  if ("count" in settings) settings.count = Number(settings.count);
  const pattern = form.type.literal === "regex" && completePattern(layer, before, defaultFlavor);
  return pick(form, { ...layer, type: form.type.literal, settings, ...pattern });
}

function completePattern(
  { regex, flags, substitution, ...layer }: Members,
  before: PipelineLayer | undefined,
  defaultFlavor: RegexData["flavor"],
): Members {
  const flavor = v.is(flavorSchema, layer.flavor) ? layer.flavor : defaultFlavor;
  const delimiters = getDelimiters(flavor);
  const delimiter = delimiters.find((each) => each === layer.delimiter) ?? delimiters[0]!;
  const { regex: presentRegex, flags: presentFlags } =
    before?.type === "regex" ? before : { regex: "", flags: "gm" };
  const present = { regex: presentRegex, flags: presentFlags, flavor, delimiter };
  const written = v.parse(writtenPatternSchema, { regex, flags });
  const pattern = { ...present, ...fitRegex(written, present) };
  // In an answer about a pattern this member is called "replacement". Without any, matches go.
  const nothing = layer.operation === "replace" ? "" : undefined;
  const template = v.parse(given(textSchema), substitution ?? layer.replacement) ?? nothing;
  return {
    ...pattern,
    // Without a pattern it is no layer.
    regex: pattern.regex || undefined,
    substitution: template && fitReplacement(template, flavor),
  };
}
