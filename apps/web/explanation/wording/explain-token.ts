import type { Token, TokenOf } from "@sievelab/regex-parser";
import {
  type ExplanationContent,
  messageContent as message,
  syntaxContent,
} from "../content/explanation-content.ts";
import { unexpectedExplanationValue } from "../content/unexpected-value.ts";
import type { ExplanationToken } from "../pattern/token-tree.ts";
import { explainAlternator } from "./alternatives.ts";
import { explainMeta, explainPosixWordBoundary } from "./assertions.ts";
import { explainCharClass, explainClassOperator } from "./character-class.ts";
import { explainToGnuUser } from "./gnu-tools.ts";
import { explainGroup, explainModifier } from "./groups.ts";
import { explainRange, explainText, explainTextEscape } from "./literals.ts";
import { explainPosixClass } from "./posix-classes.ts";
import { explainMultiplier, explainQuantifier } from "./repetition.ts";
import { explainCaseModifier, explainInsertion } from "./replacements.ts";
import { explainUnicodeProperty } from "./unicode-properties.ts";
import { explainVerb } from "./verbs.ts";

export interface ExplainOptions {
  /** "brief" is one short phrase, for a token alone; "full" goes with the explanation of the rest. */
  mode: "brief" | "full";
  /** How many alternatives the pattern has. */
  patternAlternatives: number;
}

/** What there is to say about a token. */
export interface TokenExplanation {
  /** Null when it needs no words of its own. */
  explanation: ExplanationContent;
  /** What comes next, such as the heading of what stands beneath. */
  continuation?: ExplanationContent;
  /** Further lines. */
  details?: ExplanationContent[];
}

/** What the wording reads of a part of the tree; a token alone has no children. */
export type ExplainedToken = Pick<ExplanationToken, "token" | "value" | "children">;

/** Puts a token into words. */
export function explainToken(node: ExplainedToken, options: ExplainOptions): TokenExplanation {
  const { token } = node;
  const full = options.mode === "full";
  switch (token.type) {
    case "alternator":
      return explainAlternator(token, options);
    case "char-class":
      return explainCharClass(token, full);
    case "group":
      return explainGroup(token, full);
    case "inline-modifier":
      return explainModifier(token);
    default: {
      const remark = full ? explainToGnuUser(token) : undefined;
      return { explanation: describeToken(token, node, full), details: remark && [remark] };
    }
  }
}

type SimpleToken = Exclude<
  Token,
  { type: "alternator" | "char-class" | "group" | "inline-modifier" }
>;

/** Those of which one sentence says all. */
function describeToken(
  token: SimpleToken,
  { value, children }: ExplainedToken,
  full: boolean,
): ExplanationContent {
  switch (token.type) {
    case "text":
      return explainText(token, value, full);
    case "text-escape":
      return explainTextEscape(token);
    case "character-range":
      return explainRange(token);
    case "char-class-modifier":
      return explainClassOperator(token, full);
    case "js-char-class-quote":
      return message(full ? "Multi-character string literals" : "multi-character string literals");
    case "meta":
      return explainMeta(token, full);
    case "posix-word-boundary":
      return explainPosixWordBoundary(token, full);
    case "unicode-property":
      return explainUnicodeProperty(token, full);
    case "posix-class":
      return explainPosixClass(token);
    case "quantifier":
      return full && children.length > 0
        ? message("Repeated Quantifier Chain")
        : explainQuantifier(token, full);
    case "quantifier-multiplier":
      return explainMultiplier(token, full);
    case "subroutine":
      return explainSubroutine(token);
    case "backreference":
      return explainBackreference(token);
    case "comment":
      return full
        ? { type: "comment", label: message("Comment:"), text: token.comment.trim() }
        : message("Inline comment, discarded by the engine when matching the regex");
    case "verb":
      return explainVerb(token, full);
    case "callout":
      return token.number === undefined
        ? message("triggers a debugger event")
        : message("triggers a debugger event tagged with number {1}", syntaxContent(token.number));
    case "case-modifier":
      return explainCaseModifier(token);
    case "text-insertion":
      return explainInsertion(token);
    case "quantifier-modifier":
      throw new Error("Should not explain quantifier modifiers");
    case "error-token":
      throw new Error("Cannot explain an error token as a valid token");
    default:
      return unexpectedExplanationValue(token);
  }
}

function explainSubroutine({
  kind,
  reference,
  returnedReferences,
}: TokenOf<"subroutine">): ExplanationContent {
  const call =
    kind === "pattern"
      ? message("recurses into the entire pattern")
      : message("calls group {1} as a subroutine", syntaxContent(reference));
  if (returnedReferences.length === 0) return call;
  return message(
    "{1}, retaining captures for {2} {3} when the call returns",
    call,
    message(returnedReferences.length === 1 ? "group" : "groups"),
    syntaxContent(returnedReferences.join(", ")),
  );
}

function explainBackreference({
  reference,
  referencedToken,
  stateData,
}: TokenOf<"backreference">): ExplanationContent {
  // The group's own line has its name too, and not the number.
  const group = syntaxContent(referencedToken?.subpattern ?? reference);
  return stateData.env.mode === "substitution"
    ? message("inserts the text saved by group {1}", group)
    : message("the text saved by group {1}", group);
}
