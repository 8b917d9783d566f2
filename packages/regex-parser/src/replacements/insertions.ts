/*
 * Reads the parts of a replacement that stand for text the match provides, such as the whole match
 * or what precedes it. Fixed spellings become forms that pair a syntax template with a token
 * builder, and fixedFormsTokenizer matches them. Spellings with variable parts have hand-written
 * tokenizers, which return undefined to leave a text to later entries of the flavour's list. Both
 * ways end in createTextInsertionToken, so the tokens differ only in kind and error.
 */
import { type FixedForm, fixedFormsTokenizer } from "../families/fixed-texts.ts";
import { ParserErrorCode } from "../frame/error-codes.ts";
import {
  getLiteralPrefix,
  hasCaptureGroups,
  type SyntaxTemplate,
  type TokenContext,
  type TokenizerDefinition,
  templateLiteral,
} from "../frame/templates.ts";
import {
  type ExtraFields,
  makeKindedTokenResult,
  type TextInsertionToken,
  type TokenResult,
} from "../frame/tokens.ts";

type InsertionKind = TextInsertionToken["kind"];

/** Builds the token of a text that the match provides. */
function createTextInsertionToken(
  kind: InsertionKind,
  context: TokenContext,
  fields: ExtraFields<"text-insertion"> = {},
): TokenResult<TextInsertionToken> {
  // The fields are spread last, so a caller's value would replace the default matchLength.
  return makeKindedTokenResult("text-insertion", kind, context, { matchLength: 1, ...fields });
}

export function insertionSyntax(
  kind: InsertionKind,
  text: string,
): SyntaxTemplate<"text-insertion"> {
  return { type: "text-insertion", kind, template: [templateLiteral(text)] };
}

/** The form of a text that the match provides. */
export function insertionForm(text: string, kind: InsertionKind): FixedForm {
  return {
    syntax: insertionSyntax(kind, text),
    createToken: (context) => createTextInsertionToken(kind, context),
  };
}

function insertionTokenizer(kinds: Record<string, InsertionKind>): TokenizerDefinition {
  return fixedFormsTokenizer(
    Object.entries(kinds).map(([text, kind]) => insertionForm(text, kind)),
  );
}

export function fullMatchTokenizer(): TokenizerDefinition {
  return insertionTokenizer({ "$&": "full-match" });
}

export function precedesMatchTokenizer(): TokenizerDefinition {
  return insertionTokenizer({ "$`": "precedes-match" });
}

export function followsMatchTokenizer(): TokenizerDefinition {
  return insertionTokenizer({ "$'": "follows-match" });
}

export function inputStringTokenizer(): TokenizerDefinition {
  return insertionTokenizer({ $_: "input-string" });
}

/**
 * The same "$+" gives "last-group" in lastGroupInsertionTokenizer, so the two entries are not
 * interchangeable.
 */
export function dotnetHighestGroupTokenizer(): TokenizerDefinition {
  return insertionTokenizer({ "$+": "highest-group" });
}

/** Reads Perl's variables. Nothing has to end their names: "$MATCHES" is "$MATCH" and two letters. */
export function perlVariableInsertionTokenizer(): TokenizerDefinition {
  // No text in this table is the beginning of another, so their order does not decide a match;
  // adding a shorter one such as "$LAST" would change that.
  return insertionTokenizer({
    "${^LAST_SUBMATCH_RESULT}": "last-group",
    "${LAST_SUBMATCH_RESULT}": "last-group",
    "${^LAST_PAREN_MATCH}": "highest-group",
    "${LAST_PAREN_MATCH}": "highest-group",
    $LAST_SUBMATCH_RESULT: "last-group",
    $LAST_PAREN_MATCH: "highest-group",
    "${^PREMATCH}": "precedes-match",
    "${^POSTMATCH}": "follows-match",
    "${^MATCH}": "full-match",
    "${PREMATCH}": "precedes-match",
    "${POSTMATCH}": "follows-match",
    "${MATCH}": "full-match",
    $PREMATCH: "precedes-match",
    $POSTMATCH: "follows-match",
    $MATCH: "full-match",
    "$^N": "last-group",
    "$+": "highest-group",
    "$`": "precedes-match",
    "$'": "follows-match",
    "$&": "full-match",
  });
}

/** Reads "$0", the whole match. */
export function dollarZeroTokenizer({
  supportsZeroPadding = false,
  requiresIdentifierBoundary = false,
}: {
  /** Further zeros belong to the form. */
  supportsZeroPadding?: boolean;
  /** Leaves "$0x" to the tokenizer of names. */
  requiresIdentifierBoundary?: boolean;
} = {}): TokenizerDefinition {
  const syntax = insertionSyntax("full-match", "$0");
  return {
    syntax: [syntax],
    tokenizer(scanner) {
      if (!scanner.matchString("$0")) return undefined;
      // Where padded numbers are read too, they must be tried before this entry: from "$007" it
      // would take "$00" and strand the "7".
      if (supportsZeroPadding) scanner.eatZeros();
      const end = scanner.mark();
      // The word is read only to look ahead. If one follows, as in "$0x" or "$01", the whole form
      // is declined; otherwise the scanner goes back to the mark, so the token ends after the
      // zeros.
      if (requiresIdentifierBoundary && scanner.eatIdentifierWord() !== undefined) return undefined;
      scanner.reset(end);
      return { syntax, isComplete: true, createToken: createFullMatchToken };
    },
  };
}

/** Reads `\g<0>`, the whole match, with any number of zeros. */
export function groupZeroInsertionTokenizer(): TokenizerDefinition {
  const syntax = insertionSyntax("full-match", "\\g<0>");
  return {
    syntax: [syntax],
    tokenizer(scanner) {
      // The closing ">" is left out here so that more zeros may follow. "\g<000>" is accepted,
      // while "\g<01>" meets "1" where ">" is due and is left to the numeric references.
      if (!scanner.matchString("\\g<0")) return undefined;
      scanner.eatZeros();
      if (!scanner.eatChar(">")) return undefined;
      return { syntax, isComplete: true, createToken: createFullMatchToken };
    },
  };
}

export function createFullMatchToken(context: TokenContext): TokenResult<TextInsertionToken> {
  return createTextInsertionToken("full-match", context);
}

/** Reads PCRE2's "$+", and reports Perl's way to name a group with it. */
export function lastGroupInsertionTokenizer(): TokenizerDefinition {
  const syntax: SyntaxTemplate = {
    ...insertionSyntax("last-group", "$+"),
    // An "error" result does not stop the form from being read. It reaches the token builder as
    // context.syntaxResult, so "$+" for a pattern without groups is still one token, with an error
    // on it.
    preflight: (state) => (hasCaptureGroups(state) ? "accept" : "error"),
  };
  return {
    syntax: [syntax],
    tokenizer(scanner) {
      if (!scanner.matchString("$+")) return undefined;
      // Takes Perl's form whole, so that the error covers "$+{n}" and "{n}" is not left over as
      // text. The name and the brace are both optional, so an unfinished "$+{" is reported in the
      // same way.
      if (scanner.eatChar("{")) {
        scanner.eatIdentifierWord();
        scanner.eatChar("}");
      }
      return { syntax, isComplete: true, createToken: createPcre2LastGroupInsertionToken };
    },
  };
}

function createPcre2LastGroupInsertionToken(
  context: TokenContext,
): TokenResult<TextInsertionToken> {
  let error: ParserErrorCode | undefined;
  // Perl's form is checked first, so "$+{n}" gets this error even when the pattern has no groups.
  if (context.string.startsWith("$+{")) {
    error = ParserErrorCode.PCRE2_SUBSTITUTION_PERL_NAMED_REFERENCE_UNSUPPORTED;
  } else if (context.syntaxResult === "error") {
    error = ParserErrorCode.PCRE2_TEXT_INSERTION_CAPTURE_GROUP_MISSING;
  }
  return createTextInsertionToken("last-group", context, { error });
}

/** Reads PCRE2's "$*MARK", the name that the last verb with a name has set. */
export function markInsertionTokenizer(): TokenizerDefinition {
  const bare = insertionSyntax("regex-mark", "$*MARK");
  // The backslash keeps "${" from starting an interpolation; the text is "${*MARK}".
  const braced = insertionSyntax("regex-mark", `\${*MARK}`);
  return {
    syntax: [bare, braced],
    tokenizer(scanner) {
      const isBraced = scanner.matchString("${*");
      if (!isBraced && !scanner.matchString("$*")) return undefined;
      // Any word is accepted here, and even none, so a wrong name such as "$*FOO" becomes one
      // token with an error instead of falling apart into text.
      scanner.eatIdentifierWord();
      if (isBraced) scanner.eatChar("}");
      return {
        syntax: isBraced ? braced : bare,
        isComplete: true,
        createToken: createMarkInsertionToken,
      };
    },
  };
}

function createMarkInsertionToken(context: TokenContext): TokenResult<TextInsertionToken> {
  const { string, syntax } = context;
  // The tokenizer has not checked the spelling, so the token's text is compared with the literal
  // of its own syntax. "$*MARK" equals it and has no error; "$*MARKS" and an unclosed "${*MARK"
  // differ and are reported.
  return createTextInsertionToken("regex-mark", context, {
    error:
      syntax && getLiteralPrefix(syntax) === string
        ? undefined
        : ParserErrorCode.PCRE2_SUBSTITUTION_MARK_NAME_INVALID,
  });
}
