import type { Token } from "@sievelab/regex-parser";
import { getTranslation } from "@sievelab/translations";
import {
  explainTokenBrief,
  explanationContentToText,
  listOwnErrors,
} from "../explanation/index.ts";

/** Says what is wrong with a pattern or a replacement, as far as its first error goes. */
export function describeFirstError(tokens: readonly Token[]): string {
  const [first] = listOwnErrors(tokens);
  const brief = first && explainTokenBrief(first[0]);
  return brief ? explanationContentToText(brief.content, { translate: getTranslation }) : "";
}
