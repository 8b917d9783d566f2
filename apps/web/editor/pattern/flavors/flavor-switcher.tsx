/*
 * Renders a flavour's label as a text button that opens the menu fitting the source of the active
 * pattern, or as bare text where nothing can be chosen.
 */
import type { RegexFlavor } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { getFlavorInfo } from "../../../engines/index.ts";
import { useActiveRegexSource } from "../../../store/index.ts";
import { Button } from "../../../ui/index.ts";
import { PipelineLayerFlavorMenu } from "./pipeline-layer-flavor-menu.tsx";
import { RegexFlavorMenu } from "./regex-flavor-menu.tsx";

interface FlavorSwitcherProps {
  flavor: RegexFlavor;
  readOnly?: boolean;
}

/** The name of the flavour within a sentence; pressed, it changes that of the active pattern. */
export function FlavorSwitcher({ flavor, readOnly = false }: FlavorSwitcherProps) {
  const source = useActiveRegexSource();
  const { label } = getFlavorInfo(flavor);
  if (readOnly || !source || source.kind === "quiz") return label;
  // With the label as fallback, both menus show plain text instead of a dead button while they are
  // disabled.
  const shared = {
    trigger: (
      <Button variant="text" text={label} aria-label={t("Change regex flavor: {1}", label)} />
    ),
    disabledFallback: label,
  };
  // Any kind but "regex-editor" that gets this far is taken for a pipeline layer and must carry a
  // layerKey.
  return source.kind === "regex-editor" ? (
    <RegexFlavorMenu {...shared} />
  ) : (
    <PipelineLayerFlavorMenu layerKey={source.layerKey} {...shared} />
  );
}
