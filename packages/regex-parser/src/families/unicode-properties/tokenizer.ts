/*
 * Reads a Unicode property escape and builds its token. The definition tries its syntax forms
 * first; text that has the prefix but fits no form is still taken, as an incomplete match, so the
 * fault lands on a property token. Building the token parses the slot's text against the flavour's
 * config and then picks at most one error.
 */
import { ParserErrorCode } from "../../frame/error-codes.ts";
import { isLowerAscii, isUnicodeWhitespace, isUpperAscii } from "../../frame/scanner.ts";
import { addTaint } from "../../frame/taints.ts";
import {
  formReader,
  getSlot,
  hasEmptySlot,
  type SlotReader,
  type SlotSource,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
  templateSlot,
} from "../../frame/templates.ts";
import {
  makeKindedTokenResult,
  type TokenResult,
  type UnicodePropertyToken,
} from "../../frame/tokens.ts";
import { parseUnicodePropertyBody } from "./body.ts";
import type { UnicodePropertyKind } from "./config.ts";
import { getUnicodePropertyConfig } from "./flavor-configs.ts";

/** Builds the token of a property escape. */
function createUnicodePropertyToken(context: TokenContext): TokenResult<UnicodePropertyToken> {
  const config = getUnicodePropertyConfig(context.state);
  const isNegated = context.string.startsWith("\\P");
  const { kind, name, negated } = parseUnicodePropertyBody(
    getSlot(context, "property") ?? "",
    config,
    isNegated,
  );
  // Only a binary property can match whole strings; a config without a list of them counts as
  // having none.
  const matchesStrings = kind === "binary" && (config.stringProperties?.has(name) ?? false);
  const result = makeKindedTokenResult("unicode-property", kind, context, {
    name,
    negated,
    matchesStrings,
    matchLength: 1,
    error: findPropertyError(context, kind),
  });
  if (matchesStrings) addTaint(result.token, "string-member");
  return result;
}

/**
 * The order decides which fault is named. A bare "\p" is incomplete too, so its two characters are
 * checked before the missing brace. Rust without flag "u" gets its mode error even for an unknown
 * name.
 */
function findPropertyError(
  { string, isComplete, state }: TokenContext,
  kind: UnicodePropertyKind,
): ParserErrorCode | undefined {
  if (string.length === 2) return ParserErrorCode.UNICODE_PROPERTY_NAME_MISSING;
  if (!isComplete) return ParserErrorCode.UNICODE_PROPERTY_CLOSING_BRACE_MISSING;
  if (state.env.flavor === "rust" && !state.flags.current.includes("u")) {
    return ParserErrorCode.RUST_TOKEN_UNICODE_MODE_REQUIRED;
  }
  return kind === "unknown" ? ParserErrorCode.UNICODE_PROPERTY_UNKNOWN : undefined;
}

const eatLetter: SlotReader = (scanner) =>
  scanner.eatWhile((character) => isUpperAscii(character) || isLowerAscii(character), 1, 1);

/** Reads "\p" and "\P" with a property's name in braces, or with one letter where the flavour has that. */
export function unicodePropertyTokenizer({
  supportsShortSyntax = false,
  supportsBodyNegation = false,
  supportsAsterisk = false,
  supportsUnicodeWhitespace = false,
}: {
  supportsShortSyntax?: boolean;
  /** A "^" behind the "{" negates. */
  supportsBodyNegation?: boolean;
  supportsAsterisk?: boolean;
  supportsUnicodeWhitespace?: boolean;
} = {}): TokenizerDefinition {
  const createToken = createUnicodePropertyToken;
  const prefixes = ["\\p", "\\P"];
  const short = prefixes.map(
    (prefix): SyntaxTemplate => ({
      type: "unicode-property",
      template: [
        templateLiteral(prefix),
        templateSlot("property", eatLetter, { source: { type: "unicode-property", short: true } }),
      ],
    }),
  );
  const source: SlotSource = {
    type: "unicode-property",
    ...(supportsBodyNegation && { bodyNegation: "^" }),
  };
  // A character outside this set ends the body, so "\p{L(}" stops before the "(" and finds no
  // closing brace.
  const mayHold = (character: string) =>
    /^[\w\-&=: ]$/.test(character) ||
    (supportsAsterisk && character === "*") ||
    (supportsUnicodeWhitespace && isUnicodeWhitespace(character));
  const readBody: SlotReader = (scanner) => {
    // The "^" isn't among the body's characters, so it is taken here and counts only right behind
    // the brace.
    if (supportsBodyNegation) scanner.eatChar("^");
    scanner.eatUntil("}", { pred: mayHold, includeTerminator: false });
  };
  const braced = prefixes.map(
    (prefix): SyntaxTemplate => ({
      type: "unicode-property",
      template: [
        templateLiteral(`${prefix}{`),
        templateSlot("property", readBody, { source }),
        templateLiteral("}"),
      ],
    }),
  );
  const syntax = supportsShortSyntax ? [...short, ...braced] : braced;
  const readForm = formReader(syntax, createToken);
  return {
    syntax,
    // Where this is false, the driver asks the next definition, and "\p" can be read as an
    // ordinary escape.
    preflight: ({ env, unicode }) =>
      unicode.syntaxEnabled &&
      (env.flavor !== "javascript" || env.featureFlags.unicodeProperties === true),
    tokenizer(scanner, state) {
      const form = readForm(scanner, state);
      if (form) {
        // A short form without its letter becomes incomplete. Empty braces keep their state, so
        // "\p{}" is an unknown name, not a missing one.
        const isCutOff = short.includes(form.syntax) && hasEmptySlot(form);
        return isCutOff ? { ...form, isComplete: false } : form;
      }
      // Without short syntax, "\pL" gives up just "\p" here and leaves the "L" for the next token.
      // The index also picks the braced form, so both lists must keep the same order.
      const at = prefixes.findIndex((prefix) => scanner.matchString(prefix));
      return at === -1 ? undefined : { syntax: braced[at], isComplete: false, createToken };
    },
  };
}
