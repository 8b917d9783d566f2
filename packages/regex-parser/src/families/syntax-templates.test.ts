/*
 * Checks that the syntax templates agree with the tokenizers that carry them. Each template is
 * written out as sample text, parsed with the whole list of tokenizers, and the first token must
 * point back to the very same template. The cases are gathered while the module loads, because
 * `test.each` needs them before any test runs. A tokenizer added to the list has its forms tested
 * without further work.
 */
import { expect, test } from "vitest";
import { inlineModifiers } from "../frame/character-tables.ts";
import type { SyntaxTemplate, TemplateElement } from "../frame/templates.ts";
import { parseWith, tokenAt } from "../test-parser.ts";
import {
  dotnetNamedBackreferenceTokenizer,
  kBackreferenceTokenizer,
  numericBackreferenceTokenizer,
} from "./backreferences/index.ts";
import {
  balancingGroupTokenizer,
  dotnetConditionalTokenizer,
  namedBalancingGroupTokenizer,
} from "./conditionals/index.ts";
import { plainTextTokenizer } from "./escapes/index.ts";
import {
  alternatorTokenizer,
  atomicGroupTokenizer,
  groupCloseTokenizer,
  groupOpenTokenizer,
  lookaheadTokenizer,
  lookbehindTokenizer,
  namedGroupTokenizer,
  nonCapturingGroupTokenizer,
} from "./groups/index.ts";
import {
  commentGroupTokenizer,
  inlineModifierTokenizer,
  lineCommentTokenizer,
  modifierGroupTokenizer,
} from "./modifiers/index.ts";

const modifiers = {
  flags: inlineModifiers.pcre2,
  allowFlagRemoval: true,
  allowReset: true,
};
/**
 * Shared by the numeric and the named "k" backreferences, so the two compete for the same
 * delimiters and only the content tells them apart.
 */
const pairs = [
  { open: "<", close: ">" },
  { open: "'", close: "'" },
];
const tokenizers = [
  inlineModifierTokenizer(modifiers),
  modifierGroupTokenizer(modifiers),
  commentGroupTokenizer(),
  lineCommentTokenizer(),
  numericBackreferenceTokenizer(),
  kBackreferenceTokenizer({ type: "numeric", syntax: pairs, backtrackOnFail: true }),
  kBackreferenceTokenizer({ type: "named", syntax: pairs }),
  dotnetNamedBackreferenceTokenizer(),
  nonCapturingGroupTokenizer(),
  atomicGroupTokenizer(),
  balancingGroupTokenizer(),
  namedBalancingGroupTokenizer(),
  lookaheadTokenizer(),
  lookbehindTokenizer(),
  namedGroupTokenizer({ syntax: [{ open: "(?<", close: ">" }] }),
  dotnetConditionalTokenizer(),
  groupOpenTokenizer(),
  alternatorTokenizer(),
  groupCloseTokenizer(),
  plainTextTokenizer(),
];

/**
 * Sample text by slot name. A slot not listed here gets "1" when it refers to something by number
 * and "a" otherwise.
 */
const slotValues: Record<string, string> = {
  name: "a",
  comment: "text",
  condition: "1",
  modifiers: "i",
  "disabled modifiers": "m",
};

/**
 * Calls `writeForm` for nested elements, which calls back here. A repeat is written once, and a
 * choice by its first alternative alone, so the other alternatives are not exercised.
 */
function writeElement(element: TemplateElement): string {
  switch (element.type) {
    case "literal":
      return element.value;
    case "slot": {
      const isNumber = element.source?.type === "reference" && element.source.kind === "numeric";
      return slotValues[element.name] ?? (isNumber ? "1" : "a");
    }
    case "repeat":
      return writeForm(element.nodes);
    case "cursor":
      return "x";
    case "choice":
      return writeForm(element.alternatives[0] ?? []);
  }
}

/** The text of a form with all its optional parts, as an editor would insert it. */
function writeForm(elements: readonly TemplateElement[]): string {
  return elements.map(writeElement).join("");
}

const parse = (text: string) => parseWith({ tokenizers }, text, { flags: "x" });
/**
 * Parsing nothing yields a state to ask each `preflight` with; it has the same "x" flag as the
 * real parses, so forms are filtered under the conditions they are tested in.
 */
const { state } = parse("");
const forms = tokenizers
  .flatMap(({ syntax }): readonly SyntaxTemplate[] => syntax)
  // Of two forms with the same text, the template says which one applies.
  .filter((syntax) => syntax.preflight?.(state) !== "skip")
  .map((syntax): [string, SyntaxTemplate] => [writeForm(syntax.template), syntax]);

test.each(forms)("%s, written from its template, is read back as that form", (text, syntax) => {
  const { tokens } = parse(text);
  // `toBe` compares identity, so a different form with an equal template would fail.
  expect(tokenAt(tokens, 0).syntax).toBe(syntax);
  expect(tokenAt(tokens, 0).isComplete).toBe(true);
  // Looks at all tokens, since text left over behind the first one could hide an unmatched part.
  expect(tokens.some(({ kind }) => kind === "unmatched")).toBe(false);
});
