/*
 * Passes the active regex to the explanation, together with a switch for its flavour, which is
 * left out while there is no regex.
 */
import { FlavorSwitcher } from "../editor/pattern/index.ts";
import { RegexExplanation } from "../explanation/index.ts";
import { useActiveRegex } from "../store/index.ts";

/** Explains the pattern that the page edits. */
export function ExplanationSection() {
  const data = useActiveRegex();
  return (
    <RegexExplanation data={data} flavorName={data && <FlavorSwitcher flavor={data.flavor} />} />
  );
}
