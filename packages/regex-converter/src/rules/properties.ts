import type { TokenOf } from "@sievelab/regex-parser";
import type { ConversionNode } from "../graph/conversion-graph.ts";
import { message, unsupportedIssue } from "../messages.ts";
import type { ConversionRule } from "../repair/conversion-rule.ts";
import { canonicalName } from "../sets/property-names.ts";
import { getJavaPosixSet } from "../sets/token-sets.ts";
import { spellProperty } from "../target/spell-set.ts";
import { checkRegion, getStateAt, giveUpWith, type RuleContext } from "./rule-context.ts";
import { shorthandRule } from "./shorthands.ts";

/** Keeps a Unicode property under the name and form that the target has for it. */
export function propertyRule(
  token: TokenOf<"unicode-property">,
  node: ConversionNode,
  context: RuleContext,
): ConversionRule | undefined {
  if (getJavaPosixSet(token)) return shorthandRule(token, node, context);
  if (token.kind === "unknown") return undefined;
  const { flavor } = context.target;
  return {
    requirements: { unicodeMode: flavor === "javascript" || flavor === "rust" },
    validate: (state) =>
      checkRegion(
        node,
        state,
        ({ tokens: [first, ...others] }) =>
          others.length === 0 &&
          first?.type === "unicode-property" &&
          first.kind === token.kind &&
          canonicalName(first) === canonicalName(token) &&
          first.negated === token.negated &&
          first.matchesStrings === token.matchesStrings &&
          getJavaPosixSet(first) === undefined,
      ),
    rewrite(state, present, rejected) {
      if (rejected.length === 0) return present;
      const text = spellProperty(
        token,
        token.negated,
        getStateAt(node, state),
        token.matchesStrings,
      );
      const written = rejected.map(({ output }) => output.emission?.body ?? token.string);
      return text === undefined || written.includes(text)
        ? giveUpWith(present, unsupportedIssue(token))
        : {
            emission: {
              body: text,
              reason: message("The target flavor requires different Unicode property syntax."),
            },
          };
    },
  };
}
