import { pipelineLayerSchema } from "@sievelab/schemas";
import type { PicklistSchema } from "valibot";

type SettingSchema = PicklistSchema<readonly string[], undefined> | { type: "number" };

/** What a model has to know of some operations of pipeline layers to write such a layer. */
export interface LayerForm {
  type: "text" | "regex";
  operations: readonly string[];
  /** By name; null for a whole number, else the values to choose from. */
  settings: readonly [name: string, values: readonly string[] | null][];
  hasSubstitution: boolean;
}

/** All operations, those together that have the same form. */
export const layerForms: readonly LayerForm[] = pipelineLayerSchema.options.map(({ entries }) => {
  const { type, operation } = entries;
  const settings: Record<string, SettingSchema> = entries.settings.entries;
  return {
    type: type.literal,
    operations: operation.type === "literal" ? [operation.literal] : operation.options,
    settings: Object.entries(settings).map(([name, setting]) => [
      name,
      setting.type === "picklist" ? setting.options : null,
    ]),
    hasSubstitution: "substitution" in entries,
  };
});
