import { getEnglishText } from "@sievelab/translations";
import { escapeControlCharacters } from "./escape-control-characters.ts";
import {
  type ExplanationContent,
  isContentList,
  type NumberContent,
} from "./explanation-content.ts";
import { splitMessageTemplate } from "./message-template.ts";
import { unexpectedExplanationValue } from "./unexpected-value.ts";

/** How a content is written as text. */
export interface ContentTextOptions {
  /** Gives the text to show for an English one, or null when it has none; English without it. */
  translate?: (template: string) => string | null;
  /** Writes what shows on hovering on lines of its own. */
  verbose?: boolean;
}

/** Writes a content as plain text. */
export function explanationContentToText(
  content: ExplanationContent,
  { translate, verbose = false }: ContentTextOptions = {},
): string {
  const queue: ExplanationContent[] = [content];
  const texts: string[] = [];
  // Details found on the way join the end of the queue.
  for (const entry of queue) {
    const text = toText(entry);
    if (text !== "") texts.push(text);
  }
  return texts.join("\n");

  function toText(value: ExplanationContent): string {
    if (value === null || value === undefined) return "";
    if (typeof value === "string") return value;
    if (typeof value === "number") return String(value);
    if (isContentList(value)) return value.map(toText).join("");
    switch (value.type) {
      case "message": {
        const template = translate?.(value.template) ?? getEnglishText(value.template);
        return toText(splitMessageTemplate(template, value.values));
      }
      case "syntax":
        return escapeControlCharacters(String(value.content));
      case "literal":
        return escapeControlCharacters(JSON.stringify(value.text));
      case "comment":
        return toText(value.label) + (value.text && ` ${value.text}`);
      case "number":
        return numberToText(value);
      case "emphasis":
        return toText(value.content);
      case "detail":
        if (verbose) queue.push(value.details);
        return toText(value.content);
      case "lines":
        return value.items.map(toText).filter(Boolean).join("\n");
      case "flag":
        return `${value.disabled ? "-" : ""}${toText(value.prefix)} ${toText(value.content)}`;
      default:
        return unexpectedExplanationValue(value);
    }
  }
}

function numberToText({ value, radix, notation }: NumberContent): string {
  const text = `${value.toString(radix).toUpperCase()}\u208d${radix}\u208e`;
  return notation ? ` (${text})` : text;
}
