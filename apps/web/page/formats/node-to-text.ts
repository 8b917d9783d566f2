import { getTranslation, type TextKey } from "@sievelab/translations";
import { isValidElement, type ReactNode } from "react";

const placeholder = /\{([1-9]\d*)\}/g;

/**
 * The plain text of what a node shows, for searching and naming. Components are not drawn: their text
 * is that of their children or, as with `TranslatedText`, what they are given as `text`.
 */
export function nodeToText(node: ReactNode): string {
  if (typeof node === "string" || typeof node === "number") return String(node);
  if (Array.isArray(node)) return node.map(nodeToText).join("");
  if (!isValidElement<Record<string, ReactNode>>(node)) return "";
  const { type, props } = node;
  if (type === "br") return "\n";
  if (typeof props.text !== "string" || props.children) return nodeToText(props.children);
  const text: TextKey = props.text;
  return getTranslation(text).replace(placeholder, (_, number) => nodeToText(props[`ph${number}`]));
}
