/*
 * Checks the shape of the token tree by writing it as a compact string: a node by its label, what
 * is inside it in angle brackets, and a bar between the nodes at the top.
 */
import { parseRegex, type RegexFlavor } from "@sievelab/regex-parser";
import { expect, test } from "vitest";
import { createLabelParts, listLabelTokens } from "./label-parts.ts";
import { buildTokenTree, type ExplanationToken, finalizeTokenTree } from "./token-tree.ts";

function buildTree(regex: string, flavor: RegexFlavor = "pcre2", flags = "") {
  const { tokens } = parseRegex(regex, { flavor, flags });
  const labelParts = createLabelParts(tokens);
  const nodes = finalizeTokenTree(buildTokenTree(tokens, labelParts));
  const readLabel = ({ source: { label } }: ExplanationToken) =>
    listLabelTokens(label, labelParts)
      .map(({ string }) => string)
      .join("");
  const write = (node: ExplanationToken): string => {
    // The lookaround of a conditional comes before its branches, and a null condition is dropped.
    // The quantifier field is not walked; it shows through the labels.
    const inside = [node.condition, ...node.children].flatMap((child) =>
      child ? write(child) : [],
    );
    // Pieces of a quoted text and comments have no label, so their value stands in quotes instead.
    return `${readLabel(node) || `"${node.value}"`}${inside.length > 0 ? `<${inside.join(", ")}>` : ""}`;
  };
  return { nodes, text: nodes.map(write).join(" | ") };
}

// In [aab\da] the second a is dropped as a repeat, but \d ends the row and clears what was seen,
// so the last a stays.
test.each<[regex: string, tree: string, flavor?: RegexFlavor, flags?: string]>([
  ["a|b", "a<a> | b<b>"],
  ["(ab)+", "(ab)+<(ab)+<ab<ab<a, b>>>>"],
  ["a+?bc", "a+?bc<a+?, bc<b, c>>"],
  ["[aab\\da]", "[aab\\da]<[aab\\da]<a, b, \\d, a>>"],
  ["[a-z]", "[a-z]<[a-z]<a-z>>"],
  ["(?(?=x)y|z)", "(?(?=x)y|z)<(?(?=x)y|z)<(?=x)<x<x>>, y<y>, z<z>>>"],
  ["\\Qabc\\E+", '\\Qabc\\E+<\\Qabc\\E+<"ab", +>>'],
  ["[\\Qab\\E]", '[\\Qab\\E]<[\\Qab\\E]<"a", "b">>'],
  [" a b (?#c)c (?#d) + ", 'a b (?#c)c (?#d) +<a b<a, b>, "(?#c)", c+, "(?#d)">', "pcre2", "x"],
  ["[a-z&&[^ae]b]", "[a-z&&[^ae]b]<[a-z&&[^ae]b]<a-z, &&<[^ae]<a, e>, b>>>", "java"],
])("%s is %s", (regex, tree, ...options) => {
  expect(buildTree(regex, ...options).text).toBe(tree);
});
