export type { Debounced } from "./debounce.ts";
export { useDebounced } from "./use-debounced.ts";
export { usePrevious } from "./use-previous.ts";
export { useUpdateEffect } from "./use-update-effect.ts";
