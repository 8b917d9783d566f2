export { convertRegex } from "./convert-regex.ts";
export type * from "./records.ts";
export { convertReplacement } from "./replacement/convert-replacement.ts";
