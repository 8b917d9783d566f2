import type { Nodes } from "mdast";
import remarkGfm from "remark-gfm";
import remarkParse from "remark-parse";
import { unified } from "unified";

/** A stretch of a text without its marks: plain, or code. */
export type MarkdownTextPiece = string | { code: string };

const parser = unified().use(remarkParse).use(remarkGfm);

/** What follows each other in these stands on lines of its own, and needs a blank when it is joined. */
const rowsOfBlocks = new Set<Nodes["type"]>([
  "root",
  "blockquote",
  "list",
  "listItem",
  "table",
  "tableRow",
  "footnoteDefinition",
]);

function listPieces(node: Nodes): MarkdownTextPiece[] {
  switch (node.type) {
    case "text":
      return [node.value];
    case "inlineCode":
    case "code":
      return [{ code: node.value }];
    case "break":
    case "thematicBreak":
      return [" "];
    case "image":
    case "imageReference":
      return [node.alt ?? ""];
  }
  if (!("children" in node)) return [];
  const end = rowsOfBlocks.has(node.type) ? [" "] : [];
  return node.children.flatMap((child) => [...listPieces(child), ...end]);
}

const getText = (piece: MarkdownTextPiece) => (typeof piece === "string" ? piece : piece.code);

/** Gives what a markdown text says, without its form; nothing when there is nothing to read. */
export function extractMarkdownText(markdown: string): MarkdownTextPiece[] {
  const pieces = listPieces(parser.parse(markdown));
  return pieces.some((piece) => getText(piece).trim() !== "") ? pieces : [];
}

/** Gives the beginning of what a markdown text says, on one line. */
export function summarizeMarkdown(markdown: string, maxLength: number): string {
  const text = extractMarkdownText(markdown).map(getText).join("");
  return text.replace(/\s+/g, " ").trim().slice(0, maxLength);
}
