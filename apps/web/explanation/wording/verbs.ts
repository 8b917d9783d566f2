/*
 * Explains PCRE's control verbs and the settings at the start of a pattern, such as `(*UTF)`.
 * Verbs whose meaning depends on their value come first, then those that need special treatment,
 * and the rest are looked up in a table of fixed texts. Fixed texts are built on loading, while
 * those about a value remain keys until the value is known. A verb that none of these steps covers
 * raises an error, so supporting a new one means adding it here.
 */
import type { TokenOf } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";
import { sample, withEquivalent } from "./details.ts";

/** Those that take no value, or whose value is only the name of a mark. */
const verbTexts: Partial<Record<string, ExplanationContent>> = {
  UTF: message("enables UTF mode"),
  UTF8: message("enables UTF-8 mode"),
  UTF16: message("enables UTF-16 mode"),
  UTF32: message("enables UTF-32 mode"),
  UCP: message("makes character types such as \\d and \\w use Unicode properties"),
  NO_START_OPT: message(
    "suppresses the start-of-match optimizations that are otherwise run by PCRE",
  ),
  CR: message("specifies a newline convention: carriage return"),
  LF: message("specifies a newline convention: line-feed"),
  CRLF: message(
    "specifies a newline convention: {1}, followed by {2}",
    sample("\\r"),
    sample("\\n"),
  ),
  ANYCRLF: message(
    "specifies a newline convention: {1}, {2} or {3}",
    sample("\\r"),
    sample("\\n"),
    sample("\\r\\n"),
  ),
  ANY: message(
    "specifies a newline convention: all Unicode newline sequences {1}",
    sample("(?:\\r\\n|[\\r\\n\\v\\f\\x85\\u2028\\u2029])"),
  ),
  NUL: message(
    "specifies a newline convention: the {1} character (binary zero)",
    syntaxContent("NUL"),
  ),
  BSR_ANYCRLF: message(
    "restricts what {1} matches to {2}, {3}, or {4}",
    sample("\\R"),
    sample("\\r"),
    sample("\\n"),
    sample("\\r\\n"),
  ),
  BSR_UNICODE: message("makes {1} match any Unicode newline sequence", sample("\\R")),
  PRUNE: message(
    "if the rest of the pattern fails, abandons the current match attempt and continues an unanchored search from the next subject position",
  ),
  COMMIT: message(
    "if the rest of the pattern fails, ends the entire match operation without trying another starting position",
  ),
  THEN: message(
    "if the rest of the pattern fails, tries the next alternative in the innermost enclosing alternation; outside an alternation, acts like {1}",
    sample("(*PRUNE)"),
  ),
  ACCEPT: message(
    "immediately succeeds the current match or subroutine; inside an assertion, resolves it according to whether it is positive or negative",
  ),
  NO_AUTO_POSSESS: message("disables PCRE auto-possessification"),
  NOTEMPTY: message("prevents the pattern from returning an empty match"),
  NOTEMPTY_ATSTART: message("prevents an empty match at the first attempted subject position"),
  NO_JIT: message("disables JIT compilation"),
  NO_DOTSTAR_ANCHOR: message("disables PCRE2 dot-star anchoring optimizations"),
};

/** Those that are about their value. */
const valueTexts: Partial<Record<string, TextKey>> = {
  MARK: "marks this position as {1} so the matching path can be identified later",
  LIMIT_RECURSION: "sets the maximum recursion depth to {1}",
  LIMIT_MATCH: "sets a limit of {1} on the matching work performed by the engine",
  LIMIT_DEPTH: "sets the maximum backtracking depth to {1}",
  LIMIT_HEAP: "sets the heap-memory limit to {1}",
};

/** Explains what directs PCRE's search, or sets it up. */
export function explainVerb(
  { verbName, verbValue }: TokenOf<"verb">,
  full: boolean,
): ExplanationContent {
  // The conditions below test this content and not the raw value, so they rely on `syntaxContent`
  // giving something falsy for a verb without a value.
  const value = syntaxContent(verbValue);
  const valueText = valueTexts[verbName];
  // Here the value is part of the sentence itself: a `LIMIT_DEPTH` of 500 reads "sets the maximum
  // backtracking depth to 500". Returning now keeps it from also being reported as the name of a
  // mark.
  if (valueText) return message(valueText, value);
  // Both spellings share one text and are kept out of the table because they also offer `(?!)`, an
  // empty negative lookahead that fails at every position, as an equivalent.
  if (verbName === "F" || verbName === "FAIL") {
    const text = message("forces the current match attempt to fail at this position");
    return withEquivalent(text, "(?!)", full);
  }
  // With a name, SKIP does something else than without, and the name refers to an earlier mark
  // instead of setting one. Both forms are therefore handled before the table, whose ending about
  // recording a mark would be wrong for `(*SKIP:a)`; that one points to `(*MARK:a)`.
  if (verbName === "SKIP") {
    return value
      ? message(
          "if the rest of the pattern fails, starts the next unanchored match attempt at the most recent {1}; if none was reached, this verb is ignored",
          sample(`(*MARK:${verbValue})`),
        )
      : message(
          "acts like {1}, but the next unanchored match attempt starts where {2} was reached instead of at the next subject character",
          sample("(*PRUNE)"),
          sample("(*SKIP)"),
        );
  }
  const text = verbTexts[verbName];
  // The name is matched exactly, including its case, so the parser has to deliver it in the
  // spelling of the table.
  if (!text) throw new Error(`Unable to explain control verb ${verbName}`);
  // A value left over at this point can only name a mark: `(*PRUNE:a)` gets the text of `(*PRUNE)`
  // followed by "records a as the mark name for this matching path".
  return value
    ? message("{1}; records {2} as the mark name for this matching path", text, value)
    : text;
}
