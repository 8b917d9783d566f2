export { escapeForFreeSpacing } from "./escape-for-free-spacing.ts";
export { formatRegex } from "./format-regex.ts";
