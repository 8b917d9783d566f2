/*
 * Turns the result of explainPattern into plain lines: errors first, then the summary, the tree of
 * nodes and the flags. The nested writers append to one shared list, so the order of the calls is
 * the order of the text. Each level of the tree adds one indent.
 */
import { type ContentTextOptions, explanationContentToText } from "../content/content-to-text.ts";
import { escapeControlCharacters } from "../content/escape-control-characters.ts";
import type { ExplanationContent } from "../content/explanation-content.ts";
import type { ExplanationResult } from "./explain-pattern.ts";
import type { ExplanationNode } from "./explanation-node.ts";
import { listLabelTokens } from "./label-parts.ts";
import type { ExplanationNodeSource } from "./node-source.ts";

const INDENT = "    ";

/** Writes an explanation as text, in English, with what is inside something indented. */
export function explanationToText(
  { labelParts, errors, summary, nodes, globalFlags }: ExplanationResult,
  options: ContentTextOptions = {},
): string {
  const lines: string[] = [];

  function writeLines(text: string, indent: string): void {
    // An empty text has to be skipped, since splitting it would still give one blank line. Of a
    // longer text each line gets the indent.
    if (text !== "") lines.push(...text.split("\n").map((line) => indent + line.trimEnd()));
  }

  function write(content: ExplanationContent, indent = ""): void {
    writeLines(explanationContentToText(content, options), indent);
  }

  function readLabel({ label }: ExplanationNodeSource): string {
    const texts = listLabelTokens(label, labelParts).map(({ string }) => string);
    return escapeControlCharacters(texts.join(""));
  }

  function writeNode(node: ExplanationNode, indent: string): void {
    const label = readLabel(node.source);
    const text = explanationContentToText(node.content, options);
    // Comments without an error and empty alternatives have an empty label, so their words stand
    // without a dash.
    writeLines(label === "" ? text : `${label} — ${text}`, indent);
    const deeper = indent + INDENT;
    // For a node with children explainNode has put the continuation among the details and left
    // null here, so it is not written twice.
    for (const content of [node.continuation, ...node.details]) write(content, deeper);
    for (const child of node.children) writeNode(child, deeper);
  }

  for (const { source, content } of errors) {
    writeLines(`${readLabel(source)} — ${explanationContentToText(content, options)}`, "");
  }
  write(summary);
  for (const node of nodes) writeNode(node, "");
  if (globalFlags.length > 0) writeLines("Flags", "");
  for (const flag of globalFlags) write(flag, INDENT);
  return lines.join("\n");
}
