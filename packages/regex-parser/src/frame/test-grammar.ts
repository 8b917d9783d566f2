import {
  kBackreferenceTokenizer,
  numericBackreferenceTokenizer,
} from "../families/backreferences/index.ts";
import {
  characterRangeTokenizer,
  charClassCloseTokenizer,
  charClassOpenTokenizer,
} from "../families/character-classes/index.ts";
import {
  escapedLiteralTokenizer,
  plainTextTokenizer,
  quotedLiteralTokenizer,
  trailingBackslashTokenizer,
} from "../families/escapes/index.ts";
import {
  alternatorTokenizer,
  capturingGroupTokenizer,
  groupCloseTokenizer,
  lookaheadTokenizer,
  lookbehindTokenizer,
  namedGroupTokenizer,
  nonCapturingGroupTokenizer,
} from "../families/groups/index.ts";
import { shorthandClassTokenizer } from "../families/meta-tokens.ts";
import { inlineModifierTokenizer, lineCommentTokenizer } from "../families/modifiers/index.ts";
import { quantifierTokenizer } from "../families/quantifiers.ts";
import type { FlavorGrammar } from "../grammars/index.ts";

/** A small flavour for tests: what all real ones read, in the order in which they do. */
export const everydayGrammar: FlavorGrammar = {
  tokenizers: [
    shorthandClassTokenizer({ registryKey: "pcre-meta-tokens" }),
    quotedLiteralTokenizer(),
    lineCommentTokenizer({ allowInCharClass: true, includeTerminator: true }),
    inlineModifierTokenizer({ registryKey: "pcre-inline-modifiers", allowFlagRemoval: true }),
    nonCapturingGroupTokenizer(),
    lookaheadTokenizer(),
    lookbehindTokenizer(),
    namedGroupTokenizer({ syntax: [{ open: "(?<", close: ">" }] }),
    capturingGroupTokenizer(),
    groupCloseTokenizer(),
    alternatorTokenizer(),
    quantifierTokenizer({ supportsLazy: true }),
    charClassOpenTokenizer(),
    charClassCloseTokenizer(),
    characterRangeTokenizer({ rangeMatchingBehavior: "any" }),
    kBackreferenceTokenizer({ type: "named", syntax: [{ open: "<", close: ">" }] }),
    numericBackreferenceTokenizer(),
    escapedLiteralTokenizer(),
    trailingBackslashTokenizer(),
    plainTextTokenizer(),
  ],
};
