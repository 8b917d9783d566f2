/*
 * Reads the bracket forms `[.name.]` and `[=name=]`, and hands out the span of the name between
 * the marks. One template per form drives both the search for the opener and the choice of the
 * closing text to look for. A form whose closing pair is absent is either left to other readers
 * or, when the pattern ends first, returned as incomplete.
 */
import { createSearch } from "../../frame/search-once.ts";
import {
  formFinder,
  getClosingLiteral,
  insideCharClass,
  type SyntaxTemplate,
  type TokenFunction,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import { createUnsupportedSyntaxToken } from "../escapes/index.ts";

function collatingSyntax(
  kind: "collating-element" | "equivalence-class",
  mark: string,
): SyntaxTemplate<"text-escape"> {
  return {
    type: "text-escape",
    kind,
    template: [templateLiteral(`[${mark}`), templateSlot("name"), templateLiteral(`${mark}]`)],
    // Outside a class the form is still recognised, but marked as an error.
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
  // Without a `tokenFn` the forms are still read, although the tokenizer then lists no syntax.
  const createToken = tokenFn ?? createUnsupportedSyntaxToken;
  const closers = new Map(
    syntax.map((form) => {
      const { value: text } = getClosingLiteral(form);
      const read =
        closingDelimiterScanBehavior === "exact"
          ? createSearch(text, { escape: null })
          : createSearch("]", {});
      return [form, { text, read }];
    }),
  );

  const findForm = formFinder(syntax);
  return {
    syntax: tokenFn ? syntax : [],
    firstCharacters: "[",
    ...(outsideCharClassBehavior === "ignore" && { preflight: insideCharClass }),
    tokenizer(scanner) {
      const match = findForm(scanner);
      const closer = match && closers.get(match);
      if (!closer) return undefined;
      const start = scanner.mark();
      const text = closer.read(scanner);
      // In "first-close-bracket" mode `[.a]` stops at "]" without ".]" and is refused.
      const isComplete = text.endsWith(closer.text);
      const isOpenToTheEnd = scanner.eof() && !text.endsWith("]");
      if (!isComplete && !isOpenToTheEnd) return undefined;
      // For `[.a.]` at position 0 the name starts at 2 and reading stops at 5, so the slot ends at
      // 3.
      const end = scanner.mark() - (isComplete ? closer.text.length : 0);
      return { syntax: match, slots: [{ name: "name", start, end }], isComplete, createToken };
    },
  };
}
