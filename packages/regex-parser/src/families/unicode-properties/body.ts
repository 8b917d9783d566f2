import {
  isKnownPropertyName,
  joinWithUnderscores,
  type KnownPropertyKind,
  listImplicitPropertyKinds,
  resolvePropertyKey,
  splitKeyedPropertyBody,
  supportsForm,
  type UnicodePropertyConfig,
  type UnicodePropertyKind,
} from "./config.ts";

/** What the text of a property escape denotes; an unknown property has no name. */
interface ResolvedProperty {
  kind: UnicodePropertyKind;
  name: string;
}

const unknownProperty: ResolvedProperty = { kind: "unknown", name: "" };

/** Finds the property that a body names; a "^" in front of it turns the escape's own negation round. */
export function parseUnicodePropertyBody(
  text: string,
  config: UnicodePropertyConfig,
  isNegated = false,
): ResolvedProperty & { negated: boolean } {
  const trimmed = config.trimBody === false ? text : text.trim();
  const hasMark = trimmed.startsWith("^");
  return {
    ...resolveBody(hasMark ? trimmed.slice(1) : trimmed, config),
    negated: hasMark !== isNegated,
  };
}

function resolveBody(body: string, config: UnicodePropertyConfig): ResolvedProperty {
  const keyed = splitKeyedPropertyBody(body, config);
  if (keyed?.value) {
    const kind = resolvePropertyKey(keyed.key, config);
    const kinds: KnownPropertyKind[] = kind ? [kind] : [];
    if (config.allowBinaryKeyedValueFallback !== false) kinds.push("binary");
    return resolveName(keyed.value, keyed.value, kinds, config);
  }
  if (hasPrefix(body, "In") && supportsForm(config, "inSyntax")) {
    const name = normalize(body.slice(2), body, config);
    return isKnownPropertyName(config, "block", name) ? { kind: "block", name } : unknownProperty;
  }
  if (hasPrefix(body, "Is") && supportsForm(config, "isSyntax")) {
    const kinds: KnownPropertyKind[] = ["category", "binary", "script"];
    if (supportsForm(config, "isSyntaxBlock")) kinds.push("block");
    return resolveName(body.slice(2), body, [...kinds, "bidi-class"], config);
  }
  return resolveName(body, body, listImplicitPropertyKinds(config), config);
}

/** Gives the first of the kinds that knows the name; `whole` is what the name is part of. */
function resolveName(
  name: string,
  whole: string,
  kinds: readonly KnownPropertyKind[],
  config: UnicodePropertyConfig,
): ResolvedProperty {
  const normalized = normalize(name, whole, config);
  const kind = kinds.find((candidate) => isKnownPropertyName(config, candidate, normalized));
  return kind ? { kind, name: name.trim() } : unknownProperty;
}

function normalize(name: string, whole: string, config: UnicodePropertyConfig): string {
  return (config.normalizeValue ?? joinWithUnderscores)(name, whole);
}

function hasPrefix(body: string, prefix: string): boolean {
  return body.startsWith(prefix) && body.length > prefix.length;
}
