import type { Token } from "@sievelab/regex-parser";
import { getTranslation } from "@sievelab/translations";
import { explainTokenBrief, explanationContentToText } from "../explanation/index.ts";

/** Says what is wrong with a pattern or a replacement, as far as its first error goes. */
export function describeFirstError(tokens: readonly Token[]): string {
  const faulty = tokens.find(({ error }) => error);
  const brief = faulty && explainTokenBrief(faulty);
  return brief ? explanationContentToText(brief.content, { translate: getTranslation }) : "";
}
