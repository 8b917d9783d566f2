import { openEngine } from "@sievelab/engines/open-engine";
import type { WorkspaceContent } from "@sievelab/schemas";
import { applyLayer } from "../../../../web/pipeline/operations/apply-layer.ts";

type Layers = Extract<WorkspaceContent, { editorMode: "text-pipeline" }>["layers"];

/** Gives what the layers of an entry make of a text, one after the other. */
export async function runLayers(layers: Layers, input: string): Promise<string> {
  let text = input;
  for (const [index, layer] of layers.entries()) {
    const engine = layer.type === "regex" ? await openEngine(layer.flavor) : null;
    text = applyLayer(text, { ...layer, key: String(index) }, engine).output;
  }
  return text;
}
