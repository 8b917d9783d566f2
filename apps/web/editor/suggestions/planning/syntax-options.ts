/*
 * Works out which options a suggestion list offers from the forms planned for the cursor.
 * Restorations and every path of each insertable form become candidates, and each candidate is
 * then built into an option or dropped when one of its slots has nothing to refer to. Options with
 * the same id are merged and the rest are sorted. Restorations go in first, and both the merging
 * and the slot offsets depend on what is known of the text already written.
 */
import {
  describeSyntaxEntry,
  getTokenContextAtOffset,
  type SyntaxDescription,
  type SyntaxTemplate,
} from "@sievelab/regex-parser";
import {
  buildInsertionPlan,
  type InsertionPlan,
  joinLabel,
  type LabelPart,
} from "../templates/insertion-plan.ts";
import type { PathMatch } from "../templates/path-match.ts";
import { getReferenceValues } from "../templates/slot-values.ts";
import { compileSyntaxTemplate, type TemplatePath } from "../templates/template-paths.ts";
import {
  getCategory,
  type OptionRank,
  RESTORATION_IMPORTANCE,
  rankSyntax,
  type SuggestionCategory,
  syntaxSections,
} from "./option-ranks.ts";
import type { PlannedInsertions } from "./plan-insertions.ts";
import type { SuggestionRequest } from "./suggestion-request.ts";

/** A form to write into the pattern in place of the text between two offsets. */
export interface SyntaxOption extends OptionRank {
  id: string;
  /** "close" only adds what a token lacks at its end. */
  action: "insert" | "close";
  from: number;
  to: number;
  syntax: SyntaxTemplate;
  labelParts: readonly LabelPart[];
  category: SuggestionCategory;
  section: { name: string; rank: number };
  /** What the form means. */
  tokenDetails: SyntaxDescription;
  plan: InsertionPlan;
}

interface OptionCandidate {
  syntax: SyntaxTemplate;
  path: TemplatePath;
  from: number;
  to: number;
  /** What is written already, when the option finishes it or writes it anew. */
  restored?: PathMatch;
}

/** Turns what is planned into options, each once and those that are wanted most first. */
export function buildSyntaxOptions(
  request: SuggestionRequest,
  { restorations, insertions }: PlannedInsertions,
): SyntaxOption[] {
  // The spread supplies syntax, path and offsets, while the match itself is kept because its
  // values and slot positions are needed later.
  const candidates: OptionCandidate[] = restorations.map((restored) => ({ ...restored, restored }));
  for (const { syntaxes, from } of insertions) {
    for (const syntax of syntaxes) {
      for (const path of compileSyntaxTemplate(syntax)) {
        candidates.push({ syntax, path, from, to: request.position });
      }
    }
  }
  const options = new Map<string, SyntaxOption>();
  // The first option with an id stays. Since restorations lead the list, a form that is both
  // restored and new keeps the restored range and the "suggested" section.
  for (const candidate of candidates) {
    const option = buildSyntaxOption(request, candidate);
    if (option && !options.has(option.id)) options.set(option.id, option);
  }
  return [...options.values()].sort(
    (a, b) => b.importance - a.importance || a.section.rank - b.section.rank || a.order - b.order,
  );
}

function buildSyntaxOption(
  { parseResult }: SuggestionRequest,
  { syntax, path, from, to, restored }: OptionCandidate,
): SyntaxOption | undefined {
  const slots = restored
    ? restored.session.slots
    : path.flatMap((node) => (node.type === "slot" ? [{ slot: node.slot, from }] : []));
  // A slot that takes only references needs at least one value at its offset, or the option could
  // not be filled in. A form without slots passes.
  const isFillable = slots.every(({ slot, from: offset }) =>
    slot.forms.some(
      ({ source }) =>
        source?.type !== "reference" || getReferenceValues(source, parseResult, offset).length > 0,
    ),
  );
  if (!isFillable) return undefined;

  const { plan, labelParts, suffixLabelParts } = buildInsertionPlan(path, restored?.values);
  // At the end of a body only the suffix is shown: "(?=a" is offered as ")" with the action
  // "close". The description still uses the label of the whole form.
  const isClosing =
    restored?.location.type === "body" && restored.location.atEnd && suffixLabelParts.length > 0;
  const { state } = getTokenContextAtOffset(parseResult, from);
  const tokenDetails = describeSyntaxEntry(syntax, joinLabel(labelParts), state);
  const rank = rankSyntax(syntax, tokenDetails);
  const shownParts = isClosing ? suffixLabelParts : labelParts;
  return {
    id: `${syntax.type}:${syntax.kind ?? ""}:${joinLabel(shownParts)}`,
    action: isClosing ? "close" : "insert",
    from,
    to,
    syntax,
    labelParts: shownParts,
    category: state.env.mode === "substitution" ? "substitution" : getCategory(syntax),
    section: restored
      ? { name: "suggested", rank: 0 }
      : { name: syntax.type, rank: syntaxSections[syntax.type].rank },
    tokenDetails,
    plan,
    importance: restored ? RESTORATION_IMPORTANCE : rank.importance,
    order: rank.order,
  };
}
