import type { Token, TokenOf } from "@sievelab/regex-parser";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import type { TargetRegion } from "../graph/target-regions.ts";
import { message, warning } from "../messages.ts";
import { type ConversionRule, emissionsEqual, type RuleOutput } from "../repair/conversion-rule.ts";
import { emptySet, setsEqual } from "../sets/character-set.ts";
import { getTokensSet } from "../sets/token-sets.ts";
import { getGroupTexts, listSyntax } from "../target/target-syntax.ts";
import { checkRegion, getStateAt, giveUp, type RuleContext } from "./rule-context.ts";

type VerbToken = TokenOf<"verb">;

/** Settings that the converter has followed when it translated the tokens that they concern. */
const followedSettings = new Set("CR LF CRLF ANYCRLF ANY UCP UTF UTF8 UTF16 UTF32".split(" "));

function isFailure({ verbName, kind }: VerbToken): boolean {
  return kind === "bare" && (verbName === "F" || verbName === "FAIL");
}

/** Keeps a backtracking verb or an option; where the target has none, those without a say in the matches go. */
export function verbRule(
  token: VerbToken,
  node: ConversionNode,
  { source, target }: RuleContext,
): ConversionRule {
  const hasVerbs = listSyntax(target.flavor).some(({ type }) => type === "verb");
  const isUnicodeSetting = token.isStartVerb && token.verbName.startsWith("UTF");
  const replaceFailure = (body: string): RuleOutput => ({
    emission: {
      body,
      reason: message("This expression always fails, just like the original failure verb."),
    },
  });
  return {
    requirements: {
      unicodeMode:
        (target.flavor === "rust" && (isFailure(token) || isUnicodeSetting)) ||
        (target.flavor === "javascript" && isUnicodeSetting),
    },
    validate(state, { emission }) {
      if (emission?.body === "") {
        const region = state.regions.get(node);
        return region && region.start === region.end ? undefined : "meaning";
      }
      return checkRegion(node, state, (region) =>
        isFailure(token) ? neverMatches(region) : isSameVerb(token, region),
      );
    },
    rewrite(state, present, rejected) {
      if (rejected.length === 0) return present;
      let next: RuleOutput | undefined;
      if (hasVerbs) {
        next = undefined;
      } else if (token.isStartVerb && followedSettings.has(token.verbName)) {
        const reason = message(
          "The converter uses this setting when translating the affected tokens.",
        );
        next = { emission: { body: "", reason } };
      } else if (isIndependentMark(token, source.tokens)) {
        const reason = message(
          "This mark reports the matching path but does not affect which text matches.",
        );
        next = {
          emission: { body: "", reason },
          warnings: [warning("mark-reporting-semantics", token.position)],
        };
      } else if (isFailure(token)) {
        const ahead = getGroupTexts(getStateAt(node, state), "negative-lookahead");
        const isFirst = rejected.length === 1 && ahead !== undefined;
        next = replaceFailure(isFirst ? ahead.opening + ahead.closing : "[^\\s\\S]");
      }
      const isNew =
        next && !rejected.some(({ output }) => emissionsEqual(output.emission, next.emission));
      return next && isNew ? next : giveUp(token, present, rejected.at(-1)?.reason);
    },
  };
}

/** Whether a mark is there to be reported only, and no verb skips to it. */
function isIndependentMark(token: VerbToken, tokens: readonly Token[]): boolean {
  return (
    token.verbName === "MARK" &&
    !tokens.some(
      (other) =>
        other.type === "verb" && other.verbName === "SKIP" && other.verbValue === token.verbValue,
    )
  );
}

function isSameVerb(token: VerbToken, { tokens: [first, ...others] }: TargetRegion): boolean {
  return (
    others.length === 0 &&
    first?.type === "verb" &&
    first.verbName === token.verbName &&
    first.verbValue === token.verbValue &&
    first.isStartVerb === token.isStartVerb
  );
}

/** Whether the region is a failure verb, a lookahead that is never met, or a class without characters. */
function neverMatches({ tokens }: TargetRegion): boolean {
  const [first, second] = tokens;
  if (first?.type === "verb") return tokens.length === 1 && isFailure(first);
  const isEmptyLookahead =
    first?.type === "group" &&
    first.kind === "negative-lookahead" &&
    first.closeGroup === second &&
    tokens.length === 2;
  return isEmptyLookahead || setsEqual(emptySet, getTokensSet(tokens));
}
