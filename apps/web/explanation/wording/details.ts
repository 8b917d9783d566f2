import {
  detailContent,
  type ExplanationContent,
  linesContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";

/** A piece of regex as an example. */
export const sample = (text: string) => syntaxContent(text, "sample");

/** Tells on hovering what else could be written, and why that may be better. */
export function withEquivalent(
  content: ExplanationContent,
  equivalent: string,
  full: boolean,
  warning: ExplanationContent = null,
): ExplanationContent {
  if (!full) return content;
  return detailContent(
    content,
    linesContent(
      message("Equivalent to {1}", sample(equivalent)),
      warning && message("Warning: {1}", warning),
    ),
    warning !== null,
  );
}

/** Tells on hovering what ends a line, where that is known. */
export function withLineTerminators(
  content: ExplanationContent,
  terminators: readonly string[] | undefined,
  full: boolean,
): ExplanationContent {
  if (!full || !terminators) return content;
  return detailContent(
    content,
    message("The current line terminators are {1}.", joinContents(terminators.map(sample), ", ")),
  );
}

export function joinContents(
  contents: readonly ExplanationContent[],
  separator: string,
): ExplanationContent[] {
  return contents.flatMap((content, index) => (index === 0 ? [content] : [separator, content]));
}
