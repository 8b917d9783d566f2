/*
 * Lets the user pick the flavour of one layer of the text pipeline, found in the store by its key.
 * It renders either a submenu with just the flavours or the full flavour menu, and both share one
 * value and one handler.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { trackEvent } from "../../../page/index.ts";
import {
  getFlushedState,
  type RootState,
  useAppSelector,
  useAppStore,
} from "../../../store/index.ts";
import { layerEditsPublished } from "../../../store/pipeline/index.ts";
import { Submenu } from "../../../ui/index.ts";
import { getFlavorIcon } from "./flavor-icon.ts";
import {
  type FlavorChoiceProps,
  FlavorMenu,
  type FlavorMenuProps,
  FlavorRadioGroup,
} from "./flavor-menu.tsx";

interface PipelineLayerFlavorMenuProps extends Omit<FlavorMenuProps, keyof FlavorChoiceProps> {
  layerKey: string;
  /** Makes it an entry of a menu, with nothing but the flavours. */
  submenu?: boolean;
}

function findRegexLayer({ textPipeline }: RootState, layerKey: string) {
  const layer = textPipeline.layers.find(({ key }) => key === layerKey);
  // A key that matches no layer, or a layer of another type, gives null, so callers can read the
  // flavour after a single check.
  return layer?.type === "regex" ? layer : null;
}

/** Chooses the flavour of a layer of the text pipeline. */
export function PipelineLayerFlavorMenu({
  layerKey,
  submenu = false,
  trigger,
  ...rest
}: PipelineLayerFlavorMenuProps) {
  const store = useAppStore();
  const isEmbedded = useAppSelector(({ config }) => config.isEmbedded);
  const layer = useAppSelector((state) => findRegexLayer(state, layerKey));
  // This return has to stay below the hooks, because React needs the same hooks to run on each
  // render.
  if (!layer) return null;

  function handleChange(flavor: RegexFlavor) {
    if (isEmbedded) return;
    // Looked up anew because the rendered layer may lag behind the store: if it is gone by now or
    // already has this flavour, nothing is dispatched or tracked.
    const present = findRegexLayer(getFlushedState(store), layerKey);
    if (!present || present.flavor === flavor) return;
    store.dispatch(layerEditsPublished({ layerKey, flavor }));
    trackEvent("editor.flavor_changed", { flavor });
  }

  const choice = { value: layer.flavor, onValueChange: handleChange, disabled: isEmbedded };
  return submenu ? (
    <Submenu trigger={trigger} icon={getFlavorIcon(layer.flavor)}>
      <FlavorRadioGroup {...choice} />
    </Submenu>
  ) : (
    <FlavorMenu {...rest} {...choice} trigger={trigger} />
  );
}
