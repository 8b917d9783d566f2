import { addressesAndNames } from "./addresses-and-names.ts";
import { codeAndMarkup } from "./code-and-markup.ts";
import type { FirstEntry } from "./create-entry.ts";
import { linesAndWords } from "./lines-and-words.ts";
import { pipelines } from "./pipelines.ts";
import { timesAndNumbers } from "./times-and-numbers.ts";

/** With these a person's own library begins. */
export const firstEntries: readonly FirstEntry[] = [
  ...timesAndNumbers,
  ...addressesAndNames,
  ...codeAndMarkup,
  ...linesAndWords,
  ...pipelines,
];
