import type { Token } from "@sievelab/regex-parser";
import { type DeferredMessage, deferMessage } from "@sievelab/translations";

/**
 * What the explanation says, before it is shown: as rich text by `renderExplanationContent`, as
 * plain text by `explanationContentToText`. Null and undefined show as nothing.
 */
export type ExplanationContent =
  | string
  | number
  | null
  | undefined
  | readonly ExplanationContent[]
  | ExplanationMessage
  | SyntaxContent
  | LiteralContent
  | CommentContent
  | NumberContent
  | EmphasisContent
  | DetailContent
  | LinesContent
  | FlagContent;

/** An English sentence whose placeholders take any content; translated when it is shown. */
export type ExplanationMessage = DeferredMessage<ExplanationContent>;

/** Regex syntax, or a name out of the pattern. */
export interface SyntaxContent {
  type: "syntax";
  content: string | number;
  /** "sample" is a piece of regex as an example, "code" has the look of `token` in a pattern. */
  kind: "keyword" | "sample" | "code";
  token?: Token;
}

/** Characters that stand for themselves. */
export interface LiteralContent {
  type: "literal";
  text: string;
}

export interface CommentContent {
  type: "comment";
  label: ExplanationContent;
  text: string;
}

/** The number of a character. */
export interface NumberContent {
  type: "number";
  value: number;
  radix: Radix;
  /** The number is a note after the character, in parentheses. */
  notation: boolean;
}

export type Radix = 8 | 10 | 16;

export interface EmphasisContent {
  type: "emphasis";
  content: ExplanationContent;
  style: EmphasisStyle;
}

/** "flag" is a flag letter named in a sentence. */
export type EmphasisStyle =
  "strong" | "success" | "failure" | "warning" | "muted" | "italic" | "flag";

/** Content that tells more when it is hovered. */
export interface DetailContent {
  type: "detail";
  content: ExplanationContent;
  details: ExplanationContent;
  warning: boolean;
}

export interface LinesContent {
  type: "lines";
  items: readonly ExplanationContent[];
}

export interface FlagContent {
  type: "flag";
  prefix: ExplanationContent;
  content: ExplanationContent;
  /** The flag is switched off. */
  disabled: boolean;
  /** The letter. */
  value: string;
}

export function isContentList(
  content: ExplanationContent,
): content is readonly ExplanationContent[] {
  return Array.isArray(content);
}

export function syntaxContent(
  content: string | number,
  kind?: SyntaxContent["kind"],
): SyntaxContent;
export function syntaxContent(
  content: string | number | null | undefined,
  kind?: SyntaxContent["kind"],
): SyntaxContent | null;
export function syntaxContent(
  content: string | number | null | undefined,
  kind: SyntaxContent["kind"] = "keyword",
): SyntaxContent | null {
  return content === null || content === undefined ? null : { type: "syntax", content, kind };
}

export function literalContent(text: string): LiteralContent {
  return { type: "literal", text };
}

export function numberContent(
  value: number | null | undefined,
  radix: Radix,
  notation = false,
): NumberContent | null {
  return value === null || value === undefined ? null : { type: "number", value, radix, notation };
}

export function emphasisContent(
  content: ExplanationContent,
  style: EmphasisStyle = "strong",
): EmphasisContent {
  return { type: "emphasis", content, style };
}

export function detailContent(
  content: ExplanationContent,
  details: ExplanationContent,
  warning = false,
): ExplanationContent {
  if (details === null || details === undefined) return content;
  return { type: "detail", content, details, warning };
}

export function linesContent(...items: ExplanationContent[]): LinesContent {
  return { type: "lines", items };
}

/** A sentence with contents of any kind in its placeholders. */
export const messageContent = deferMessage<ExplanationContent>;
