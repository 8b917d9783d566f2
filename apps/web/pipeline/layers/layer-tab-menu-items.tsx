/*
 * Puts together the menu of a tab in the pipeline. The outer component gives every tab the entries
 * for copying and for adding a layer behind it, and appends the layer's own entries when there is
 * a layer. Those show the current state from the layer they are given and dispatch a change to the
 * store, which comes back as a new layer. The key of the input tab is defined here too, because it
 * doubles as the position before the first layer.
 */
import type { PipelineLayer } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { Plus } from "lucide-react";
import { PipelineLayerFlavorMenu } from "../../editor/pattern/index.ts";
import { getFlavorInfo } from "../../engines/index.ts";
import { appEvents } from "../../page/index.ts";
import { useAppDispatch } from "../../store/index.ts";
import {
  getLayerOperationLabel,
  layerOperationDefaults,
  layerSettingsChanged,
} from "../../store/pipeline/index.ts";
import {
  MenuRadioGroup,
  MenuRadioItem,
  MenuSeparator,
  Submenu,
  TranslatedText,
} from "../../ui/index.ts";
import { LayerCopyMenu } from "../output/layer-copy-menu.tsx";
import { AddLayerMenuItems } from "./add-layer-menu.tsx";
import { getLayerChoice } from "./layer-choice.ts";

/** Stands for the pipeline's input where its layers have their keys. */
export const INPUT_TAB_KEY = "input";

/** The entries that every tab's menu begins with; null for the tab of the pipeline's input. */
export function LayerTabMenuItems({ layer }: { layer: PipelineLayer | null }) {
  // The input becomes null for the copy menu but its tab key for the add menu. Null would mean the
  // end of the pipeline there, while a key that names no layer puts the new one at the start.
  return (
    <>
      <LayerCopyMenu layerKey={layer?.key ?? null} />
      <Submenu icon={Plus} trigger={t("Add layer after")}>
        <AddLayerMenuItems afterLayerKey={layer?.key ?? INPUT_TAB_KEY} />
      </Submenu>
      {layer && (
        <>
          <MenuSeparator />
          <LayerMenuItems layer={layer} />
        </>
      )}
    </>
  );
}

/**
 * Operations are offered from the defaults of the layer's own type, so a text layer cannot turn
 * into a regex layer here.
 */
function LayerMenuItems({ layer }: { layer: PipelineLayer }) {
  const dispatch = useAppDispatch();
  const { key: layerKey, type, operation } = layer;
  // Follows the current operation: after a switch from sort-lines to trim-lines the last submenu
  // is gone, because the choice is null.
  const choice = getLayerChoice(layer);
  return (
    <>
      {type === "regex" && (
        <PipelineLayerFlavorMenu
          submenu
          layerKey={layerKey}
          trigger={
            <TranslatedText
              text="Flavor: {1}"
              ph1={<strong>{getFlavorInfo(layer.flavor).label}</strong>}
            />
          }
        />
      )}
      <Submenu trigger={t("Operation")}>
        <MenuRadioGroup
          label={t("Operation")}
          value={operation}
          onValueChange={(value) => {
            // Looking the value up among the templates gives it back its exact type; a value that
            // names no operation of this type changes nothing.
            const chosen = layerOperationDefaults[type].find(
              (template) => template.operation === value,
            );
            if (!chosen) return;
            // What was typed belongs to the operation before.
            appEvents.emit("flush:state");
            // Only the operation is sent. Which settings go with it is left to the store.
            dispatch(layerSettingsChanged({ layerKey, operation: chosen.operation }));
          }}
        >
          {layerOperationDefaults[type].map((template) => (
            <MenuRadioItem key={template.operation} value={template.operation}>
              {getLayerOperationLabel(template.operation)}
            </MenuRadioItem>
          ))}
        </MenuRadioGroup>
      </Submenu>
      {choice && type === "text" && <MenuSeparator />}
      {choice && (
        <Submenu trigger={choice.label}>
          <MenuRadioGroup
            label={choice.label}
            value={choice.value}
            onValueChange={(value) => {
              // The option brings its settings ready to store, so picking "remove" in a filter
              // layer sends mode "remove" without a case for the operation here.
              const option = choice.options.find((found) => found.value === value);
              if (option) dispatch(layerSettingsChanged({ layerKey, settings: option.settings }));
            }}
          >
            {choice.options.map(({ value, label, menuLabel = label, icon }) => (
              <MenuRadioItem key={value} value={value} icon={icon}>
                {menuLabel}
              </MenuRadioItem>
            ))}
          </MenuRadioGroup>
        </Submenu>
      )}
    </>
  );
}
