import type { RegexData } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import { type ReactNode, useDeferredValue } from "react";
import { firstView } from "../../page/index.ts";
import { createLateComponent, EmptyState, loadAfter, TranslatedText } from "../../ui/index.ts";

const ExplainedRegex = createLateComponent(
  loadAfter(firstView, async () => (await import("./explained-regex.tsx")).ExplainedRegex),
);

interface RegexExplanationProps {
  data: RegexData | null;
  /** The name of the pattern's flavour, which may let one change it. */
  flavorName: ReactNode;
}

/** Explains a pattern part by part, or says what is wrong with it. */
export function RegexExplanation({ data, flavorName }: RegexExplanationProps) {
  // A long pattern is explained between two key presses, not during one.
  const shownData = useDeferredValue(data);
  if (shownData?.regex) return <ExplainedRegex data={shownData} />;
  return (
    <EmptyState>
      {shownData ? (
        <TranslatedText
          text="Understand your {1} regular expression with explanations of its tokens, groups, quantifiers, and flags."
          ph1={flavorName}
        />
      ) : (
        t(
          "Understand your regular expression with explanations of its tokens, groups, quantifiers, and flags.",
        )
      )}
    </EmptyState>
  );
}
