/*
 * Keeps a Unicode property with the same kind, name and negation in the target. POSIX properties,
 * some named classes, unknown names and "any" outside a class are handed to other rules. For the
 * rest, the present output stands until it is rejected; then the target's own spelling is tried,
 * and for a script extension also the plain script, as an approximation with a warning. The check
 * reads the property back from the target's tokens, so a spelling counts by what it is parsed as.
 */
import type { TokenOf } from "@sievelab/regex-parser";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import { message, namedClassWarning, unsupportedIssue } from "../messages.ts";
import type { ConversionRule, RuleOutput } from "../repair/conversion-rule.ts";
import { canonicalName } from "../sets/property-names.ts";
import { getPropertyKind, isPosixProperty } from "../sets/token-sets.ts";
import { hasTools } from "../target/portable-forms.ts";
import { spellProperty } from "../target/spell-set.ts";
import { fixedSetRule } from "./char-classes.ts";
import {
  checkRegion,
  getStateAt,
  giveUpWith,
  keepOrReport,
  type RuleContext,
} from "./rule-context.ts";
import { categoryNames, shorthandRule } from "./shorthands.ts";

const reason = message("The target flavor requires different Unicode property syntax.");

/** Keeps a Unicode property under the name and form that the target has for it. */
export function propertyRule(
  token: TokenOf<"unicode-property">,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule | undefined {
  const { flavor } = context.target;
  const name = canonicalName(token);
  // "ascii" goes to the shorthand rule for every target, the names in categoryNames only for
  // flavours that have tools.
  const isNamedClass = name === "ascii" || (hasTools(flavor) && categoryNames[name] !== undefined);
  if (isPosixProperty(token) || isNamedClass) return shorthandRule(token, node, context);
  if (token.kind === "unknown") {
    return keepOrReport(
      token,
      node,
      ({ first }) => first?.type === token.type && first.string === token.string,
    );
  }
  const { negated, matchesStrings } = token;
  // Outside a class, "any" takes every character and its negation none, so a fixed set can stand
  // for it. Inside a class it goes on as a property.
  if (name === "any" && token.stateData.context.charClassDepth === 0) {
    return fixedSetRule(token, node, context, !negated);
  }
  const kind = getPropertyKind(token);
  return {
    requirements: { unicodeMode: flavor === "javascript" || flavor === "rust" },
    // An approximate output has turned a script extension into a script, so that is the kind to
    // expect; an exact one must still have the source's kind.
    validate: (state, { isApproximate }) =>
      checkRegion(
        node,
        state,
        ({ tokens: [first, ...others] }) =>
          others.length === 0 &&
          first?.type === "unicode-property" &&
          // The parser reads blanks that some engines refuse.
          !first.string.includes(" ") &&
          getPropertyKind(first) === (isApproximate ? "script" : kind) &&
          canonicalName(first) === name &&
          first.negated === negated &&
          first.matchesStrings === matchesStrings &&
          !isPosixProperty(first),
      ),
    rewrite(state, present, rejected) {
      if (rejected.length === 0) return present;
      const place = getStateAt(node, state);
      const outputs = toOutput(
        spellProperty({ kind, name: token.name }, negated, place, matchesStrings),
      );
      // The plain script is added behind the exact spelling, so it is reached only when that is
      // missing or already rejected.
      if (kind === "script-extension") {
        const script = spellProperty({ kind: "script", name: token.name }, negated, place);
        const warnings = [namedClassWarning(token.position)];
        outputs.push(
          ...toOutput(script).map((output) => ({ ...output, isApproximate: true, warnings })),
        );
      }
      // Both kinds may be spelled alike. The same text can then fail as an extension and pass as a
      // script, so the approximate mark is compared along with the body.
      const isNew = ({ emission, isApproximate }: RuleOutput) =>
        !rejected.some(
          ({ output }) =>
            output.emission?.body === emission?.body &&
            Boolean(output.isApproximate) === Boolean(isApproximate),
        );
      return outputs.find(isNew) ?? giveUpWith(present, unsupportedIssue(token));
    },
  };

  function toOutput(text: string | undefined): RuleOutput[] {
    if (text === undefined) return [];
    // Text equal to the source gives an output without an emission, which is also how an untouched
    // output looks to the comparison above.
    return [text === token.string ? {} : { emission: { body: text, reason } }];
  }
}
