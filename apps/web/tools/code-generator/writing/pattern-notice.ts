import type {
  ConversionIssue,
  ConversionMessage,
  PatternConversion,
} from "@sievelab/regex-converter";
import { getMemberSet } from "@sievelab/regex-converter/character-sets";
import { deferMessage } from "@sievelab/translations";

/** What to know of a pattern that does not quite mean in a language what it means in the editor. */
export interface PatternNotice {
  /** The language cannot say it at all. */
  isFailure: boolean;
  /** Each once. */
  reasons: readonly ConversionMessage[];
}

export function describePattern({
  status,
  issues,
  warnings,
}: PatternConversion): PatternNotice | undefined {
  if (status === "incompatible") return toNotice(issues, true);
  return status === "best-effort" ? toNotice([...issues, ...warnings], false) : undefined;
}

/** What makes no difference to those who see one line at a time, and no names of groups. */
const harmless: ReadonlySet<ConversionIssue["code"]> = new Set<ConversionIssue["code"]>([
  "anchor-approximation",
  "anchor-newline-semantics",
  "anchor-final-newline-semantics",
  "capture-name-semantics",
  "capture-numbering-semantics",
  "dot-newline-semantics",
  "tool-line-semantics",
]);

/** The same for a command, which also misses what goes beyond a line of the texts. */
export function describeToolPattern(
  conversion: PatternConversion,
  tool: string,
  texts: readonly string[],
): PatternNotice | undefined {
  const notice = describePattern({
    ...conversion,
    warnings: conversion.warnings.filter(({ code }) => !harmless.has(code)),
  });
  const crossesLines =
    texts.some((text) => text.includes("\n")) && matchesLineBreak(conversion.sourceParse.tokens);
  const lines: ConversionMessage[] = crossesLines
    ? [
        deferMessage("{1} reads one line at a time and finds nothing that goes beyond a line.", {
          type: "syntax",
          content: tool,
          kind: "code",
        }),
      ]
    : [];
  const reasons = [...(notice?.reasons ?? []), ...lines];
  return reasons.length > 0 ? { isFailure: notice?.isFailure ?? false, reasons } : undefined;
}

function matchesLineBreak(tokens: PatternConversion["sourceParse"]["tokens"]): boolean {
  return tokens.some((token) => {
    const set = token.stateData.context.charClassDepth === 0 ? getMemberSet(token) : undefined;
    return set?.ranges.some(([first, last]) => first <= 10 && last >= 10) !== set?.negated;
  });
}

function toNotice(issues: readonly ConversionIssue[], isFailure: boolean): PatternNotice {
  const reasons = new Map(
    issues.map(({ message }) => [
      [message.template, ...message.values.map(({ content }) => content)].join("\0"),
      message,
    ]),
  );
  return { isFailure, reasons: [...reasons.values()] };
}
