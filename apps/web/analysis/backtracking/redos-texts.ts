/*
 * Holds the English text keys that explain an analysis result, in tables keyed by the schema's own
 * types, and builds one spoken sentence from them. The tables keep untranslated keys, so whoever
 * shows an entry has to pass it through t first. Only describeRedosSummary translates by itself:
 * it takes the worst severity and its confidence from summarizeRedosFindings, picks a sentence and
 * adds a remark when the analysis is incomplete. A new severity, kind or warning reason in the
 * schema fails the type check here until it has its text.
 */
import type { RedosAnalysisResult, RedosFinding, RedosFindingKind } from "@sievelab/schemas";
import { type TextKey, t } from "@sievelab/translations";
import { summarizeRedosFindings } from "./redos-summary.ts";

/**
 * Complexity is a field of its own beside severity, and the summary sentence below does not read
 * it.
 */
export const redosComplexityLabels: Record<RedosFinding["complexity"], TextKey> = {
  exponential: "Exponential",
  polynomial: "Polynomial",
  unknown: "Unknown",
};

/**
 * Also names the confidence in describeRedosSummary, which works because the summary's confidence
 * is either high or low, and both are keys here.
 */
export const redosLevelLabels: Record<RedosFinding["severity"], TextKey> = {
  high: "High",
  medium: "Medium",
  low: "Low",
  unknown: "Unknown",
};

/**
 * The example holds plain strings, not text keys, because patterns are not translated. Its order
 * carries meaning: the risky pattern comes first. Backslashes are doubled in the entries, since
 * these are ordinary string literals: "\\w+" stands for the pattern \w+.
 */
interface RedosFindingGuide {
  /**
   * Tells how the engine comes to retry, and how the work grows from it.
   */
  description: TextKey;
  /** A pattern with the fault, and one without it. */
  example: readonly [risky: string, safer: string];
  /**
   * Advice in general terms, which may offer several ways out; the second pattern of the example
   * shows just one of them.
   */
  fix: TextKey;
  /** What the fix can break. */
  caution?: TextKey;
}

/**
 * Shared by the guides whose fix offers atomic groups or possessive quantifiers without a
 * condition. The guide for counted repeats offers them too, but names the condition within its
 * fix. An example of the danger: a+a matches "aa" because a+ gives one character back, while a++a
 * can never match.
 */
const KEEPS_CHARACTERS: TextKey =
  "Atomic groups and possessive quantifiers never give characters back. Check that the pattern still matches what it should.";

/** What is wrong with each kind of finding, and what to do about it. */
export const redosFindingGuides: Record<RedosFindingKind, RedosFindingGuide> = {
  "repetition-ambiguity": {
    description:
      "A repeated expression can consume the same text with different iteration boundaries. When something later fails, the engine retries many combinations of those divisions; an unbounded outer repeat can make that growth exponential.",
    example: ["(?:a+)+X", "a+X"],
    fix: "Collapse nested or overlapping quantifiers into one, make each iteration unambiguous, or use an atomic group or possessive quantifier where supported.",
    caution: KEEPS_CHARACTERS,
  },
  "ambiguous-repeated-alternation": {
    description:
      "Two branches inside a repeated alternation can consume the same text. When something later fails, the engine retries both the branch choices and the iteration boundaries; an unbounded repeat can make that growth exponential.",
    example: ["(?:a|aa)+X", "a+X"],
    fix: "Make the branches mutually exclusive, or factor out the shared part so only one branch can match any given input.",
  },
  "adjacent-repetition-overlap": {
    description:
      "Two neighboring repeats can consume the same characters, so their boundary can move across the input. When something later fails, the engine retries every split, producing quadratic backtracking.",
    example: ["a*a*X", "a*X"],
    fix: "Merge the two repeats into a single quantifier, or make the two sides match different character sets so the boundary between them is fixed.",
  },
  "bounded-suffix-retry": {
    description:
      "A counted repeat with a large range overlaps what follows it. When the suffix rejects, the engine retries many permitted repeat counts. The work is bounded, but the configured range can still make it expensive.",
    example: ["a{0,1000}a{1000}X", "a{1000,2000}X"],
    fix: "Reduce the count range, make the boundary unambiguous, or make the counted repeat possessive or atomic where supported and where giving characters back isn't required.",
  },
  "end-search-retry": {
    description:
      "An unanchored repeat gives back characters to retry a later required suffix or zero-width condition, then the engine repeats that work from each possible search start. Those two retry dimensions produce quadratic backtracking.",
    example: ["a+(?=b)", "(?<!a)a+(?=b)"],
    fix: "Pin the match to a single start position with ^ or an equivalent left boundary guard. If the pattern must search inside larger text, make sure the tail check can succeed after only a small amount of backtracking, or rewrite the expression so the failing condition is not tested after a long retryable run.",
  },
  "nested-search-retry": {
    description:
      "Multiple flexible search sections can choose combinations of candidate positions for later required parts. When a later requirement fails, the engine retries those earlier choices, producing polynomial backtracking.",
    example: ["^.*a.*bX", "^[^a\\n]*a.*bX"],
    fix: "Give each search section a stopping character it cannot consume, or anchor the pattern so fewer candidate positions are possible.",
  },
  "composite-search-retry": {
    description:
      "A repeated section has an internal retry choice, and the whole pattern can also start at many positions. When a later requirement fails, the engine retries both dimensions, producing compounded backtracking.",
    example: ["(?:\\w+\\s+)+X", "^(?:\\w+\\s+)+X"],
    fix: "Pin the search with ^ or another left-boundary guard, make the repeated section and tail mutually exclusive, or make the repeated consumption atomic or possessive where the engine supports it.",
    caution: KEEPS_CHARACTERS,
  },
  "backreference-replay-ambiguity": {
    description:
      "A variable-length capture is replayed from many retry positions, or its backreference is itself repeated. Each retry compares the captured text again, so the total work grows polynomially with the input.",
    example: ["^(\\w+)=.*\\1X$", "^(\\w+)=[^;]*;\\1X$"],
    fix: "Make the capture fixed length, remove or bound the flexible scan before the backreference, or avoid repeating the backreference. A delimiter the scan cannot consume can make the replay position unambiguous.",
  },
};

/**
 * Derived from the result type, so that the table below must have an entry for each reason the
 * schema allows, and can have no other.
 */
type WarningReason = RedosAnalysisResult["warnings"][number]["reason"];

/** Why a result may not be all there is. */
export const redosWarningTexts: Record<WarningReason, { name: TextKey; explanation: TextKey }> = {
  "budget-exhausted": {
    name: "search budget exhausted",
    explanation:
      "The analyzer reached an internal limit before it could finish one proof search. Some findings may be missing.",
  },
  "unsupported-model": {
    name: "unsupported model",
    explanation:
      "Some regex behavior is outside the static model. Findings are still shown, but missing findings are not a complete safety proof.",
  },
  "minimum-severity": {
    name: "Minimum severity",
    explanation: "Less severe findings were left out.",
  },
};

/**
 * Chosen by severity alone. {1} takes the translated confidence; the sentence for unknown has no
 * such place, so the confidence is not told there. None ends in a full stop, because
 * describeRedosSummary may put the sentence in front of another one, and that text brings the stop
 * itself.
 */
const summaryTexts: Record<RedosFinding["severity"], TextKey> = {
  high: "{1}-confidence exponential backtracking pattern found",
  medium: "{1}-confidence polynomial backtracking pattern found",
  low: "{1}-confidence low-severity backtracking pattern found",
  unknown: "Potential ReDoS pattern found, but complexity is uncertain",
};

/** One sentence for those who cannot see the icon. */
export function describeRedosSummary({ status, findings }: RedosAnalysisResult): string {
  // Null means that there are no findings, which is not yet a clean result: the analysis may have
  // stopped early.
  const summary = summarizeRedosFindings(findings);
  if (!summary) {
    // An incomplete analysis must not sound like a complete one that found nothing, so it gets a
    // sentence of its own.
    return status === "incomplete"
      ? t("No ReDoS pattern detected, but analysis warnings were reported.")
      : t("No ReDoS pattern detected");
  }
  // The confidence is translated before it is put into the sentence. A medium summary with high
  // confidence reads in English "High-confidence polynomial backtracking pattern found".
  const text = t(summaryTexts[summary.severity], t(redosLevelLabels[summary.confidence]));
  // The finished sentence becomes {1} of the longer one, so the example above would go on with ".
  // Analysis warnings were reported".
  return status === "incomplete" ? t("{1}. Analysis warnings were reported", text) : text;
}
