export { convertRegex } from "./convert-regex.ts";
export type * from "./records.ts";
