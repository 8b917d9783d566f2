export { formatForFreeSpacing } from "./enter-free-spacing.ts";
export { formatRegex } from "./format-regex.ts";
