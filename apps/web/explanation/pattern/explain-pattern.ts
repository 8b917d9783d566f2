import { type ParserOptions, parseRegex, type Token } from "@sievelab/regex-parser";
import { type ExplanationContent, messageContent } from "../content/explanation-content.ts";
import { describeFlag } from "../flags/describe-flag.ts";
import { listOwnErrors } from "../messages/own-errors.ts";
import { explainTokenError } from "../messages/token-errors.ts";
import { type ExplanationNode, explainNodes } from "./explanation-node.ts";
import { appendToLabel, createLabelParts, type LabelList, type LabelParts } from "./label-parts.ts";
import { createNodeSource, type ExplanationNodeSource } from "./node-source.ts";
import { buildTokenTree, finalizeTokenTree } from "./token-tree.ts";

/** What is wrong at one place of a pattern. */
export interface ExplanationError {
  source: ExplanationNodeSource;
  content: ExplanationContent;
}

/** A whole pattern in words; of one with errors only these. */
export interface ExplanationResult {
  /** What all labels are made of. */
  labelParts: LabelParts;
  errors: ExplanationError[];
  /** Says what the lines beneath do not. */
  summary: ExplanationContent;
  nodes: ExplanationNode[];
  /** One line for each flag of the pattern. */
  globalFlags: ExplanationContent[];
}

export function explainPattern(pattern: string, options: ParserOptions): ExplanationResult {
  const { tokens, patternError, state } = parseRegex(pattern, options);
  const labelParts = createLabelParts(tokens);
  if (patternError) {
    const errors = collectExplanationErrors(tokens, labelParts);
    return { labelParts, errors, summary: null, nodes: [], globalFlags: [] };
  }
  const tree = finalizeTokenTree(buildTokenTree(tokens, labelParts));
  const nodes = explainNodes(tree, state.context.patternAlternatives);
  const matchesNothing = tokens.every(
    ({ type, ignoreToken }) => ignoreToken || silentTypes.has(type),
  );
  return {
    labelParts,
    errors: [],
    summary: matchesNothing
      ? messageContent("No matching tokens — Matches an empty string.")
      : null,
    nodes,
    globalFlags: state.flags.initial.map((flag) => describeFlag(flag, options.flavor)),
  };
}

/** Tokens that only speak to the reader or to the engine. */
const silentTypes: ReadonlySet<Token["type"]> = new Set<Token["type"]>([
  "comment",
  "inline-modifier",
]);

function collectExplanationErrors(
  tokens: readonly Token[],
  labelParts: LabelParts,
): ExplanationError[] {
  const errors: ExplanationError[] = [];
  for (const [token, error] of listOwnErrors(tokens)) {
    const label: LabelList = [];
    appendToLabel(label, labelParts, token);
    errors.push({
      source: createNodeSource(errors.length, token, label),
      content: explainTokenError(token, error),
    });
  }
  return errors;
}
