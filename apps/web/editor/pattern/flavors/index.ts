export { FlavorBadge } from "./flavor-badge.tsx";
export { getFlavorIcon } from "./flavor-icon.ts";
export { FlavorSwitcher } from "./flavor-switcher.tsx";
export { PipelineLayerFlavorMenu } from "./pipeline-layer-flavor-menu.tsx";
export { RegexFlavorMenu } from "./regex-flavor-menu.tsx";
