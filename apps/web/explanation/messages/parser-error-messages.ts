/*
 * Translates an error code of the parser, together with a flavour, into a message that can be
 * shown. A single table holds one entry per code, and the lookup at the end brings its three kinds
 * of entry into the same form. Only the code and the flavour are known here, not the token, so
 * advice that quotes the user's text has to be added by a caller, as explainDelimiter does. The
 * table is built once when the module loads, so the helpers and shared messages that it uses
 * directly must be declared before it.
 */
import { ParserErrorCode, type RegexFlavor } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  type ExplanationMessage,
  emphasisContent,
  literalContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";
import { unexpectedExplanationValue } from "../content/unexpected-value.ts";

/**
 * Marks a text as something to be typed literally, such as \Q or $n. Names and general shapes like
 * \q{...}, /v or NonBacktracking go through syntaxContent without the "sample" style instead.
 * Backslashes are doubled only in the source: "\\x60" is shown as \x60.
 */
const sample = (text: string) => syntaxContent(text, "sample");
/**
 * Marks a single flag letter inside a sentence. The two Python entries about the flags a and u use
 * it, passing the letters as values so that they stay out of the translated sentence.
 */
const flag = (letter: string) => emphasisContent(letter, "flag");

/** Also for a bare backtick, which no backslash can hide. */
const goBacktickMessage = message(
  "Go raw strings cannot contain backticks; use {1}",
  sample("\\x60"),
);

/**
 * The simplest form that fits is enough for an entry. A bare key serves a fixed sentence without
 * values. A finished message serves a sentence whose values are the same for every flavour. A
 * function is needed as soon as the sentence or one of its values depends on the flavour, because
 * the table itself is built before any flavour is known. A bare string has to be a known TextKey,
 * so a new wording must also exist among the translations, or it doesn't compile.
 */
type Entry = TextKey | ExplanationMessage | ((flavor: RegexFlavor) => ExplanationMessage);

/**
 * The Record type demands an entry for every code, so a code added to the parser without a message
 * here is a compile error. The placeholders {1} and {2} are filled by the arguments of message in
 * their order, which must be kept when a sentence is reworded. Some limits, such as the 250 for
 * nested character classes or the 10 for replacement conditionals, are part of the key itself.
 * Changing one of those means changing the key and its translations, not just a value.
 */
const messages: Record<ParserErrorCode, Entry> = {
  // Groups and group names.
  [ParserErrorCode.GROUP_CLOSING_PARENTHESIS_UNMATCHED]: "Closing parenthesis is unmatched",
  [ParserErrorCode.GROUP_INCOMPLETE]: "Group is incomplete",
  [ParserErrorCode.GROUP_NAME_DUPLICATE]: "Group name is already defined",
  [ParserErrorCode.GROUP_NAME_STARTS_WITH_DIGIT]: "Group name cannot start with a digit",
  [ParserErrorCode.DOTNET_GROUP_NAME_INVALID]:
    ".NET group name must be a non-zero number or must not start with a digit",
  [ParserErrorCode.JAVA_GROUP_NAME_INVALID]: "Java group names may contain only letters and digits",
  // The limit is passed as a value, so both variants share one translated sentence. A name of 129
  // letters in pcre2 gives "PCRE group name exceeds 128 characters", one of 33 letters in pcre
  // gives the same with 32. Every flavour other than pcre2 gets 32. The number here only words the
  // message: the parser has decided before that the name is too long, so a changed limit has to be
  // changed in both places.
  [ParserErrorCode.PCRE_GROUP_NAME_TOO_LONG]: (flavor) =>
    message("PCRE group name exceeds {1} characters", flavor === "pcre2" ? 128 : 32),
  [ParserErrorCode.ALTERNATOR_TOO_MANY]: "Parent construct has too many alternatives",
  [ParserErrorCode.PCRE_GROUP_DUPLICATE_INDEX_NAME_MISMATCH]:
    "PCRE groups sharing an index must have the same name or no name",
  [ParserErrorCode.GROUP_NESTING_TOO_DEEP]: "Group nesting exceeds the supported limit",
  [ParserErrorCode.ALTERNATOR_LOOKBEHIND_DIFFERENT_WIDTH]:
    "Alternative width differs from the other lookbehind branches",
  [ParserErrorCode.GROUP_NAME_MISSING]: "Group is missing its name",
  [ParserErrorCode.GROUP_NAME_CLOSING_DELIMITER_MISSING]:
    "Group name is missing its closing delimiter",
  // Lookbehind width.
  [ParserErrorCode.LOOKBEHIND_VARIABLE_WIDTH]: (flavor) =>
    message(
      flavor === "java"
        ? "Java does not allow this width construct in a lookbehind"
        : "Lookbehind must have a fixed width",
    ),
  [ParserErrorCode.PCRE2_LOOKBEHIND_MAX_LENGTH_EXCEEDED]:
    "Variable-length lookbehind exceeds the configured maximum length",
  // Verbs and callouts.
  [ParserErrorCode.VERB_UNKNOWN]: "Verb is unknown",
  [ParserErrorCode.VERB_NOT_AT_START]: "Verb must appear at the start of the pattern",
  [ParserErrorCode.VERB_NAME_TOO_LONG]: "Verb name is too long",
  [ParserErrorCode.VERB_VALUE_NOT_ALLOWED]: "Verb does not accept a value",
  [ParserErrorCode.VERB_VALUE_NOT_NUMERIC]: "Verb value must be numeric",
  [ParserErrorCode.VERB_VALUE_MISSING]: "Verb requires a value",
  [ParserErrorCode.VERB_CLOSING_PARENTHESIS_MISSING]: "Verb is missing its closing parenthesis",
  [ParserErrorCode.CALLOUT_CLOSING_PARENTHESIS_MISSING]:
    "Callout is missing its closing parenthesis",
  // Meta escapes, comments and quoted literals.
  [ParserErrorCode.PCRE_META_KEEP_LOOKAROUND_NOT_ALLOWED]:
    "PCRE lookarounds and scan substrings forbid the keep-out escape",
  [ParserErrorCode.PCRE_META_GRAPHEME_LOOKBEHIND_NOT_ALLOWED]:
    "PCRE grapheme escape has variable width in a lookbehind",
  [ParserErrorCode.COMMENT_CLOSING_PARENTHESIS_MISSING]:
    "Comment group is missing its closing parenthesis",
  [ParserErrorCode.QUOTE_EMPTY]: "Empty quoted literal has ambiguous behavior",
  [ParserErrorCode.QUOTE_END_WITHOUT_START]: message(
    "End quote has no matching {1}; remove its backslash to match {2}",
    sample("\\Q"),
    literalContent("E"),
  ),
  [ParserErrorCode.RUST_WORD_BOUNDARY_CLOSING_BRACE_MISSING]:
    "Rust word boundary is missing its closing brace",
  [ParserErrorCode.PCRE2_META_LINE_BREAK_LOOKBEHIND_NOT_ALLOWED]:
    "PCRE2 lookbehinds do not allow the line-break escape",
  [ParserErrorCode.PCRE_META_CODE_UNIT_LOOKBEHIND_NOT_ALLOWED]:
    "This lookbehind does not allow the code-unit escape in the current UTF mode",
  // References in general.
  [ParserErrorCode.REFERENCE_NAME_OR_NUMBER_MISSING]: "Reference is missing a group name or number",
  [ParserErrorCode.REFERENCE_NAME_STARTS_WITH_DIGIT]: "Reference name cannot start with a digit",
  [ParserErrorCode.REFERENCE_CLOSING_DELIMITER_MISSING]:
    "Reference is missing its closing delimiter",
  [ParserErrorCode.REFERENCE_NUMBER_INVALID]: "Reference requires a valid group number",
  [ParserErrorCode.REFERENCE_SYNTAX_UNRECOGNIZED]: "Invalid reference syntax",
  [ParserErrorCode.REFERENCE_LOOKBEHIND_CYCLIC]:
    "Reference creates a width cycle in the containing lookbehind",
  [ParserErrorCode.REFERENCE_LOOKBEHIND_VARIABLE_WIDTH]:
    "Reference has no fixed width in the containing lookbehind",
  [ParserErrorCode.PCRE_REFERENCE_LOOKBEHIND_NOT_ALLOWED]:
    "Legacy PCRE lookbehind references are disabled in sievelab",
  [ParserErrorCode.JAVA_REFERENCE_LOOKBEHIND_NOT_ALLOWED]:
    "Java lookbehinds do not allow backreferences or subroutine calls",
  // Backreferences.
  [ParserErrorCode.BACKREFERENCE_TARGET_MISSING]: "Backreference target does not exist",
  [ParserErrorCode.BACKREFERENCE_NUMBER_OUT_OF_RANGE]: "Backreference number is out of range",
  [ParserErrorCode.BACKREFERENCE_RELATIVE_OFFSET_ZERO]:
    "Relative backreference offset cannot be zero",
  [ParserErrorCode.BACKREFERENCE_RELATIVE_OFFSET_OUT_OF_RANGE]:
    "Relative backreference offset is out of range",
  [ParserErrorCode.PYTHON_BACKREFERENCE_TARGET_NOT_CLOSED]:
    "Python backreference target must be defined and closed earlier",
  [ParserErrorCode.PCRE2_BACKREFERENCE_LOOKBEHIND_BRANCH_RESET_NOT_ALLOWED]:
    "PCRE2 forbids lookbehind backreferences with branch reset groups",
  [ParserErrorCode.PYTHON_BACKREFERENCE_LOOKBEHIND_SAME_ASSERTION]:
    "Python lookbehind cannot reference a group defined inside itself",
  [ParserErrorCode.JAVA_BACKREFERENCE_TARGET_NOT_DEFINED]:
    "Java named backreference target must be defined earlier",
  [ParserErrorCode.JAVA_BACKREFERENCE_CHAR_CLASS_NOT_ALLOWED]:
    "Java character classes cannot contain backreferences",
  [ParserErrorCode.POSIX_ERE_BACKREFERENCE_NOT_ALLOWED]:
    "POSIX ERE does not allow numeric backreferences",
  [ParserErrorCode.PCRE2_BACKREFERENCE_LOOKBEHIND_DUPLICATE_NAME_NOT_ALLOWED]:
    "PCRE2 lookbehind backreference names must be unique",
  // Subroutine calls.
  [ParserErrorCode.SUBROUTINE_TARGET_MISSING]: "Referenced group does not exist",
  [ParserErrorCode.SUBROUTINE_NUMBER_OUT_OF_RANGE]: "Referenced group number is out of range",
  [ParserErrorCode.SUBROUTINE_RELATIVE_OFFSET_ZERO]: "Relative group offset cannot be zero",
  [ParserErrorCode.SUBROUTINE_RELATIVE_OFFSET_OUT_OF_RANGE]:
    "Relative subroutine offset is out of range",
  // Conditionals.
  [ParserErrorCode.CONDITIONAL_CONDITION_MISSING]: "Conditional is missing a group name or number",
  [ParserErrorCode.CONDITIONAL_REFERENCE_TARGET_MISSING]: "Conditional group name does not exist",
  [ParserErrorCode.CONDITIONAL_REFERENCE_NUMBER_OUT_OF_RANGE]:
    "Conditional group number is out of range",
  [ParserErrorCode.PCRE_CONDITIONAL_REFERENCE_ZERO]: "PCRE conditionals cannot test group zero",
  [ParserErrorCode.PYTHON_CONDITIONAL_FORWARD_REFERENCE]:
    "Python conditional target must be defined earlier",
  [ParserErrorCode.PYTHON_CONDITIONAL_LOOKBEHIND_REFERENCE]:
    "Python lookbehind condition must target a previously closed group",
  [ParserErrorCode.DOTNET_CONDITIONAL_REFERENCE_MALFORMED]:
    ".NET parses a digit-leading conditional as a numeric reference, which cannot contain other characters",
  [ParserErrorCode.CONDITIONAL_CONDITION_CLOSING_PARENTHESIS_MISSING]:
    "Conditional is missing the parenthesis that closes its condition",
  // .NET balancing groups.
  [ParserErrorCode.DOTNET_BALANCING_GROUP_TARGET_MISSING]:
    ".NET balancing group is missing its subtraction target",
  [ParserErrorCode.DOTNET_BALANCING_GROUP_TARGET_NAME_UNKNOWN]:
    ".NET balancing group target name does not exist",
  [ParserErrorCode.DOTNET_BALANCING_GROUP_TARGET_NUMBER_OUT_OF_RANGE]:
    ".NET balancing group target number is out of range",
  // PCRE2 scan substrings.
  [ParserErrorCode.PCRE2_SCAN_SUBSTRING_REFERENCE_NAME_UNKNOWN]:
    "PCRE2 scan-substring group name does not exist",
  [ParserErrorCode.PCRE2_SCAN_SUBSTRING_REFERENCE_NUMBER_OUT_OF_RANGE]:
    "PCRE2 scan-substring group number is out of range",
  [ParserErrorCode.PCRE2_SCAN_SUBSTRING_REFERENCE_CLOSING_PARENTHESIS_MISSING]:
    "PCRE2 scan-substring reference list is missing its closing parenthesis",
  // Quantifiers.
  [ParserErrorCode.QUANTIFIER_TARGET_MISSING]: "Quantifier has no token to repeat",
  [ParserErrorCode.QUANTIFIER_TARGET_INVALID]: "Quantifier cannot repeat an invalid token",
  [ParserErrorCode.QUANTIFIER_TARGET_NOT_QUANTIFIABLE]: "Preceding token cannot be quantified",
  [ParserErrorCode.QUANTIFIER_AFTER_GROUP_OPEN]: "Quantifier cannot follow an opening parenthesis",
  [ParserErrorCode.QUANTIFIER_RANGE_OUT_OF_ORDER]: "Quantifier minimum exceeds its maximum",
  [ParserErrorCode.QUANTIFIER_TOO_LARGE]: "Quantifier exceeds the supported limit",
  [ParserErrorCode.QUANTIFIER_CLOSING_BRACE_MISSING]: "Quantifier is missing its closing brace",
  // PCRE2 allows it up to a length.
  [ParserErrorCode.QUANTIFIER_LOOKBEHIND_VARIABLE_WIDTH]: (flavor) =>
    message(
      flavor === "pcre2"
        ? "Variable-length lookbehind exceeds the configured maximum length"
        : "Quantifier makes the containing lookbehind variable-width",
    ),
  [ParserErrorCode.JAVA_QUANTIFIER_LOOKBEHIND_UNBOUNDED]:
    "Java lookbehinds do not allow unbounded quantifiers",
  [ParserErrorCode.JAVA_QUANTIFIER_LOOKBEHIND_GROUP_INVALID]:
    "Java cannot quantify variable-width or multi-branch groups in lookbehinds",
  [ParserErrorCode.PCRE_QUANTIFIER_LOOKBEHIND_UNBOUNDED_ZERO_WIDTH]:
    "PCRE lookbehinds forbid unbounded quantifiers on zero-width tokens",
  [ParserErrorCode.PCRE_QUANTIFIER_LOOKBEHIND_ZERO_GROUP]:
    "PCRE lookbehinds forbid zero quantifiers on groups",
  [ParserErrorCode.POSIX_QUANTIFIER_INVALID]:
    "POSIX counted repeat is malformed or has an unmatched brace",
  // Character classes.
  [ParserErrorCode.CHAR_CLASS_CLOSING_BRACKET_MISSING]:
    "Character class is missing its closing bracket",
  [ParserErrorCode.CHAR_CLASS_RANGE_OUT_OF_ORDER]: "Character range start exceeds its end",
  [ParserErrorCode.POSIX_CLASS_OUTSIDE_CHAR_CLASS]:
    "POSIX class must appear inside a character class",
  [ParserErrorCode.POSIX_CLASS_UNKNOWN]: "POSIX character class is unknown",
  [ParserErrorCode.PCRE_CHAR_CLASS_RANGE_ESCAPED_LITERAL_UNSAFE]:
    "PCRE cannot safely use escaped literals as range endpoints",
  [ParserErrorCode.CHAR_CLASS_RANGE_ENDPOINT_INVALID]:
    "This regex flavor does not allow one of these character range endpoints",
  [ParserErrorCode.POSIX_WORD_BOUNDARY_CONTENT_INVALID]:
    "POSIX word boundary must be the only character class item",
  [ParserErrorCode.CHAR_CLASS_RANGE_SURROGATE_AMBIGUOUS]: "Surrogate range requires Unicode mode",
  [ParserErrorCode.CHAR_CLASS_INTERSECTION_MISPLACED]:
    "Character class intersection operator is misplaced",
  [ParserErrorCode.CHAR_CLASS_SUBTRACTION_MISPLACED]:
    "Character class subtraction operator is misplaced",
  [ParserErrorCode.CHAR_CLASS_SYMMETRIC_DIFFERENCE_MISPLACED]:
    "Character class symmetric difference operator is misplaced",
  [ParserErrorCode.CHAR_CLASS_TOKEN_NOT_ALLOWED]: "Token is not allowed in a character class",
  [ParserErrorCode.JAVA_CHAR_CLASS_RANGE_CLOSING_TOKEN_NOT_ALLOWED]:
    "Java character ranges cannot end at the closing bracket",
  [ParserErrorCode.JAVASCRIPT_Q_ESCAPE_TOKEN_NOT_ALLOWED]: message(
    "Token is not allowed inside {1}",
    syntaxContent("\\q{...}"),
  ),
  [ParserErrorCode.JAVASCRIPT_CHAR_CLASS_NEGATED_Q_STRING_NOT_ALLOWED]: message(
    "JavaScript {1} negated classes cannot contain string-valued {2} branches",
    syntaxContent("/v"),
    syntaxContent("\\q{...}"),
  ),
  [ParserErrorCode.JAVASCRIPT_Q_ESCAPE_CLOSING_BRACE_MISSING]:
    "JavaScript q escape is missing its closing brace",
  [ParserErrorCode.POSIX_CHAR_CLASS_ELEMENT_CLOSING_DELIMITER_MISSING]:
    "POSIX character class element is missing its closing delimiter",
  [ParserErrorCode.POSIX_CHAR_CLASS_ELEMENT_NAME_MISSING]:
    "POSIX character class element is missing its name",
  [ParserErrorCode.POSIX_CHAR_CLASS_RANGE_HYPHEN_MISPLACED]: message(
    "A literal hyphen cannot end this range in this position. Use {1} as the hyphen endpoint instead.",
    sample("[.-.]"),
  ),
  [ParserErrorCode.CHAR_CLASS_NESTING_TOO_DEEP]:
    "Character class nesting exceeds the supported limit of 250",
  // Escapes.
  [ParserErrorCode.ESCAPE_UNRECOGNIZED]: "Escape is not recognized by the selected flavor",
  [ParserErrorCode.ESCAPE_SUBSTITUTION_NOT_ALLOWED]: "Escape is not allowed in replacement strings",
  [ParserErrorCode.ESCAPE_TRAILING_BACKSLASH]: "Pattern cannot end with a backslash",
  [ParserErrorCode.ESCAPE_UNICODE_INVALID]: "Unicode escape is invalid",
  [ParserErrorCode.ESCAPE_HEX_VALUE_MISSING]: "Hex escape is missing a value",
  [ParserErrorCode.ESCAPE_HEX_VALUE_TOO_LARGE]: "Hex escape value is too large",
  [ParserErrorCode.ESCAPE_HEX_SURROGATE_NOT_ALLOWED]: "Escape value cannot be a UTF-16 surrogate",
  [ParserErrorCode.ESCAPE_OCTAL_VALUE_TOO_LARGE]: "Octal escape value is too large",
  [ParserErrorCode.ESCAPE_CONTROL_CHARACTER_INVALID]: "Control-character escape is invalid",
  [ParserErrorCode.ESCAPE_CLOSING_BRACE_MISSING]: "Escape is missing its closing brace",
  [ParserErrorCode.ESCAPE_CODE_POINT_MISSING]: "Escape is missing a character value",
  [ParserErrorCode.GOLANG_ESCAPE_BACKTICK_NOT_ALLOWED]: goBacktickMessage,
  [ParserErrorCode.GOLANG_ESCAPE_OCTAL_DIGIT_COUNT_INVALID]:
    "Go octal escapes require exactly three octal digits",
  [ParserErrorCode.GOLANG_ESCAPE_HEX_DIGIT_COUNT_INVALID]:
    "Go hexadecimal escapes require exactly two hexadecimal digits",
  [ParserErrorCode.JAVASCRIPT_ESCAPE_STRICT_MODE_NOT_ALLOWED]: message(
    "JavaScript strict mode forbids this escape; use {1} for group references",
    sample("$n"),
  ),
  [ParserErrorCode.JAVASCRIPT_ESCAPE_IDENTITY_INVALID]:
    "JavaScript Unicode mode requires a recognized escape",
  [ParserErrorCode.JAVASCRIPT_ESCAPE_CHAR_CLASS_K_NOT_ALLOWED]:
    "JavaScript character classes cannot use the k escape as a literal",
  [ParserErrorCode.JAVASCRIPT_ESCAPE_LEGACY_OCTAL_UNICODE_NOT_ALLOWED]:
    "JavaScript Unicode mode forbids legacy octal escapes",
  [ParserErrorCode.JAVA_ESCAPE_OCTAL_DIGITS_MISSING]:
    "Java octal escape requires a digit after the leading zero",
  // Unicode properties.
  [ParserErrorCode.UNICODE_PROPERTY_UNKNOWN]: "Unicode property or script is unknown",
  [ParserErrorCode.UNICODE_PROPERTY_NAME_MISSING]: "Unicode property escape is missing a name",
  [ParserErrorCode.UNICODE_PROPERTY_CLOSING_BRACE_MISSING]:
    "Unicode property escape is missing its closing brace",
  [ParserErrorCode.RUST_UNICODE_PROPERTY_UNAVAILABLE]:
    "This Unicode property is not available in Rust regex syntax",
  // Inline modifiers and flags.
  [ParserErrorCode.MODIFIER_HYPHEN_POSITION_INVALID]: "Inline modifier contains a misplaced hyphen",
  [ParserErrorCode.PYTHON_MODIFIER_POSITION_INVALID]:
    "Python global modifiers must appear at the start of the pattern",
  [ParserErrorCode.PYTHON_FLAG_ASCII_UNICODE_CONFLICT]: message(
    "Python flags {1} and {2} cannot be enabled together",
    flag("a"),
    flag("u"),
  ),
  [ParserErrorCode.PYTHON_FLAG_ASCII_UNICODE_REMOVAL_NOT_ALLOWED]: message(
    "Python flags {1} and {2} cannot be disabled",
    flag("a"),
    flag("u"),
  ),
  [ParserErrorCode.JAVA_MODIFIER_REMOVAL_NOT_ALLOWED]:
    "Java U flag cannot be disabled with an inline modifier",
  [ParserErrorCode.FLAG_DUPLICATE_DEFINITION]: "Flag is modified more than once in this definition",
  [ParserErrorCode.DOTNET_MODIFIER_CONDITIONAL_ROOT_NOT_ALLOWED]:
    ".NET engine bug forbids inline modifiers at a conditional root",
  [ParserErrorCode.MODIFIER_CLOSING_PARENTHESIS_MISSING]:
    "Inline modifier is missing its closing parenthesis",
  // Replacement strings.
  [ParserErrorCode.PCRE2_SUBSTITUTION_CONDITIONAL_NESTING_TOO_DEEP]:
    "PCRE2 replacement conditionals cannot exceed 10 nesting levels",
  [ParserErrorCode.PCRE2_TEXT_INSERTION_CAPTURE_GROUP_MISSING]:
    "PCRE2 last-group insertion requires a capturing group",
  [ParserErrorCode.PYTHON_SUBSTITUTION_REFERENCE_INCOMPLETE]:
    "Python replacement reference is missing a group name or number",
  [ParserErrorCode.PCRE2_SUBSTITUTION_PERL_NAMED_REFERENCE_UNSUPPORTED]: message(
    "PCRE2 named group insertion uses {1}, not Perl syntax {2}",
    // biome-ignore lint/suspicious/noTemplateCurlyInString: that is how a replacement names a group
    sample("${name}"),
    sample("$+{name}"),
  ),
  [ParserErrorCode.PCRE2_SUBSTITUTION_MARK_NAME_INVALID]: message(
    "PCRE2 mark insertion must use {1} or {2}",
    sample("$*MARK"),
    // biome-ignore lint/suspicious/noTemplateCurlyInString: that is how a replacement inserts a mark
    sample("${*MARK}"),
  ),
  // Tokens in general.
  [ParserErrorCode.TOKEN_SYNTAX_UNSUPPORTED]: "Token is not supported by this flavor or sievelab",
  // Names the problem and, where one exists, the means of escaping, but not the exact replacement
  // for the token, which isn't known here. Except for golang, explainDelimiter puts " — " and its
  // own advice behind this text, so each wording has to read well as the first half of such a line
  // and should not end with a full stop.
  [ParserErrorCode.TOKEN_DELIMITER_UNESCAPED]: (flavor) => {
    // Rust gets no means of escaping in this text, since a backslash hides no delimiter in its raw
    // strings. In a pattern, explainDelimiter completes it to "Token conflicts with the selected
    // delimiter — Change delimiter". For a replacement in Rust it returns its advice earlier and
    // never asks for this message.
    if (flavor === "rust") return message("Token conflicts with the selected delimiter");
    // The same message object as for the code GOLANG_ESCAPE_BACKTICK_NOT_ALLOWED. It already says
    // what to write, \x60, and that is why explainDelimiter returns it without adding anything. If
    // this case were dropped, Go would fall through to the last line and be told to use a
    // backslash, which hides no backtick in a raw string.
    if (flavor === "golang") return goBacktickMessage;
    // In .NET a quote inside a verbatim string is written twice, so the sign named here is two
    // quotes; the remaining flavours get a single backslash. This has to agree with
    // writeDelimiter, which supplies the second half of the line. For a/b in pcre2 with the
    // delimiter / the two make "Delimiter must be escaped with \ — Write \/ here". For a lone
    // quote in .NET both halves name the doubled quote.
    return message("Delimiter must be escaped with {1}", sample(flavor === "dotnet" ? '""' : "\\"));
  },
  [ParserErrorCode.TOKEN_NUMBER_TOO_LARGE]: "Number exceeds the supported limit",
  [ParserErrorCode.TOKEN_NULL_BYTE_NOT_ALLOWED]:
    "Null bytes terminate the pattern and are not allowed",
  [ParserErrorCode.TOKEN_SURROGATE_UNPAIRED]: "UTF-16 surrogate is unpaired",
  [ParserErrorCode.TOKEN_CHARACTER_NOT_ALLOWED]: "Character must be escaped in this context",
  [ParserErrorCode.TOKEN_SEQUENCE_NOT_ALLOWED]:
    "Character sequence must be escaped in this context",
  [ParserErrorCode.RUST_TOKEN_UNICODE_MODE_REQUIRED]:
    "Rust requires Unicode mode to prevent invalid UTF‑8 matches",
  [ParserErrorCode.DOTNET_TOKEN_NON_BACKTRACKING_NOT_ALLOWED]: message(
    "Construct is not supported with the {1} option",
    syntaxContent("NonBacktracking"),
  ),
  [ParserErrorCode.TOKEN_LOOKBEHIND_WIDTH_UNKNOWN]:
    "Token width cannot be determined in the containing lookbehind",
  [ParserErrorCode.JAVA_TOKEN_LOOKBEHIND_WIDTH_UNKNOWN]:
    "Java cannot determine the maximum width of this lookbehind token",
};

/** Says what an error of the parser means. */
export function getParserErrorMessage(
  code: ParserErrorCode,
  flavor: RegexFlavor,
): ExplanationMessage {
  // By its type the table has an entry for every code, so the compiler would take the result as
  // always defined. The wider annotation admits that a value outside the enum can arrive at run
  // time, and gives the check on the next line its sense.
  const entry: Entry | undefined = messages[code];
  // This check has to come first. An undefined entry is neither a string nor a function, so it
  // would pass through both tests below and be returned as if it were a message.
  if (entry === undefined) return unexpectedExplanationValue(code);
  // A bare key is wrapped without any values. An entry whose sentence contains a placeholder such
  // as {1} therefore must not be a plain string, as nothing would fill it; it needs message with
  // its arguments. GROUP_INCOMPLETE, for instance, simply becomes message("Group is incomplete").
  if (typeof entry === "string") return message(entry);
  // A function builds its message anew at each call: LOOKBEHIND_VARIABLE_WIDTH gives the sentence
  // about Java for java and "Lookbehind must have a fixed width" for python. A finished message is
  // handed out as the very object in the table, shared by all callers, so a caller must not alter
  // it. To add something, put it into a list with other content, as explainDelimiter does.
  return typeof entry === "function" ? entry(flavor) : entry;
}
