import { nodeToText } from "../../../page/index.ts";
import type { CompletionOption } from "../completion/completion-option.ts";
import { joinLabel } from "../templates/insertion-plan.ts";

/** An option that the search keeps, with its place in the whole list. */
export interface VisibleOption {
  option: CompletionOption;
  index: number;
}

/** Keeps the options that hold every word of a query, in their order. */
export function filterSuggestions(
  options: readonly CompletionOption[],
  query: string,
): VisibleOption[] {
  const words = normalizeSearchText(query).split(" ").filter(Boolean);
  return options.flatMap((option, index) => {
    const text = words.length > 0 ? getSearchText(option) : "";
    return words.every((word) => text.includes(word)) ? { option, index } : [];
  });
}

function getSearchText({ label, description, category, section }: CompletionOption): string {
  const parts = [joinLabel(label), nodeToText(description), category, section];
  return normalizeSearchText(parts.filter(Boolean).join(" "));
}

function normalizeSearchText(text: string): string {
  return text.toLocaleLowerCase().replace(/[-_]/g, " ");
}
