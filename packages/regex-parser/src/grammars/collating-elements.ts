import { createUnsupportedSyntaxToken } from "../families/escapes/index.ts";
import type { RegexScanner } from "../frame/scanner.ts";
import {
  getClosingLiteral,
  insideCharClass,
  matchLongestTemplate,
  type SyntaxTemplate,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../frame/templates.ts";

/** A stretch in which a search found nothing but its end. */
interface Search {
  start: number;
  end: number;
}

function collatingSyntax(
  kind: "collating-element" | "equivalence-class",
  mark: string,
): SyntaxTemplate<"text-escape"> {
  return {
    type: "text-escape",
    kind,
    template: [templateLiteral(`[${mark}`), templateSlot("name"), templateLiteral(`${mark}]`)],
    preflight: (state) => (insideCharClass(state) ? "accept" : "error"),
  };
}

/** Reads `[.name.]` and `[=name=]`; a flavour without a `tokenFn` refuses them. */
export function collatingElementTokenizer({
  closingDelimiterScanBehavior,
  outsideCharClassBehavior,
  tokenFn,
}: {
  /** "first-close-bracket" ends at any "]" without a backslash, and needs the closing pair right there. */
  closingDelimiterScanBehavior: "exact" | "first-close-bracket";
  /** "scan" also reads, and reports, forms outside brackets. */
  outsideCharClassBehavior: "scan" | "ignore";
  tokenFn?: TokenFunction;
}): TokenizerDefinition {
  const syntax = [
    collatingSyntax("collating-element", "."),
    collatingSyntax("equivalence-class", "="),
  ];
  const createToken = tokenFn ?? createUnsupportedSyntaxToken;
  const isExact = closingDelimiterScanBehavior === "exact";
  const searches = new WeakMap<RegexScanner, Map<string, Search>>();

  /** Moves past the end of a name. A search from inside an earlier one ends where that one did, so no text is read twice. */
  function skipName(scanner: RegexScanner, closing: string): void {
    const terminator = isExact ? closing : "]";
    const start = scanner.position;
    const known = searches.get(scanner) ?? new Map<string, Search>();
    searches.set(scanner, known);
    const earlier = known.get(terminator);
    if (earlier && start >= earlier.start && start <= earlier.end - terminator.length) {
      scanner.reset(earlier.end);
      return;
    }
    scanner.eatUntil(terminator, isExact ? { escape: null } : {});
    known.set(terminator, { start, end: scanner.position });
  }

  return {
    syntax: tokenFn ? syntax : [],
    ...(outsideCharClassBehavior === "ignore" && { preflight: insideCharClass }),
    tokenizer(scanner, character) {
      const match = character === "[" ? matchLongestTemplate(scanner, syntax) : undefined;
      if (!match) return undefined;
      const closing = getClosingLiteral(match).value;
      const start = scanner.position;
      skipName(scanner, closing);
      const name = scanner.string.slice(start, scanner.position);
      const isComplete = name.endsWith(closing);
      const isOpenToTheEnd = scanner.eof() && !name.endsWith("]");
      if (!isComplete && !isOpenToTheEnd) return undefined;
      return { syntax: match, isComplete, createToken };
    },
  };
}
