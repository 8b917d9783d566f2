import type { Engine } from "@sievelab/engines";
import type { PipelineLayer } from "@sievelab/schemas";
import type { RegexLayer } from "../../store/pipeline/index.ts";
import { filterLines } from "./filter-lines.ts";
import { stayInLines } from "./stay-in-lines.ts";
import { type Transformation, transformText } from "./text-operations.ts";

/** Runs a layer over a text. The engine is that of a regex layer's flavour; a text layer needs none. */
export function applyLayer(
  input: string,
  layer: PipelineLayer,
  engine: Engine | null,
): Transformation {
  if (layer.type === "text") return transformText(input, layer);
  if (!engine) throw new Error(`No engine for ${layer.flavor}`);
  return applyRegexLayer(input, layer, engine);
}

function applyRegexLayer(input: string, layer: RegexLayer, engine: Engine): Transformation {
  const { regex, flags, delimiter, flavor } = layer;
  const payload = { regex, flags, delimiter, testString: input };
  if (layer.operation === "filter-lines") {
    const { packedMatchResult } = engine.match(
      { ...payload, regex: stayInLines(layer), flags: flags.includes("g") ? flags : `${flags}g` },
      { flavor, isDebugging: false, calculateSteps: false },
    );
    return filterLines(input, packedMatchResult, layer.settings.mode);
  }
  const extractionMode = layer.operation === "extract";
  const { result, replacements } = engine.substitute(
    { ...payload, substString: layer.substitution },
    { flavor, extractionMode },
  );
  return {
    // Some engines hand back the whole text when there is nothing to extract.
    output: extractionMode && replacements === 0 ? "" : result,
    effect: { type: extractionMode ? "extractions" : "replacements", count: replacements },
  };
}
