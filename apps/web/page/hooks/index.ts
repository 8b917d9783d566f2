export { useDebounced } from "./use-debounced.ts";
export { useUpdateEffect } from "./use-update-effect.ts";
