import {
  listImplicitPropertyKinds,
  listKeyedPropertyPrefixes,
  resolvePropertyKey,
  splitKeyedPropertyBody,
  type UnicodePropertyConfig,
  type UnicodePropertyKind,
} from "../families/unicode-properties/index.ts";

/** What may follow the text typed inside a property's braces. */
export interface UnicodePropertyCompletion {
  /** What stays in front of the completed part. */
  prefix: string;
  /** The negation mark, while it can still be typed. */
  availableNegation: string | undefined;
  /** The kinds whose names fit here. */
  kinds: readonly UnicodePropertyKind[];
  /** Keys with their delimiters, such as "Script=". */
  keys: readonly string[];
  /** A known key and its delimiter have been typed. */
  isValuePhase: boolean;
}

/** Says which property names fit behind the text typed so far. */
export function getUnicodePropertyCompletion(
  text: string,
  config: UnicodePropertyConfig,
  negationMark?: string,
): UnicodePropertyCompletion {
  const mark = negationMark && text.startsWith(negationMark) ? negationMark : "";
  const availableNegation = mark ? undefined : negationMark;
  const body = text.slice(mark.length);
  const keyed = splitKeyedPropertyBody(body, config);
  if (keyed) {
    const kind = resolvePropertyKey(keyed.key, config);
    return {
      prefix: mark + keyed.key + keyed.delimiter,
      availableNegation,
      kinds: kind ? [kind] : [],
      keys: [],
      isValuePhase: kind !== undefined,
    };
  }
  // A delimiter that the flavour does not read leads nowhere.
  const isDeadEnd = /[=:]/.test(body);
  return {
    prefix: mark,
    availableNegation,
    kinds: isDeadEnd ? [] : listImplicitPropertyKinds(config),
    keys: isDeadEnd ? [] : listKeyedPropertyPrefixes(config),
    isValuePhase: false,
  };
}
