/*
 * Explains an alternator token, as the heading of its branch in full mode and as a separator
 * otherwise. The parent decides the wording: branches of a conditional are named by the outcome of
 * the condition, others are numbered. An alternative without tokens also gets a continuation,
 * which in full mode can warn that it hides the ones after it.
 */
import type { Token, TokenOf } from "@sievelab/regex-parser";
import { deferOrdinal } from "@sievelab/translations";
import {
  detailContent,
  type ExplanationContent,
  emphasisContent,
  messageContent as message,
} from "../content/explanation-content.ts";
import type { ExplainOptions, TokenExplanation } from "./explain-token.ts";

type AlternatorToken = TokenOf<"alternator">;

/** Explains one of several alternatives; a lone one needs no words. */
export function explainAlternator(
  token: AlternatorToken,
  options: ExplainOptions,
): TokenExplanation {
  const full = options.mode === "full";
  const count = countAlternatives(token, options);
  const continuation = describeEmptyAlternative(token, count, full);
  if (isConditional(token.parent)) {
    return {
      explanation: full
        ? nameBranch(token)
        : message("separates the matching and fallback branches of the conditional"),
      continuation,
    };
  }
  // Only an exact 1 is silent; an unknown count still gets words. The conditional check comes
  // first, so a lone branch of a conditional is still named.
  if (count === 1) return { explanation: null };
  const takesLongest = token.stateData.env.flavor === "posix_ere";
  return {
    explanation: full
      ? message("{1} Alternative", deferOrdinal(token.alternativeNumber + 1))
      : message(
          takesLongest
            ? "separates alternative branches, of which the longest match is taken"
            : "separates alternative branches, which are tried from left to right",
        ),
    continuation,
  };
}

/** How many alternatives stand side by side. */
function countAlternatives(
  { parent }: AlternatorToken,
  { patternAlternatives }: ExplainOptions,
): number | undefined {
  // Without a parent the alternator belongs to the pattern itself, whose count comes with the
  // options.
  if (!parent) return patternAlternatives;
  return "alternatives" in parent ? parent.alternatives : undefined;
}

/** Whether the first alternative is taken when a condition holds, and the second when not. */
function isConditional(parent: Token | undefined): boolean {
  return (
    parent?.kind === "conditional" ||
    parent?.kind === "version-checker" ||
    parent?.kind === "subst-conditional"
  );
}

function nameBranch({ alternativeNumber }: AlternatorToken): ExplanationContent {
  // Numbers count from 0, so 0 is the branch for a condition that holds, and any other number
  // reads as "Otherwise".
  return alternativeNumber === 0
    ? message(
        "If the condition is {1}, match this branch:",
        emphasisContent(message("true"), "success"),
      )
    : message("{1}, match this branch:", emphasisContent(message("Otherwise"), "failure"));
}

/** Says what an alternative without tokens does, and what it does to those after it. */
function describeEmptyAlternative(
  token: AlternatorToken,
  count: number | undefined,
  full: boolean,
): ExplanationContent {
  // An alternative with no children passes too, since every is true for an empty list.
  const isEmpty = token.children.every(
    ({ type, ignoreToken }) => type === "comment" || ignoreToken,
  );
  if (!isEmpty) return null;
  const text = message("matches an empty string");
  // With a count of 3, numbers 0 and 1 are below 2 and can hide later ones, but the last, 2,
  // cannot. An unknown count becomes 0, and no number is below -1, so there is no warning.
  const hidesLater =
    token.alternativeNumber < (count ?? 0) - 1 &&
    !isConditional(token.parent) &&
    token.parent?.type !== "js-char-class-quote" &&
    // The longest match counts there, not the first.
    token.stateData.env.flavor !== "posix_ere";
  if (!full || !hidesLater) return text;
  return detailContent(
    text,
    message(
      "Warning: This empty alternative is tried before later alternatives. If the rest of the pattern succeeds, the later alternatives are not tried.",
    ),
    true,
  );
}
