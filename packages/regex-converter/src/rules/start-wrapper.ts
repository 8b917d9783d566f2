/*
 * Makes up for the source flag "A" with an anchor at the start of the target pattern. There is no
 * rule unless the source is PCRE and has the flag. The rewrite goes in steps: it keeps the pattern
 * as it is, after one rejection it wraps it, and after a second it reports the flag as
 * unsupported.
 */
import type { ConversionNode } from "../graph/conversion-graph.ts";
import { createIssue, message } from "../messages.ts";
import type { ConversionRule } from "../repair/conversion-rule.ts";
import { getGroupTexts } from "../target/target-syntax.ts";
import { listAnchors } from "./anchors.ts";
import { giveUpWith, type RuleContext } from "./rule-context.ts";

/** Puts an anchor before the pattern where PCRE's flag "A", which the target lacks, has one match at the start only. */
export function startWrapperRule(
  root: ConversionNode,
  { source }: RuleContext,
): ConversionRule | undefined {
  const { flavor } = source.state.env;
  const flags = source.state.flags.initial;
  if (!flags.includes("A") || (flavor !== "pcre" && flavor !== "pcre2")) return undefined;
  const issue = createIssue(
    "unsupported-source-flag",
    message(
      "The converter cannot preserve the start position required by the source flag 'A' in the target flavor.",
    ),
  );
  return {
    validate({ parse, regions }, { emission }) {
      // With an opening of "\A(?:" and a region that starts at 0, the end is 5, so an anchor at 0
      // counts as part of the wrapper.
      const wrapperEnd = (regions.get(root)?.start ?? 0) + (emission?.wrapper?.opening.length ?? 0);
      const anchor = parse.tokens.find(({ kind }) => kind === "anchor");
      // An anchor that the pattern brings itself will do only at position 0 and without
      // alternatives, since in "\Aa|b" the "b" could still match anywhere.
      const isAtStart =
        anchor?.type === "meta" &&
        anchor.anchorKind === "absolute-start" &&
        (anchor.position.start < wrapperEnd ||
          (anchor.position.start === 0 && parse.state.context.patternAlternatives === 1));
      return isAtStart ? undefined : "meaning";
    },
    rewrite({ parse }, present, rejected) {
      // With "g", the next match must start where the last one ended.
      if (flags.includes("g") || rejected.length > 1) return giveUpWith(present, issue);
      if (rejected.length === 0) return present;
      const place = parse.tokens[0]?.stateData ?? parse.state;
      const anchors = listAnchors(place).filter(({ info }) => info.anchorKind === "absolute-start");
      const anchor = anchors.find(({ info }) => info.isExplicitAbsolute) ?? anchors[0];
      // The group makes the anchor hold for every alternative: "a|b" becomes "\A(?:a|b)", not
      // "\Aa|b".
      const hasAlternatives = source.state.context.patternAlternatives > 1;
      const group = hasAlternatives
        ? getGroupTexts(place, "non-capturing")
        : { opening: "", closing: "" };
      if (!anchor || !group) return giveUpWith(present, issue);
      const wrapper = { opening: anchor.text + group.opening, closing: group.closing };
      const reason = message(
        "The pattern must match at the start of the input, as required by the source A flag.",
      );
      // The empty map replaces none of the root's own fragments; only the wrapper adds text.
      return { emission: { body: new Map(), wrapper, reason } };
    },
  };
}
