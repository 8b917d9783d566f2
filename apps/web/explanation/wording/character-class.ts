/*
 * Words character classes, the sets nested in them and the operators between sets.
 * explainCharClass deals with closing brackets, empty classes and nested sets first; what remains
 * is described as a match from or outside the class. The wording turns on whether the class can
 * match strings, whether it has operators, and whether "^" applies before those operators. In full
 * mode the texts lead into a list below them, and otherwise they stand alone.
 */
import type { TokenOf } from "@sievelab/regex-parser";
import type { TextKey } from "@sievelab/translations";
import {
  detailContent,
  type ExplanationContent,
  emphasisContent,
  messageContent as message,
} from "../content/explanation-content.ts";
import type { TokenExplanation } from "./explain-token.ts";
import { describeRepetitionRange } from "./repetition.ts";

type CharClassToken = TokenOf<"char-class">;

/** Whether a class can match more than one character at once. */
export const hasStrings = ({ taint }: CharClassToken): boolean => taint.has("string-member");

/**
 * A missing set of modifiers and an empty one both count as having no operators.
 */
const hasOperators = ({ classModifiers }: CharClassToken): boolean =>
  classModifiers !== undefined && classModifiers.size > 0;

/** Whether "^" turns round what the class begins with, and not the result of its operators. */
const negatesFirst = ({ negated, stateData }: CharClassToken): boolean =>
  negated === true && stateData.env.flavor === "dotnet";

/** Names the characters of a class; in full they are listed beneath. */
export function describeClassSource(token: CharClassToken, full: boolean): ExplanationContent {
  if (!full) return message("this character class");
  // "The resulting set" would be wrong where "^" turns round only the first part, so a negated
  // .NET class keeps the simple words even with operators.
  if (!hasOperators(token) || negatesFirst(token)) return message("the set below:");
  return detailContent(
    message("the resulting set below:"),
    message(
      "The first item defines the initial set. Each modifier then changes it from left to right.",
    ),
  );
}

export function explainCharClass(token: CharClassToken, full: boolean): TokenExplanation {
  const { kind, negated = false, quantifier } = token;
  // The closing bracket shares the type of the class it ends, so a caller must sort it out
  // beforehand.
  if (kind === "right-bracket") throw new Error("Should not explain right bracket of char class");
  // Tested before the depth, so an empty class gets the same words inside another class as
  // outside.
  if (kind === "empty") return { explanation: describeEmptyClass(token, full) };
  // A class within another one only adds to or changes its members, so it is worded as a set and
  // not as a match.
  if (token.stateData.context.charClassDepth > 0) {
    if (!full) return { explanation: nameNestedClass(token) };
    return {
      explanation: message(negated ? "Negated Set" : "Set"),
      continuation: describeNestedContents(token),
    };
  }
  const match = describeClassMatch(token, full);
  if (!full) return { explanation: match };
  const heading = message(negated ? "Negated Character Class" : "Character Class");
  // The match text always speaks of exactly one repetition, which would contradict a quantifier
  // such as "{2,3}", so a quantified class gets only its heading.
  if (quantifier) return { explanation: heading };
  // With operators the match text follows the heading as a continuation; without them it is
  // attached to the heading as its detail.
  return hasOperators(token)
    ? { explanation: heading, continuation: match }
    : { explanation: detailContent(heading, match) };
}

function describeClassMatch(token: CharClassToken, full: boolean): ExplanationContent {
  // Negation changes "from" to "outside" and leaves the name of the class alone. The count is
  // given in items when the class has strings, since one match may then be longer than a
  // character.
  return message(
    token.negated ? "Matches {1} outside {2}" : "Matches {1} from {2}",
    describeRepetitionRange(1, 1, hasStrings(token) ? "items" : "characters"),
    describeClassSource(token, full),
  );
}

/** Brackets with nothing in them, which only JavaScript has. */
function describeEmptyClass({ negated }: CharClassToken, full: boolean): ExplanationContent {
  // With nothing to leave out, the negated form takes every character, line ends included.
  if (negated) return message("any character, including newline");
  const nothing = emphasisContent(message("nothing"), "italic");
  const advice = message("This construct literally matches nothing and should be removed");
  return message(
    "empty character class — {1}",
    full ? detailContent(nothing, advice, true) : nothing,
  );
}

function nameNestedClass(token: CharClassToken): ExplanationContent {
  if (hasStrings(token)) {
    return message(
      token.negated ? "a negated character or string set" : "a character or string set",
    );
  }
  return message(token.negated ? "a negated character set" : "a character set");
}

function describeNestedContents(token: CharClassToken): ExplanationContent {
  // Operators are tested before strings, so a class with both is described by its operations. A
  // negated .NET class skips this, because its "^" does not apply to their result.
  if (hasOperators(token) && !negatesFirst(token)) {
    return message(
      token.negated
        ? "contains everything outside the result of the operations below:"
        : "built from the operations below:",
    );
  }
  if (hasStrings(token)) {
    return message(
      token.negated
        ? "contains all characters and strings except those below:"
        : "contains the characters and strings below:",
    );
  }
  return message(
    token.negated
      ? "contains all characters except those below:"
      : "contains the characters below:",
  );
}

const operatorTexts: Record<
  TokenOf<"char-class-modifier">["kind"],
  { brief: TextKey; full: TextKey }
> = {
  intersection: {
    brief: "keeps only members found in both the left and right sets",
    full: "keep only members also present in the set below",
  },
  subtraction: {
    brief: "removes members in the right set from the left set",
    full: "remove the members in the set below",
  },
  "symmetric-difference": {
    brief: "keeps members in either the left or right set, but not both",
    full: "keep members in either the current set or the set below, but not both",
  },
};

export function explainClassOperator(
  { kind, parent }: TokenOf<"char-class-modifier">,
  full: boolean,
): ExplanationContent {
  // In .NET, "[^a-z-[0-9]]" starts from what lies outside a-z and then loses 0-9 as well, so the
  // next set is one more thing to leave out. The brief texts speak of left and right sets and need
  // no such case.
  if (full && parent?.type === "char-class" && negatesFirst(parent)) {
    return message("also leave out the members in the set below");
  }
  return message(operatorTexts[kind][full ? "full" : "brief"]);
}
