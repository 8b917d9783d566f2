/*
 * Turns one token into a title and a short text, first passing from the token to its owner, so
 * that a closing parenthesis is explained by its group; an error takes precedence over the
 * meaning.
 */
import { getOwningToken, type Token } from "@sievelab/regex-parser";
import { messageContent } from "../content/explanation-content.ts";
import { getTextValue } from "../pattern/token-tree.ts";
import { getTokenTitle } from "../titles/token-title.ts";
import { explainToken } from "../wording/explain-token.ts";
import { findFaultyToken } from "./own-errors.ts";
import type { TokenBrief } from "./token-brief.ts";
import { explainTokenError } from "./token-errors.ts";

/** Says what a token does, or what is wrong with it; null for one that does nothing. */
export function explainTokenBrief(token: Token): TokenBrief | null {
  const owner = getOwningToken(token);
  if (owner.error) {
    // The error may only follow from that of another token, whose message is then the useful one.
    const faulty = findFaultyToken(owner);
    return {
      title: messageContent("Error"),
      content: explainTokenError(faulty, faulty.error ?? owner.error),
    };
  }
  // The node gets no children, since only this token is described.
  const node = { token: owner, value: getTextValue(owner), children: [] };
  const { explanation } = explainToken(node, { mode: "brief", patternAlternatives: 0 });
  return explanation ? { title: getTokenTitle(owner), content: explanation } : null;
}
