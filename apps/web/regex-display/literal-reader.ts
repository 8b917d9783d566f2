import { firstView } from "../page/index.ts";

export type LiteralReader = typeof import("./read-regex-literal.ts")["readRegexLiteral"];

let reader: LiteralReader | null = null;

/** Gives what takes a pattern out of source code, which comes after the first view; null until then. */
export const getLiteralReader = () => reader;

export async function loadLiteralReader(): Promise<LiteralReader> {
  await firstView;
  reader = (await import("./read-regex-literal.ts")).readRegexLiteral;
  return reader;
}
