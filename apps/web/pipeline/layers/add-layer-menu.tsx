/*
 * Builds the menu entries that add a layer to the text pipeline, and the button that opens them.
 * An entry starts from an operation's default template or from a ready-made preset and hands a
 * layer without a key to one shared function, which reports the use, claims the keyboard if needed
 * and dispatches to the store. A fresh regex layer first takes its flavor, flags and delimiter
 * from a nearby layer or from the settings. The caller decides with a key where the new layer
 * goes, so the same entries serve the button and the menus of the tabs.
 */
import { Menu } from "@base-ui/react/menu";
import type { PipelineLayer } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import { Plus } from "lucide-react";
import { normalizeRegexConfig } from "../../engines/index.ts";
import { trackEvent, type WithoutKey } from "../../page/index.ts";
import { holdKeyboard } from "../../shortcuts/index.ts";
import { type RootState, useAppStore } from "../../store/index.ts";
import {
  getLayerOperationLabel,
  layerAdded,
  layerOperationDefaults,
  type RegexLayerTemplate,
} from "../../store/pipeline/index.ts";
import { IconButton, MenuItem, MenuPopup, MenuSeparator, Submenu } from "../../ui/index.ts";
import {
  extractPresets,
  filterPresets,
  type PipelinePreset,
  redactPresets,
  textPresets,
} from "./pipeline-presets.ts";

/**
 * With a null name the tab shows the label of the operation, so its title follows when the
 * operation changes.
 */
const unnamed = { name: null, disabled: false };

/**
 * Holds keys for the translation and not the translated words, because this object is built once
 * on load while the labels are translated on each render.
 */
const regexOperationLabels: Record<RegexLayerTemplate["operation"], TextKey> = {
  replace: "Regex substitution",
  extract: "Regex extraction",
  "filter-lines": "Filter lines",
};

/**
 * Patterns are compared by their full text, so a preset whose pattern was edited by one character
 * counts as somebody's own. A preset of another type would give null, which equals no pattern.
 */
const readyMadePatterns = new Set(
  [...textPresets, ...redactPresets, ...extractPresets, ...filterPresets].map(({ layer }) =>
    layer.type === "regex" ? layer.regex : null,
  ),
);

/**
 * A new regex layer reads its pattern like the layer that it was added from. Nobody chose how a ready-made
 * one is read: by its flag x, the spaces of the new pattern would mean nothing.
 */
function createRegexLayer(
  template: RegexLayerTemplate,
  { textPipeline, settings }: RootState,
  afterLayerKey: string | null,
): WithoutKey<PipelineLayer> {
  const { layers, selectedLayerKey } = textPipeline;
  // The key of the input tab matches no layer, which leaves the neighbour undefined and leads to
  // the defaults from the settings. Without a key the selected layer is the model, although the
  // new one goes to the end.
  const neighbour = layers.find(({ key }) => key === (afterLayerKey ?? selectedLayerKey));
  const { defaultFlavor: flavor, defaultFlags: flags, defaultDelimiter: delimiter } = settings;
  // A neighbour with the pattern \d+ and the flags gi passes on its flavor, flags and delimiter.
  // One that still holds the preset pattern for spaces and tabs, with gx, does not.
  const isModel = neighbour?.type === "regex" && !readyMadePatterns.has(neighbour.regex);
  const config = isModel ? neighbour : { flavor, flags, delimiter };
  // The template is spread last, so whatever it sets wins over the empty pattern and the borrowed
  // config.
  return { ...unnamed, regex: "", ...normalizeRegexConfig(config), ...template };
}

interface AddLayerMenuItemsProps {
  /** New layers go to the end without it, and to the start if it names no layer. */
  afterLayerKey?: string | null;
}

/** Entries for everything that a layer can do. */
export function AddLayerMenuItems({ afterLayerKey = null }: AddLayerMenuItemsProps) {
  // Takes the store itself and reads the state only on a click, so the entries need no
  // subscription and still see the selection of that moment.
  const { dispatch, getState } = useAppStore();

  function add(layer: WithoutKey<PipelineLayer>) {
    trackEvent("tool.used", { tool: "text-pipeline", action: "add" });
    // Only a regex layer has an editor that can take the keys.
    if (layer.type === "regex") holdKeyboard();
    dispatch(layerAdded({ layer, afterLayerKey }));
  }

  const listPresets = (presets: readonly PipelinePreset[]) =>
    presets.map(({ getLabel, layer }) => {
      // The same words label the entry, replace the preset's null name and serve as the React key,
      // so two presets of one list must not share a label.
      const name = getLabel();
      return (
        <MenuItem key={name} onClick={() => add({ ...layer, name })}>
          {name}
        </MenuItem>
      );
    });

  return (
    <>
      <Submenu trigger={t("Text")}>
        {layerOperationDefaults.text.map((template) => (
          <MenuItem key={template.operation} onClick={() => add({ ...unnamed, ...template })}>
            {getLayerOperationLabel(template.operation)}
          </MenuItem>
        ))}
        <MenuSeparator />
        {listPresets(textPresets)}
      </Submenu>
      <Submenu trigger={t("Regex")}>
        {layerOperationDefaults.regex.map((template) => (
          <MenuItem
            key={template.operation}
            onClick={() => add(createRegexLayer(template, getState(), afterLayerKey))}
          >
            {t(regexOperationLabels[template.operation])}
          </MenuItem>
        ))}
      </Submenu>
      <Submenu trigger={t("Redact")}>{listPresets(redactPresets)}</Submenu>
      <Submenu trigger={t("Extract")}>{listPresets(extractPresets)}</Submenu>
      <Submenu trigger={t("Filter")}>{listPresets(filterPresets)}</Submenu>
    </>
  );
}

/** The button with the menu that adds a layer at the end. */
export function AddLayerMenu() {
  return (
    <Menu.Root>
      <Menu.Trigger render={<IconButton variant="ghost" icon={Plus} tooltip={t("Add layer")} />} />
      <MenuPopup align="start">
        <AddLayerMenuItems />
      </MenuPopup>
    </Menu.Root>
  );
}
