/*
 * Builds the issues and warnings that a conversion reports. Each builder ends in createIssue, with
 * a text from message, which pairs a translation key with the values for its placeholders.
 * Warnings with a fixed sentence and no builder of their own are looked up in a table by their
 * code. Issues and warnings share one shape, so the list that a caller puts them in decides how
 * they count toward the status, not the builder.
 */
import type { Span, Token } from "@sievelab/regex-parser";
import { deferMessage, type TextKey } from "@sievelab/translations";
import type {
  CodeValue,
  ConversionIssue,
  ConversionMessage,
  IssueCode,
  WarningCode,
} from "./records.ts";

/** A piece of pattern inside a message. */
export function code(content: string, token?: Token): CodeValue {
  // Spreading undefined adds nothing, so without a token the key is absent instead of being there
  // with the value undefined.
  return { type: "syntax", content, kind: "code", ...(token && { token }) };
}

/**
 * Values fill the placeholders by their place, counted from one: the first value stands for {1}.
 */
export function message(template: TextKey, ...values: CodeValue[]): ConversionMessage {
  return deferMessage(template, ...values);
}

/** The warnings that are one sentence, always the same. */
type PlainWarning = Exclude<
  WarningCode,
  | "anchor-approximation"
  | "capture-name-semantics"
  | "tool-syntax-unsupported"
  | "unicode-shorthand-semantics"
  | "young-syntax"
>;

/**
 * The Record type demands a sentence for each plain code, so a new WarningCode does not compile
 * until it gets an entry here or joins the exclusions above.
 */
const warnings: Record<PlainWarning, TextKey> = {
  "restricted-caseless-semantics":
    "The target approximates PCRE2 restricted caseless mode with its standard 'i' mode.",
  "posix-disambiguation-semantics":
    "POSIX leftmost-longest selection can differ from ordered backtracking engines.",
  "case-folding-semantics": "Case-insensitive Unicode folding can differ between regex engines.",
  "anchor-newline-semantics":
    "Line anchors can recognize different newline characters in the target flavor.",
  "anchor-final-newline-semantics":
    "A line-start anchor may match differently after a final newline in the target flavor.",
  "word-boundary-semantics":
    "Word boundaries are kept, but the target can recognize a different set of word characters.",
  "dot-newline-semantics":
    "The dot is kept, but the target can exclude different newline characters.",
  "whitespace-shorthand-semantics":
    "Whitespace shorthands are kept, but the target can recognize different whitespace characters.",
  "duplicate-capture-semantics":
    "Repeated capture names can select different captures across engines. Backreferences and replacements can use different values.",
  "capture-numbering-semantics":
    "The target adds captures for grouping. References and replacements use the new group numbers, but the capture list changes.",
  "unmatched-backreference-semantics":
    "JavaScript and other engines can differ when a backreference points to an unmatched capture.",
  "tool-line-semantics":
    "The target's own engine sees line breaks here, but grep, sed and awk read one line at a time.",
  "mark-reporting-semantics":
    "The target flavor cannot report MARK names. Independent marks were removed.",
};

/**
 * The position is left out for a warning about the whole pattern, as judgePattern does.
 */
export function warning(warningCode: PlainWarning, position?: Span): ConversionIssue {
  return createIssue(warningCode, message(warnings[warningCode]), position);
}

export function createIssue(
  issueCode: IssueCode | WarningCode,
  text: ConversionMessage,
  position?: Span,
): ConversionIssue {
  return { code: issueCode, message: text, ...(position && { position }) };
}

/** Says that the target has nothing for a token. */
export function unsupportedIssue(token: Token, text = token.string): ConversionIssue {
  // A caller can have another text quoted than the token's own, but the position stays that of the
  // whole token.
  return createIssue(
    "target-syntax-unsupported",
    message("No conversion is available for {1} in the target flavor.", code(text, token)),
    token.position,
  );
}

/** Says that a token is read alike but can match differently. */
export function mismatchIssue(token: Token): ConversionIssue {
  // judgePattern hands this function straight to map, which also passes an index and the array, so
  // an optional second parameter added here would receive the index. The results go into its
  // warnings and make the conversion approximate. Among the issues, the same code would make it
  // "incompatible".
  return createIssue(
    "semantic-mismatch",
    message(
      "The converted form of {1} can match differently. Compare the results before using it.",
      code(token.string, token),
    ),
    token.position,
  );
}

/** Says that a token has no form that grep, sed and awk read too. */
export function unreadWarning(token: Token): ConversionIssue {
  // As a warning, this does not change the status by itself: getStatus looks at the issues and at
  // isApproximate, not at the list of warnings.
  return createIssue(
    "tool-syntax-unsupported",
    message(
      "The target's own engine reads {1}, but not all of grep, sed and awk do.",
      code(token.string, token),
    ),
    token.position,
  );
}

/** Says that a token has no form that older releases read too. */
export function youngWarning(token: Token): ConversionIssue {
  return createIssue(
    "young-syntax",
    message(
      "{1} is new in the target flavor. Releases of the last years refuse it.",
      code(token.string, token),
    ),
    token.position,
  );
}

/** Says that a class is kept by its name. */
export function namedClassWarning(position: Span): ConversionIssue {
  // The sentence quotes nothing from the pattern, so a span is enough and no token is needed.
  return createIssue(
    "unicode-shorthand-semantics",
    message("The target keeps the class name, but can recognize a different set of characters."),
    position,
  );
}
