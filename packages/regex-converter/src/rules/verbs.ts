import type { StateView, Token, TokenOf } from "@sievelab/regex-parser";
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
      const outputs = hasVerbs
        ? []
        : listSubstitutes(token, source.tokens, getStateAt(node, state));
      const next = outputs.find(
        ({ emission }) => !rejected.some(({ output }) => emissionsEqual(output.emission, emission)),
      );
      return next ?? giveUp(token, present, rejected.at(-1)?.reason);
    },
  };
}

/** What stands for a verb where the target has none; nothing for those that steer the engine. */
function listSubstitutes(
  token: VerbToken,
  tokens: readonly Token[],
  state: StateView,
): RuleOutput[] {
  if (token.isStartVerb && followedSettings.has(token.verbName)) {
    const reason = message("The converter uses this setting when translating the affected tokens.");
    return [{ emission: { body: "", reason } }];
  }
  if (isIndependentMark(token, tokens)) {
    const reason = message(
      "This mark reports the matching path but does not affect which text matches.",
    );
    const warnings = [warning("mark-reporting-semantics", token.position)];
    return [{ emission: { body: "", reason }, warnings }];
  }
  if (!isFailure(token)) return [];
  const reason = message("This expression always fails, just like the original failure verb.");
  const ahead = getGroupTexts(state, "negative-lookahead");
  const bodies = [...(ahead ? [ahead.opening + ahead.closing] : []), "[^\\s\\S]"];
  return bodies.map((body) => ({ emission: { body, reason } }));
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
