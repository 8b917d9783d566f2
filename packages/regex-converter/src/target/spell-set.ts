import {
  getUnicodePropertyCompletion,
  getUnicodePropertyConfig,
  type StateView,
} from "@sievelab/regex-parser";
import type { CharacterSet, PropertyName } from "../sets/character-set.ts";
import { asciiClasses } from "../sets/flavor-sets.ts";
import { canonicalName } from "../sets/property-names.ts";
import { spellLiteral } from "./spell-literal.ts";
import { listFormsAt, renderAll } from "./target-syntax.ts";

/** Writes a Unicode property for the target; nothing where it does not know the property. */
export function spellProperty(
  { kind, name }: PropertyName,
  isNegated: boolean,
  state: StateView,
  matchesStrings = false,
): string | undefined {
  // Python has no properties.
  if (kind === "unknown" || state.env.flavor === "python") return undefined;
  const body = spellPropertyBody({ kind, name }, state);
  const config = getUnicodePropertyConfig(state);
  const holdsStrings = kind === "binary" && (config.stringProperties?.has(name) ?? false);
  if (body === undefined || holdsStrings !== matchesStrings) return undefined;
  const prefix = isNegated ? "\\P" : "\\p";
  const texts = renderAll(listFormsAt(state, "unicode-property"), { property: body });
  return texts.find(({ text }) => text === `${prefix}{${body}}`)?.text;
}

function spellPropertyBody(property: PropertyName, state: StateView): string | undefined {
  const { kind } = property;
  if (kind === "unknown") return undefined;
  const config = getUnicodePropertyConfig(state);
  const { flavor } = state.env;
  const isAscii = (name: string) =>
    name !== "ASCII" && asciiClasses[name.toLowerCase()] !== undefined;
  const holdsAsciiOnly = (name: string) =>
    flavor === "java" && !state.flags.current.includes("U") && isAscii(name);
  const known = config.properties[kind];
  const canonical = canonicalName(property);
  // Java's parser would take the mark of .NET's blocks for a part of the name.
  const own = flavor === "java" ? property.name.replace(/^Is/, "") : property.name;
  const names = [own, ...(known?.values ?? [])].filter(
    (value) =>
      canonicalName({ kind, name: value }) === canonical &&
      known?.has(config.normalizeValue?.(value, value) ?? value),
  );
  const name = names.find((value) => !holdsAsciiOnly(value)) ?? names[0];
  // Some flavours count "Any" among the categories.
  const isAny = kind === "binary" && canonical === "any";
  if (name === undefined) {
    return isAny ? spellPropertyBody({ kind: "category", name: "Any" }, state) : undefined;
  }
  if (isAscii(name) && (flavor === "posix_ere" || flavor === "posix_bre")) return undefined;
  // The bare name stands for something else there.
  const needsKey = holdsAsciiOnly(name) || (flavor === "pcre2" && kind === "script");
  const { kinds, keys } = getUnicodePropertyCompletion("", config);
  if (kinds.includes(kind) && !needsKey) return name;
  const key = keys.find((text) => getUnicodePropertyCompletion(text, config).kinds.includes(kind));
  if (key) return key + name;
  return config.supports?.isSyntax === false ? undefined : `Is${name}`;
}

/** Writes the inside of a class, without the mark of a negated one; nothing where a part has no spelling. */
export function spellClassContent(
  { properties, ranges }: CharacterSet,
  state: StateView,
): string | undefined {
  const parts = [
    ...properties.map((property) => spellProperty(property, false, state)),
    ...ranges.map(([first, last]) => {
      const start = spellLiteral(first, state, true);
      const end = spellLiteral(last, state, true);
      if (start === undefined || end === undefined) return undefined;
      return first === last ? start : `${start}-${end}`;
    }),
  ];
  return parts.includes(undefined) ? undefined : parts.join("");
}
