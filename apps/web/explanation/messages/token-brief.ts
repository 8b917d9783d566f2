import { getOwningToken, type Token } from "@sievelab/regex-parser";
import { type ExplanationContent, messageContent } from "../content/explanation-content.ts";
import { appendLabelIndex, createLabelParts, type LabelPart } from "../content/label-parts.ts";
import { createNodeSource, type ExplanationNodeSource } from "../content/node-source.ts";
import { getParserErrorMessage } from "./parser-error-messages.ts";

/** One token in few words. */
export interface TokenBrief {
  source: ExplanationNodeSource;
  /** The pieces that the label of `source` is made of. */
  labelParts: LabelPart[];
  title: ExplanationContent;
  content: ExplanationContent;
}

/** Says what is wrong with a token; null for one without an error. */
export function explainTokenBrief(token: Token): TokenBrief | null {
  const owner = getOwningToken(token);
  if (!owner.error) return null;
  const labelParts = createLabelParts();
  const label: number[] = [];
  appendLabelIndex(label, owner, labelParts);
  return {
    source: createNodeSource(0, owner, label, labelParts),
    labelParts: labelParts.parts,
    title: messageContent("Error"),
    content: getParserErrorMessage(owner.error, owner.stateData.env.flavor),
  };
}
