import { isLookaround, type TokenOf } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  detailContent,
  type ExplanationContent,
  emphasisContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";
import { unexpectedExplanationValue } from "../content/unexpected-value.ts";
import { describeFlag } from "../flags/describe-flag.ts";
import type { TokenExplanation } from "./explain-token.ts";

type GroupToken = TokenOf<"group">;

/** A heading and what the group does, for those where nothing else needs saying. */
const groupTexts: Partial<Record<GroupToken["kind"], [title: TextKey, text: TextKey]>> = {
  "define-structure": [
    "Definition Group",
    "Defines subroutines without participating in the match",
  ],
  "negative-lookbehind": [
    "Negative Lookbehind",
    "Text immediately before this position must not match the enclosed pattern",
  ],
  "positive-lookbehind": [
    "Positive Lookbehind",
    "Text immediately before this position must match the enclosed pattern",
  ],
  "negative-lookahead": ["Negative Lookahead", "Text ahead must not match the enclosed pattern"],
  "positive-lookahead": ["Positive Lookahead", "Text ahead must match the enclosed pattern"],
  "non-atomic-positive-lookahead": [
    "Non-Atomic Positive Lookahead",
    "Text ahead must match the enclosed pattern, but the engine may backtrack into it",
  ],
  "non-atomic-positive-lookbehind": [
    "Non-Atomic Positive Lookbehind",
    "Text immediately before this position must match the enclosed pattern, but the engine may backtrack into it",
  ],
  "branch-reset": [
    "Branch Reset Group",
    "Capturing groups in each alternative reuse the same group numbers",
  ],
  atomic: [
    "Atomic Group",
    "Prevents the engine from backtracking into the group after it has matched",
  ],
  "script-run": ["Script Run", "Matches a sequence of characters from the same Unicode script"],
  "atomic-script-run": [
    "Atomic Script Run",
    "Matches a sequence of characters from the same Unicode script, then prevents the engine from backtracking into the group",
  ],
};

export function explainGroup(token: GroupToken, full: boolean): TokenExplanation {
  const { kind } = token;
  const texts = groupTexts[kind];
  if (texts) {
    const isIdle = isLookaround(token) && token.quantifier?.from === 0;
    const text: TextKey = isIdle
      ? "Requires nothing, because it may be repeated zero times"
      : texts[1];
    return titled(message(texts[0]), message(text), full);
  }
  switch (kind) {
    case "capturing":
      return { explanation: message("Group {1}", token.groupNumber) };
    case "named-capturing":
      return { explanation: message("Group {1}", syntaxContent(token.subpattern)) };
    case "non-capturing":
      return { explanation: message("Non-Capturing Group") };
    case "modifier":
      return explainModifier(token);
    case "version-checker":
      return titled(
        message("PCRE Version Condition"),
        message("Checks for PCRE version {1}", describeVersion(token)),
        full,
      );
    case "conditional": {
      const condition = describeCondition(token);
      if (!full) return { explanation: condition };
      return {
        explanation: message("Condition"),
        details: [emphasisContent(condition, "muted")],
      };
    }
    case "named-balancing":
      return titled(
        message("Balancing Group {1}", syntaxContent(token.subpattern)),
        message(
          "Removes the most recent capture from group {1}, captures the text between that capture and the current position in group {2}, then matches the contained expression",
          syntaxContent(token.balancedSubpattern),
          syntaxContent(token.subpattern),
        ),
        full,
      );
    case "balancing":
      return titled(
        message("Balancing Group"),
        message(
          "Removes the most recent capture from group {1}, then matches the contained expression",
          syntaxContent(token.balancedSubpattern),
        ),
        full,
      );
    case "subst-conditional":
      return titled(
        message("Conditional Replacement"),
        message(
          token.hasImplicitElseBranch
            ? "Inserts group {1} if it matched; otherwise uses the fallback below"
            : "Uses the first replacement if group {1} matched; otherwise uses the second",
          syntaxContent(token.reference),
        ),
        full,
      );
    case "scan-substring": {
      const references = token.references ?? [];
      return titled(
        message("Captured-Text Scan"),
        message(
          "Tests the substrings captured by {1} {2} against the enclosed pattern",
          message(references.length === 1 ? "group" : "groups"),
          listReferences(references),
        ),
        full,
      );
    }
    default:
      throw new Error(`Unable to explain group type '${kind}', raw string: '${token.string}'`);
  }
}

/** In full a title that tells on hovering what the group does. */
function titled(
  title: ExplanationContent,
  text: ExplanationContent,
  full: boolean,
): TokenExplanation {
  return { explanation: full ? detailContent(title, text) : text };
}

/** An exact version, or one with all those after or before it. */
function describeVersion({ string, version }: GroupToken): ExplanationContent {
  if (string.includes(">")) return message("{1} or later", version);
  return string.includes("<") ? message("{1} or earlier", version) : version;
}

function describeCondition(token: GroupToken): ExplanationContent {
  const reference = syntaxContent(token.reference);
  switch (token.conditionType) {
    case "lookaround":
      return message("Uses the first branch if the lookaround matches");
    case "backreference":
      return message("Uses the first branch if group {1} matched", reference);
    case "subroutine":
      return token.referenceType === "pattern"
        ? message("Uses the first branch during a recursive call")
        : message("Uses the first branch while subpattern {1} runs recursively", reference);
    default:
      return unexpectedExplanationValue(token);
  }
}

/** References after one another, "and" before the last. */
function listReferences(references: readonly (number | string)[]): ExplanationContent {
  const last = references.length - 1;
  return references.map((reference, index) => [
    index === 0 ? null : index < last ? ", " : [" ", message("and"), " "],
    syntaxContent(reference),
  ]);
}

/** Explains `(?i)` and its like, which reach to the end of the group around them. */
function explainInlineModifier(token: TokenOf<"inline-modifier">): ExplanationContent {
  const flags = listEffectiveFlags(token);
  const isInGroup = token.parent?.parent !== undefined;
  if (!flags) {
    return isInGroup
      ? message("switches all flags off for the remainder of the group")
      : message("switches all flags off for the remainder of the pattern");
  }
  return isInGroup
    ? message("applies the following effective flags to the remainder of the group: {1}", flags)
    : message("applies the following effective flags to the remainder of the pattern: {1}", flags);
}

type ModifierToken = GroupToken | TokenOf<"inline-modifier">;

/** Explains what changes the flags; the details are the changes. */
export function explainModifier(token: ModifierToken): TokenExplanation {
  const { stateData, onFlags = [], offFlags = [] } = token;
  const { flavor } = stateData.env;
  return {
    explanation:
      token.type === "inline-modifier" ? explainInlineModifier(token) : explainModifierGroup(token),
    details: [
      ...onFlags.map((flag) => describeFlag(flag, flavor)),
      ...offFlags.map((flag) => describeFlag(flag, flavor, true)),
    ],
  };
}

function explainModifierGroup(token: GroupToken): ExplanationContent {
  const flags = listEffectiveFlags(token);
  return flags ? message("Group with flags {1}", flags) : message("Group without flags");
}

/** The flags that hold from a token on; null without any. */
function listEffectiveFlags({ stateData }: ModifierToken): ExplanationContent {
  const flags = stateData.flags.after.filter(
    // "g" is about the whole search, and "xx" says all that "x" says.
    (flag, _index, all) => flag !== "g" && !(flag === "x" && all.includes("xx")),
  );
  const separator = flags.some(({ length }) => length > 1) ? " " : "";
  return flags.length > 0 ? syntaxContent(flags.join(separator)) : null;
}
