/*
 * Works out what can be chosen for a slot and which written form its present text has. The source
 * of the slot decides where values come from: a fixed table, the capture groups in the parse
 * result, or the Unicode property data for the current parser state. Every value carries the full
 * new text of the slot, so flags and property names are joined to what is already written before
 * they are returned.
 */
import {
  type CharacterTable,
  getTokenContextAtOffset,
  getUnicodePropertyCompletion,
  getUnicodePropertyConfig,
  type ParseResult,
  type SlotSource,
  splitFlagString,
} from "@sievelab/regex-parser";
import type { SlotForm, TemplateSlot } from "./template-paths.ts";

/** A value to choose for a slot. */
export interface SlotValue {
  /**
   * What the list shows; for a reference it can say more than is written, as "2 (x)" does for "2".
   */
  label: string;
  /** The whole new text of the slot, without what its form adds. */
  slotValue: string;
  valueKind?: "flag" | "negation" | "reference";
  /** More can be added after this one, so the slot stays active. */
  keepOpen?: boolean;
}

/** A form of a slot with the part of the text that is its value. */
export interface FittingForm extends SlotForm {
  /**
   * The slot's text without the form's prefix and, if already typed, its suffix.
   */
  value: string;
}

type ReferenceSource = Extract<SlotSource, { type: "reference" }>;
type PropertySource = Extract<SlotSource, { type: "unicode-property" }>;

/** The flags that are wanted most often come first. */
const flagSuggestionOrder = [..."imsxadJnrRuUX".split(""), ...["aD", "aS", "aW", "aP", "aT", "xx"]];

/** The forms in which a slot's text can be read; of an empty one, all. */
export function getSlotForms({ forms }: TemplateSlot, text: string): FittingForm[] {
  // Without this branch an empty text would fit only forms with an empty prefix, and the bracketed
  // or quoted ones would not be offered.
  if (!text) return forms.map((form) => ({ ...form, value: "" }));
  const fitting = forms.filter(({ prefix }) => text.startsWith(prefix));
  // An empty prefix fits any text, so the longest one decides: "<na" is read as "<" with "na", not
  // as a bare "<na". Forms that share that longest prefix are all kept.
  const longest = Math.max(...fitting.map(({ prefix }) => prefix.length));
  return fitting
    .filter(({ prefix }) => prefix.length === longest)
    .map((form) => {
      const value = text.slice(form.prefix.length);
      // An empty suffix must be ruled out first: every text ends with it, and slicing to -0 would
      // drop the whole value.
      const isClosed = form.suffix !== "" && value.endsWith(form.suffix);
      return { ...form, value: isClosed ? value.slice(0, -form.suffix.length) : value };
    });
}

/** What a slot may hold, given where its value starts in the pattern and what it holds now. */
export function getSlotValues(
  source: SlotSource | undefined,
  parseResult: ParseResult,
  offset: number,
  isFlagsContext: boolean,
  value: string,
): SlotValue[] {
  switch (source?.type) {
    case "table":
      return getTableValues(value, source.values, isFlagsContext);
    case "reference":
      return getReferenceValues(source, parseResult, offset);
    case "unicode-property":
      return getUnicodePropertyValues(value, parseResult, source);
    default:
      return [];
  }
}

/**
 * Outside a flags context an entry replaces the slot's text; inside one it is appended, so "mi"
 * and "s" give "mis". A flag absent from the preference list has index -1 and therefore sorts
 * ahead of the listed ones.
 */
function getTableValues(
  value: string,
  table: CharacterTable,
  isFlagsContext: boolean,
): SlotValue[] {
  const entries = [...table];
  if (!isFlagsContext) return entries.map((entry) => ({ label: entry, slotValue: entry }));
  const present = new Set(splitFlagString(value, entries));
  return entries
    .filter((flag) => !present.has(flag))
    .sort((a, b) => flagSuggestionOrder.indexOf(a) - flagSuggestionOrder.indexOf(b))
    .map((flag) => ({
      label: flag,
      slotValue: value + flag,
      valueKind: "flag",
      keepOpen: true,
    }));
}

/** The groups that a reference at an offset can name. */
export function getReferenceValues(
  source: ReferenceSource,
  parseResult: ParseResult,
  offset: number,
): SlotValue[] {
  switch (source.kind) {
    case "named":
      return getNamedReferences(parseResult);
    case "numeric":
      return getNumericReferences(parseResult);
    case "all":
      return [...getNumericReferences(parseResult), ...getNamedReferences(parseResult)];
    case "relative": {
      const total = parseResult.state.status.captureGroupCount;
      // Groups are counted up to the offset, so the same reference gets other distances elsewhere
      // in the pattern.
      const before = getTokenContextAtOffset(parseResult, offset).state.status.captureGroupCount;
      const isBackwards = source.direction === "backwards";
      const count = isBackwards ? before : Math.max(0, total - before);
      return Array.from({ length: count }, (_, index) => {
        const distance = index + 1;
        // With 2 of 3 groups before the offset, backwards gives group 2 at distance 1 and group 1
        // at distance 2; forwards gives group 3 at distance 1. The nearest group comes first
        // either way.
        const group = isBackwards ? before - index : before + distance;
        return toReference(getGroupLabel(parseResult, group), distance);
      });
    }
  }
}

function toReference(label: string, value: string | number): SlotValue {
  return { label, slotValue: String(value), valueKind: "reference" };
}

function getNamedReferences({ state }: ParseResult): SlotValue[] {
  const { subpatternNames, subpatternByName } = state.tables;
  // A name listed more than once is offered once, with the single number that the lookup by name
  // returns.
  return [...new Set(subpatternNames)].map((name) => {
    const number = subpatternByName.get(name);
    return toReference(number === undefined ? name : `${name} (${number})`, name);
  });
}

function getNumericReferences(parseResult: ParseResult): SlotValue[] {
  const { env, status, tables } = parseResult.state;
  // A replacement knows its pattern's groups by their count, so the numbers 1 to that count are
  // generated. A pattern has its own table, whose keys are strings and need converting.
  const numbers =
    env.mode === "substitution"
      ? Array.from({ length: status.captureGroupCount }, (_, index) => index + 1)
      : Object.keys(tables.subpatternByNumber).map(Number);
  return numbers.map((number) => toReference(getGroupLabel(parseResult, number), number));
}

function getGroupLabel({ state }: ParseResult, number: number): string {
  const name = state.tables.subpatternByNumber[number];
  // Only a string entry is a name; any other entry, or none, leaves the bare number.
  return typeof name === "string" ? `${number} (${name})` : String(number);
}

function getUnicodePropertyValues(
  value: string,
  { state }: ParseResult,
  { short, bodyNegation }: PropertySource,
): SlotValue[] {
  const config = getUnicodePropertyConfig(state);
  const { prefix, availableNegation, kinds, keys } = getUnicodePropertyCompletion(
    value,
    config,
    bodyNegation,
  );
  // The set removes names that occur in more than one kind.
  const names = new Set(
    kinds.flatMap((kind) => (kind === "unknown" ? [] : (config.properties[kind]?.values ?? []))),
  );
  // The prefix is what must stay of the written text, as in "^sc=" before "greek", because the
  // value replaces all of it.
  const toValue = (name: string) => ({ label: prefix + name, slotValue: prefix + name });
  // The short form takes one-letter names only and returns before negation and keys are added.
  if (short) return [...names].filter((name) => name.length === 1).map(toValue);
  const negation: SlotValue[] = availableNegation
    ? [
        {
          label: availableNegation,
          slotValue: availableNegation + value,
          valueKind: "negation",
          keepOpen: true,
        },
      ]
    : [];
  // Negation and keys keep the slot open because a name still has to follow; a name finishes it.
  return [
    ...negation,
    ...keys.map((key) => ({ ...toValue(key), keepOpen: true })),
    ...[...names].map(toValue),
  ];
}
