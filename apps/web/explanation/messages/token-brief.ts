import { getOwningToken, type Token } from "@sievelab/regex-parser";
import { type ExplanationContent, messageContent } from "../content/explanation-content.ts";
import { getParserErrorMessage } from "./parser-error-messages.ts";

/** One token in few words. */
export interface TokenBrief {
  title: ExplanationContent;
  content: ExplanationContent;
}

/** Says what is wrong with a token; null for one without an error. */
export function explainTokenBrief(token: Token): TokenBrief | null {
  const owner = getOwningToken(token);
  if (!owner.error) return null;
  return {
    title: messageContent("Error"),
    content: getParserErrorMessage(owner.error, owner.stateData.env.flavor),
  };
}
