import type { Token } from "@sievelab/regex-parser";
import { firstView } from "../../page/index.ts";
import type { ExplanationContent } from "../content/explanation-content.ts";

/** One token in few words. */
export interface TokenBrief {
  title: ExplanationContent;
  content: ExplanationContent;
}

let explain: ((token: Token) => TokenBrief | null) | undefined;

// A tooltip is measured when it opens, so its words must be there before.
firstView.then(async () => {
  explain = (await import("./explain-token-brief.ts")).explainTokenBrief;
});

/** Says what a token does, or what is wrong with it; null for one that does nothing. */
export const explainTokenBrief = (token: Token): TokenBrief | null => explain?.(token) ?? null;
