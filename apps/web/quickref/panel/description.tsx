import { deferMessage } from "@sievelab/translations";
import { type ExplanationContent, renderExplanationContent } from "../../explanation/index.ts";

/** A paragraph in the page's language. What stands between backticks is code and stays as it is. */
export function Paragraph({ text }: { text: string }) {
  const codes: ExplanationContent[] = [];
  const template = text.replace(/`([^`]+)`/g, (_, content: string) => {
    // Flags and whole patterns begin with a slash.
    codes.push({ type: "syntax", kind: content.startsWith("/") ? "keyword" : "sample", content });
    return `{${codes.length}}`;
  });
  return <p>{renderExplanationContent(deferMessage(template, ...codes))}</p>;
}
