import type { ExplanationContent } from "./explanation-content.ts";

// The outer group makes `split` keep the placeholders, at the odd places. A number sign in front
// means the placeholder itself.
const placeholder = /(#?\{[1-9]\d*\})/;

/** Cuts a template at its placeholders and puts the values in their places. */
export function splitMessageTemplate(
  template: string,
  values: readonly ExplanationContent[],
): ExplanationContent[] {
  return template.split(placeholder).map((piece, index) => {
    if (index % 2 === 0) return piece;
    if (piece.startsWith("#")) return piece.slice(1);
    const position = Number(piece.slice(1, -1)) - 1;
    if (position >= values.length) {
      throw new Error(`Missing placeholder ${piece} in "${template}"`);
    }
    return values[position];
  });
}
